#include "game/inbox/gifts/DailySpinRewardsPopupHub.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Tweens.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/inbox/gifts/DailySpinUIController.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/rewards/RewardShelf.h"

static const Json::Registered<DailySpinRewardsPopupHub> registered;

namespace {

struct DailySpinRewardsPopupHubData : IPopupData {
  Reward reward;
  Action<> spinButtonAction, closeButtonAction;
};

}  // namespace

void DailySpinRewardsPopupHub::Describe(Type<DailySpinRewardsPopupHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(DailySpinRewardsPopupHub, window, scanButton, shelf);
  type.Operation("SpinButtonClick", &DailySpinRewardsPopupHub::SpinButtonClick);
  type.Operation("CloseButtonClick", &DailySpinRewardsPopupHub::CloseButtonClick);
}

void DailySpinRewardsPopupHub::ShowFromRewards(const Reward& reward, Action<> spinAgain, Action<> onClose) {
  const auto data = std::make_shared<DailySpinRewardsPopupHubData>();
  data->reward = reward;
  data->spinButtonAction = std::move(spinAgain);
  data->closeButtonAction = std::move(onClose);
  App().GetUIManager().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::DefaultScreenOverlayLayer,
                                                    PopupImportance::Action);
}

void DailySpinRewardsPopupHub::Setup(const PopupData& data, bool) {
  const auto given = Expect<DailySpinRewardsPopupHubData>(data);
  if (!given) return;
  _spinAgain = given->spinButtonAction;
  _onClose = given->closeButtonAction;
  ShowPrice();
  shelf->Fill({given->reward}, RewardShelf::Icons::ShowAtOnce, true);
  shelf->CountUp(false);
  UISoundManager::Play("DailySpinRewardPopup");
  Start(Appear());
}

// Right after a turn, the old price may still be there. If that turn was free, the button would say so.
void DailySpinRewardsPopupHub::OnFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (app && app->GetDailySpinUIController().GetCost() != _price) ShowPrice();
}

void DailySpinRewardsPopupHub::ShowPrice() {
  _price = App().GetDailySpinUIController().GetCost();
  // If the player cannot pay, the button leads to the store, and this pop-up would be in the way.
  const auto makeWay = [this] {
    if (!App().GetProfile().CanAfford(_price)) CloseButtonClick();
  };
  scanButton->UpdateCurrency(
      _price, T("tf_dailyspin_rewards_scanagain"), "", "",
      {.showInvalidClickMessage = false, .currencyPrompt = true, .preOnClick = {this, makeWay}});
}

void DailySpinRewardsPopupHub::SpinButtonClick() {
  const Action<> spinAgain = _spinAgain;
  Close();
  spinAgain();
}

void DailySpinRewardsPopupHub::CloseButtonClick() {
  const Action<> onClose = _onClose;
  Close();
  onClose();
}

Routine DailySpinRewardsPopupHub::Appear() {
  window->Owner().SetLocalScale(Vec3(0.01f));
  TweenScale::Begin(window->Owner(), 0.2f, Vec3(1.1f));
  co_await Seconds(0.2f);
  TweenScale::Begin(window->Owner(), 0.05f, Vec3(1));
}
