#pragma once

#include "game/cellar/Listening.h"
#include "game/store/StoreOffer.h"

class CurrencyButton;
class Label;
class Picture;
class SmartUITexture;
class Widget;

// An offer as a card. A tap on the card shows the contents or buys it; the button always buys it. The card is
// gray once the player has bought as many as possible, or the offer has ended.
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
  bool ShowPrice();  // false while the price is unknown
  void ShowCountdown();
  void SetCardActivationState();
  bool SayWhatIsMissing() const;

  // Small cards have only some of these.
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
