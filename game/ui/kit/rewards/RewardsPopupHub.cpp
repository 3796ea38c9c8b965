#include "game/ui/kit/rewards/RewardsPopupHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/rewards/RewardShelf.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

namespace {

const Json::Registered<RewardsPopupHub> registered;

struct RewardsPopupHubData : IPopupData {
  RewardsFlowData FlowData;
};

}  // namespace

void RewardsPopupHub::Describe(Type<RewardsPopupHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(RewardsPopupHub, titleLabel, locationLabel, buttonLabel, shelf, BackGround, vfxCenter);
}

void RewardsPopupHub::ShowFromRewards(std::vector<Reward> rewards, RewardsFlowType flowType,
                                      const std::string& titleLocKey, const std::string& headerLocKey,
                                      Action<> onClose, const std::string& groupIdentifier,
                                      const std::string& buttonLocText, LayerIndex layer) {
  const auto data = std::make_shared<RewardsPopupHubData>();
  data->FlowData = {.rewards = std::move(rewards),
                    .type = flowType,
                    .titleText = titleLocKey,
                    .headerText = headerLocKey,
                    .buttonText = buttonLocText};
  App().GetUIManager().GetPopupManager().QueuePopup(UIKey, data, layer, PopupImportance::Action,
                                                    std::move(onClose), false, groupIdentifier);
}

void RewardsPopupHub::Setup(const PopupData& data, bool) {
  const auto given = Expect<RewardsPopupHubData>(data);
  if (!given) return;
  UISoundManager::Play("RewardPopup");
  shelf->Fill(given->FlowData.rewards, RewardShelf::Icons::ShowAtOnce, true);
  ShowTexts(given->FlowData);
  shelf->CountUp(given->FlowData.noAnimation);
  Start(MakeEntrance());
}

void RewardsPopupHub::ShowTexts(const RewardsFlowData& data) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  titleLabel->SetText(data.titleText.empty() ? texts.T("tf_rewards") : texts.T(data.titleText));
  locationLabel->SetText(data.headerText.empty() ? texts.T("tf_rewards") : texts.T(data.headerText));
  buttonLabel->SetText(data.buttonText.empty() ? texts.T("tf_collect") : texts.T(data.buttonText));
}

// Only the window grows. The shade behind it always covers everything, to catch the taps.
Routine RewardsPopupHub::MakeEntrance() {
  Object& window = BackGround->Owner();
  window.SetLocalScale(Vec3(0.01f));
  TweenScale::Begin(window, 0.2f, Vec3(1.1f));
  co_await Seconds(0.2f);
  TweenScale::Begin(window, 0.05f, Vec3(1));
  WidgetEffect::Play("VFX_Reward_PopUp_Impact", *vfxCenter, *BackGround, WidgetEffect::Position::Behind);
}
