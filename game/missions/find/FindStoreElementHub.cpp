#include "game/missions/find/FindStoreElementHub.h"

#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/store/SpecialOfferUIController.h"
#include "game/store/StoreHub.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<FindStoreElementHub> registered;

// Drawn offers last until the next drawing.
int64_t EndOf(const Offer& offer) {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  return offer->randomized ? store.NextDraw() : store.GetSpecialOfferExpireTimestamp(*offer, offer->endTime);
}

}  // namespace

void FindStoreElementHub::Describe(Type<FindStoreElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(FindStoreElementHub, storeTextureFore, itemRewardContainer, buyButton);
}

void FindStoreElementHub::Setup(FindElementHub& elementHub, std::shared_ptr<const UserFindStoreData> source) {
  _elementHub = &elementHub;
  _storeData = std::move(source);
  const Offer& offer = _storeData->offer;
  elementHub.SetTitle(T(offer->randomized ? "tf_find_title_randomizedoffer" : offer->title));
  elementHub.SetDescription(T(offer->randomized ? "tf_find_desc_randomizedoffer" : offer->description));
  SetShown(itemRewardContainer, offer->randomized);
  SetShown(storeTextureFore, !offer->randomized);
  if (offer->randomized) {
    Helpers::CreateItemUIElementForReward(App(), offer->Reward->AsReward(), itemRewardContainer,
                                          itemRewardContainer, Helpers::ElementFragmentSize::_95, false, true,
                                          Helpers::DecoratorMask::COUNT_AND_LEVEL, false);
  } else {
    storeTextureFore->SetTextureName(offer->spriteName);
  }
  _endTime = EndOf(offer);
  elementHub.SetNotificationText("");
  ShowTimeLeft();
}

void FindStoreElementHub::OnFrame() {
  if (_storeData && _shownRemaining != 0) ShowTimeLeft();
}

void FindStoreElementHub::ShowTimeLeft() {
  if (_endTime <= 0) return;
  const int64_t remaining = std::max(_endTime - ServerTime::Now, int64_t{0});
  if (std::exchange(_shownRemaining, remaining) == remaining) return;
  if (remaining == 0) {
    _elementHub->SetNotificationText(T("tf_store_sale_expired"));
    buyButton->SetEnabled(false);  // but still keeps taps from the card behind it
  } else if (_storeData->offer->randomized) {
    _elementHub->SetNotificationTimeRemaining(remaining, false);
  } else {
    _elementHub->SetNotificationText(T("tf_store_sale_timer", {{"remaining", DurationText(remaining)}}));
  }
}

bool FindStoreElementHub::OnElementClick() {
  const Offer& offer = _storeData->offer;
  offer->specialOfferId.empty() ? StoreHub::Show(offer->id)
                                : SpecialOfferUIController::Show(PopupImportance::Normal);
  return true;
}
