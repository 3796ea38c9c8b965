#pragma once

#include "game/cellar/Listening.h"
#include "game/store/StoreOffer.h"

class OstrelApp;

// Connects the button that buys a parcel with the screen that unwraps it.
class GachaPurchaseController : public Tracked {
 public:
  void Setup(OstrelApp& app);
  void Teardown();
  void OnApplicationPause(bool paused);

  void PurchaseOffer(const Offer& offer);  // one at a time
  void OpenGachaUI(const std::vector<Reward>& rewards, const std::string& productId);

  std::vector<Reward> Rewards;        // from the last parcel
  bool isUnwrapped = false;           // the player has seen these rewards
  bool waitingOnTransaction = false;  // for a purchase that began here
  bool gachaOpened = false;           // the screen is open, or about to open

 private:
  bool _isPayment = false;  // with real money
  Listening _heard;
};
