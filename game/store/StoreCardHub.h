#pragma once

#include "game/cellar/Listening.h"
#include "game/store/StoreOffer.h"

class CurrencyButton;
class Label;
class Picture;
class SmartUITexture;
class Widget;

// One offer as a card. A tap on it looks inside or buys; the button always buys. It is gray once the player
// has had as many as there are, or its time is over.
class StoreCardHub final : public Component {
 public:
  static void Describe(Type<StoreCardHub>& type);

  void SetupCard(const Offer& offer);
  void Teardown();
  bool IsOfferActive() const;

  void OnClick();
  void OnPurchaseClicked();
  void OnFrame() override;

 private:
  std::string Name() const;
  std::string About() const;
  std::string NameWithCount() const;
  void ShowTexts();
  void ShowContent();
  void SetupPurchaseLimited();
  void UpdateCurrencyButton();
  bool ShowPrice();  // false while it is not known
  void ShowCountdown();
  void SetCardActivationState();
  bool SayWhatIsMissing() const;

  // Small cards have fewer of these.
  Ref<Label> title, description, marketingLabel, countLabel, purchaseLimitLabel, expirationTimerLabel;
  Ref<SmartUITexture> productImageFore, productImageGlow, productImageBack;
  Ref<Widget> itemContainer, soldLabel, marketingRoot, expirationTimerRoot;
  Ref<CurrencyButton> payButton;
  std::vector<Ref<Picture>> desaturationTargets;

  // Between SetupCard and Teardown.
  Offer _offer;
  Listening _heard;

  int64_t _endTime = 0, _shownRemaining = -1;
};
