#include "game/store/StoreTabHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/store/RefreshSectionStoreManager.h"
#include "game/store/StoreCellManager.h"
#include "game/store/StoreManagerV2.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<StoreTabHub> registered;

namespace {

constexpr float flip = 0.01f;      // part of the way at each end where the button turns round
constexpr float push = 0.15f;      // in world units for each 60th of a second
constexpr float slowDown = 0.05f;  // part of the way before the end where it slows down

}  // namespace

void StoreTabHub::Describe(Type<StoreTabHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(StoreTabHub, storeProductType, visibleName, topBarCurrency, cardGrid, cardScrollView,
              cardManager, RefreshSection, moreButton, moreButtonLabel, empty);
  type.Operation("OnMoreButtonPressed", &StoreTabHub::OnMoreButtonPressed);
}

void StoreTabHub::Show(const std::string& productName, const Ref<UITopBarHub>& topbar) {
  TrackingManager::Current().TrackUINavigationEntered("store", visibleName);
  if (RefreshSection) RefreshSection->Setup(storeProductType);
  Refresh(productName);
  if (!topbar || topBarCurrency.empty()) return;
  topbar->Params->currencies = topBarCurrency;
  topbar->RebuildCurrencies(App(), *topbar->Params);
}

void StoreTabHub::Refresh(const std::string& productName) {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  cardManager->Clear();
  if (RefreshSection) RefreshSection->Clear();
  int32_t centered = -1, shown = 0;
  for (const Offer& offer : store.GetProductsByType(storeProductType)) {
    if (StoreManagerV2::IsOfferExpired(*offer)) continue;
    if (RefreshSection && offer->randomized) {
      RefreshSection->AddCard(offer);
      continue;
    }
    if (store.isOfferOutOfStock(offer) || store.IsSpecialOfferAndUnavailable(*offer)) continue;
    cardManager->AddCard(cardGrid->Owner(), offer);
    ++shown;
    if (!productName.empty() && offer->id == productName) centered = cardManager->NumContainers() - 1;
  }
  if (empty) empty->SetActive(shown == 0);
  ArrangeStrip();
  if (centered >= 0)
    Helpers::SimpleHorizontalCenterOnGridItemInScrollView(*cardScrollView, *cardGrid, centered);
}

void StoreTabHub::ArrangeStrip() {
  cardGrid->Reposition();
  Area::UpdateAnchorsBelow(Owner());
  cardScrollView->InvalidateBounds();
  _shouldCalculateScrollPos = cardScrollView->ShouldMoveHorizontally();
  cardScrollView->contentPivot =
      _shouldCalculateScrollPos || RefreshSection ? PivotPoint::TopLeft : PivotPoint::Center;
  cardScrollView->ShowStart();
  SetShown(moreButton, _shouldCalculateScrollPos);
  if (!moreButton) return;
  _moreFacingLeft = true;
  ShiftMoreButton();
  const Action<> unlock(this, &StoreTabHub::MoreButtonUnlock);
  for (Handlers* handlers : {&cardScrollView->onStoppedMoving, &cardScrollView->onDragStarted}) {
    handlers->Remove(unlock);
    handlers->Add(unlock);
  }
}

void StoreTabHub::ForceRebuild() {
  Refresh("");
}

void StoreTabHub::Hide() {
  Teardown();
}

void StoreTabHub::Teardown() {
  cardManager->Clear();
  if (RefreshSection) RefreshSection->Teardown();
  MoreButtonUnlock();
}

// --- the button that scrolls to the other end

void StoreTabHub::ShiftMoreButton() {
  _moreFacingLeft = !_moreFacingLeft;
  moreButtonLabel->SetText(T(_moreFacingLeft ? "tf_store_more_left" : "tf_store_more_right"));
}

void StoreTabHub::OnMoreButtonPressed() {
  _moreButtonMoving = true;
  moreButton->SetIsEnabled(false);
  cardScrollView->SetCurrentMomentum({_moreFacingLeft ? push : -push, 0, 0});
  ShiftMoreButton();
  TrackingManager::Current().TrackStoreMoreButtonClicked(T(visibleName), _moreFacingLeft);
}

void StoreTabHub::MoreButtonUnlock() {
  if (std::exchange(_moreButtonMoving, false)) moreButton->SetIsEnabled(true);
}

void StoreTabHub::OnFrame() {
  // The shape of the window may change.
  if (cardScrollView->ShouldMoveHorizontally() != _shouldCalculateScrollPos) ArrangeStrip();
  if (!_shouldCalculateScrollPos || !moreButton) return;
  const float place = Helpers::NormalizedHorizontalPosition(cardScrollView);
  if (place < 0) return;
  if (cardScrollView->CurrentMomentum().x == 0) {
    if (_moreFacingLeft ? place <= flip : place >= 1 - flip) ShiftMoreButton();
  } else if (_moreButtonMoving) {
    const bool goesOn = _moreFacingLeft ? place <= 1 - slowDown : place >= slowDown;
    if (goesOn) cardScrollView->SetCurrentMomentum({_moreFacingLeft ? -push : push, 0, 0});
  }
}
