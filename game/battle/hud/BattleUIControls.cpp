// The three switches of a battle: pause, fast forward, and letting the heroes fight by themselves.
#include "game/battle/hud/BattleControlsHub.h"
#include "game/battle/hud/BattlePauseHub.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/ArenaManager.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

bool BattleUIController::GetBattleControl(BattleControl control) const {
  return _battleControlStates.at(static_cast<size_t>(control));
}

void BattleUIController::BattleControlToggle(BattleControl control) {
  const bool on = StateOf(control) = !StateOf(control);
  switch (control) {
    case BattleControl::Pause:
      OnPauseToggle(on);
      break;
    case BattleControl::FastForward:
      OnFastForwardToggle(on);
      break;
    case BattleControl::Auto:
      OnAutoToggle(on);
      break;
  }
  Events().TriggerEvent(BattleControlToggleEventName, {control, on});
}

// --- from battle to battle

void BattleUIController::TakeUpControls() {
  const bool isFast = _app->GetOptionsManager().GetBool(OptionsManager::FastForwardToggledKey, false);
  StateOf(BattleControl::FastForward) = isFast;
  StateOf(BattleControl::Auto) = Model()->CachedTrackingAIState;
  OnFastForwardToggle(isFast);
  if (_app->GetProfile().ProfileData().HasSeen(FTUESeenFlags::FirstBattleCompleted))
    BattleControlsHub::Show();
}

// Outside of battles, everything runs at normal speed.
void BattleUIController::RestoreSpeed() {
  if (std::exchange(_isInBattle, false)) SetSpeed(_app->GetGlobalConfig().combatAnimationSpeedNormal);
}

// --- what each of them does

void BattleUIController::OnPauseToggle(bool on) {
  if (on) {
    _pausePopupID = BattlePauseHub::Show({this, &BattleUIController::OnPausePopupClosed});
  } else {
    _app->GetPopupManager().CancelPopup(std::exchange(_pausePopupID, ""));
  }
  OnFastForwardToggle(GetBattleControl(BattleControl::FastForward));
}

void BattleUIController::OnPausePopupClosed() {
  _pausePopupID.clear();
  EndPause();
}

void BattleUIController::EndPause() {
  if (GetBattleControl(BattleControl::Pause)) BattleControlToggle(BattleControl::Pause);
}

void BattleUIController::OnFastForwardToggle(bool on) {
  const GlobalConfigManager& config = _app->GetGlobalConfig();
  const float speed = on ? config.combatAnimationSpeedFast : config.combatAnimationSpeedNormal;
  SetSpeed(GetBattleControl(BattleControl::Pause) ? 0 : speed);
  // Stored at once, because the player may close the game before the battle ends.
  _app->GetOptionsManager().SetBool(OptionsManager::FastForwardToggledKey, on);
}

void BattleUIController::SetSpeed(float speed) {
  _app->GetOptionsManager().SetFloat(OptionsManager::AnimationSpeedKey, speed);
  Events().TriggerEvent(BattleModel::CombatAnimationSpeedChangeEventName, speed);
}

void BattleUIController::OnAutoToggle(bool on) {
  if (!dynamic_cast<ArenaManager*>(_app->GetBattleManager().Sim())) return;
  if (!Model()->CurrentBattleInstance()->IsPVP)
    _app->GetOptionsManager().SetBool(OptionsManager::AutoPlayKey, on);
  if (on) _abilityProtoId.clear();
  Events().TriggerEvent(BattleWords::ChangeAutoModeEvent, on);
}
