#include "game/battle/hud/FirstBattleHints.h"

#include "engine/toolkit/Touch.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"

namespace {

constexpr const char *first = FTUESeenFlags::FirstViewOfSkills, *second = FTUESeenFlags::SecondViewOfSkills,
                     *third = FTUESeenFlags::ThirdViewOfSkills;

ProfileData& Player() {
  return App().GetProfile().ProfileData();
}

bool AreWanted() {
  return App().GetGlobalConfig().enableFTUE && !Player().HasSeen(FTUESeenFlags::FirstBattleCompleted);
}

// A point between the figure's middle and its bars, so that the highlight shows both.
Object& AnchorOn(Object& performer) {
  const Ref<Object> middle = performer.FindChild("CrosshairsTargetNode");
  const Ref<Object> bars = performer.FindChild(TacticalPerformer::HealthBarNode);
  if (!middle || !bars) return bars ? *bars : performer;
  if (!middle->Get<UIHighlight>())
    middle->SetLocalPosition((middle->LocalPosition() + bars->LocalPosition()) * 0.5f);
  return *middle;
}

void Highlight(Object& target, UIHighlightControllerParams params) {
  UIHighlightController::PointAt(target, "", UILayerEnums::DefaultScreenOverlayLayer, std::move(params));
}

}  // namespace

void FirstBattleHints::PointAtTarget(Object& performer, Object& touchArea) {
  if (!AreWanted() || Player().HasSeenAll({first, second}) || _message) return;
  const LocalizationManager& texts = App().GetLocalizationManager();
  _message = ImportantFTUEUIController::Show(
      Player().HasSeen(first) ? texts.T("ftue_damagetype_message") : texts.T("ftue_tap_attack_message"),
      PivotPoint::Top, UILayerEnums::ConfirmationLayer, false);  // does not cover the enemy

  const Action<> strike(this, [this, touchArea = Ref<Object>(&touchArea)] {
    HideMessage();
    if (touchArea) touchArea->Send(TouchMessage::Click);
  });
  Highlight(
      AnchorOn(performer),
      {.size = {200, 210}, .arrowOrientation = UIHighlightArrowOrientation::Left, .clickCallback = strike});
}

void FirstBattleHints::HideMessage() {
  if (const Ref<ImportantFTUEUIController> message = std::exchange(_message, nullptr)) message->Hide();
}

void FirstBattleHints::OnTargetChosen() {
  if (!AreWanted()) return;
  App().GetFTUEManager().TriggerEvent("TapAndHoldClosePopup");
  if (!Player().TryMarkAsTempSeen(first)) Player().TryMarkAsTempSeen(second);
}

void FirstBattleHints::PointAtMove(Object& button) {
  if (!AreWanted() || !Player().HasSeenAll({first, second}) || !Player().TryMarkAsTempSeen(third)) return;
  Highlight(button, {.holdToDismiss = true});
  App().GetFTUEManager().TriggerEvent("TapAndHold");
}

void FirstBattleHints::OnMoveHeld() {
  if (!AreWanted()) return;
  App().GetFTUEManager().TriggerEvent("TapAndHoldClosePopup");
  if (Player().HasSeen(third) && Player().TryMarkAsTempSeen(FTUESeenFlags::FirstViewOfSkillInfo))
    App().GetEventManager().QueueEvent(UIHighlightController::HighlightButtonClickEventName);
}
