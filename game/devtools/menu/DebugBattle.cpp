// The part of the menu that changes the current battle and later ones.
#include "engine/device/Preferences.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Toggle.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraFreeRoamStrategy.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/menu/BattleSwitches.h"
#include "game/devtools/menu/DebugScreenController.h"

void DebugScreenController::DescribeBattle(Type<DebugScreenController>& type) {
  using Menu = DebugScreenController;
  JSON_FIELDS(DebugScreenController, headlessToggle, turnOrderToggle, turnPointerToggle, damageUIToggle,
              battleUIToggle, playerViewToggle);
  type.Operation("KillWave", &Menu::KillWave);
  type.Operation("OnNukeCombatants", &Menu::OnNukeCombatants);
  type.Operation("OnControllerSwitch", &Menu::OnControllerSwitch);
  type.Operation("OnReplayIntroCam", &Menu::OnReplayIntroCam);
  type.Operation("OnEnterFreeRoamCamera", &Menu::OnEnterFreeRoamCamera);
  type.Operation("ToggleDamageUI", &Menu::ToggleDamageUI);
  type.Operation("ToggleBattleUI", &Menu::ToggleBattleUI);
  type.Operation("ToggleSpeedBar", &Menu::ToggleSpeedBar);
  type.Operation("ToggleTurnPointer", &Menu::ToggleTurnPointer);
  type.Operation("OnTooglePlayerView", &Menu::OnTooglePlayerView);
  type.Operation("OnHeadlessMode", &Menu::OnHeadlessMode);
}

void DebugScreenController::ShowBattleSwitches() {
  const BattleSwitches& switches = BattleSwitches::Get();
  damageUIToggle->SetValue(switches.damage);
  battleUIToggle->SetValue(switches.battleUI);
  turnOrderToggle->SetValue(switches.speedBars);
  turnPointerToggle->SetValue(switches.turnPointer);
  playerViewToggle->SetValue(switches.heroes);
  headlessToggle->SetValue(Preferences::GetInt(BattleModel::HeadlessBattleTogglePrefsKey) != 0);
}

bool DebugScreenController::IsFighting() {
  const bool isFighting = App().GetBattleManager().Sim();
  if (!isFighting) Say("There is no battle");
  return isFighting;
}

// --- the fight

void DebugScreenController::KillWave() {
  if (!IsFighting()) return;
  BattleSwitches::Get().fellsWave = true;
  OnCloseClick();
}

void DebugScreenController::OnNukeCombatants() {
  if (!IsFighting()) return;
  BattleSwitches::Get().winsBattle = true;
  OnCloseClick();
}

void DebugScreenController::OnControllerSwitch() {
  if (!IsFighting()) return;
  BattleUIController& controls = App().GetBattleUIController();
  controls.BattleControlToggle(BattleUIController::BattleControl::Auto);
  const bool isAuto = controls.GetBattleControl(BattleUIController::BattleControl::Auto);
  Say(isAuto ? "The heroes fight alone" : "The player chooses");
}

// --- the camera

void DebugScreenController::OnReplayIntroCam() {
  if (!IsFighting()) return;
  OnCloseClick();
  App().GetBattleManager().Stage()->ReplayIntroCamera();
}

void DebugScreenController::OnEnterFreeRoamCamera() {
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  if (!camera) return Say("This scene has no such camera");
  if (camera->Mode() == CombatCamera::Key::FreeRoam) {
    CombatCameraFreeRoamStrategy::LeaveFreeRoam();
    return Say("The camera is the game's again");
  }
  CombatCameraFreeRoamStrategy::EnterFreeRoam();
  Say("The gamepad flies the camera");
}

// --- what to show

void DebugScreenController::ToggleDamageUI() {
  BattleSwitches::Get().damage = damageUIToggle->Value();
}
void DebugScreenController::ToggleBattleUI() {
  BattleSwitches::Get().battleUI = battleUIToggle->Value();
}
void DebugScreenController::ToggleSpeedBar() {
  BattleSwitches::Get().speedBars = turnOrderToggle->Value();
}
void DebugScreenController::ToggleTurnPointer() {
  BattleSwitches::Get().turnPointer = turnPointerToggle->Value();
}
void DebugScreenController::OnTooglePlayerView() {
  BattleSwitches::Get().heroes = playerViewToggle->Value();
}

void DebugScreenController::OnHeadlessMode() {
  Preferences::SetInt(BattleModel::HeadlessBattleTogglePrefsKey, headlessToggle->Value());
}
