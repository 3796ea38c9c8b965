#pragma once

#include "game/cellar/Listening.h"
#include "game/store/StoreOffer.h"

class OstrelApp;

// Carries the purchase of a parcel from the button to the screen that unwraps it.
class GachaPurchaseController : public Tracked {
 public:
  void Setup(OstrelApp& app);
  void Teardown();
  void OnApplicationPause(bool paused);

  void PurchaseOffer(const Offer& offer);  // one at a time
  void OpenGachaUI(const std::vector<Reward>& rewards, const std::string& productId);

  std::vector<Reward> Rewards;        // of the last parcel
  bool isUnwrapped = false;           // and the player has seen them
  bool waitingOnTransaction = false;  // for what was bought here
  bool gachaOpened = false;           // the screen is there, or on its way

 private:
  bool _isPayment = false;  // with real money
  Listening _heard;
};
