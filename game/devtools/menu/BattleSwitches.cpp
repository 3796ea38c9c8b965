#include "game/devtools/menu/BattleSwitches.h"

#include "engine/objects/World.h"
#include "game/battle/hud/CharacterSpeedbar.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/LastingTool.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/floating/FloatingCombatTextController.h"

static const Json::Registered<BattleSwitches> registered;

BattleSwitches& BattleSwitches::Get() {
  return LastingTool::Get<BattleSwitches>();
}

void BattleSwitches::FellWave(BattleModel& battle) {
  CombatantList everybody;
  battle.GetCurrentCombatants(everybody);
  CombatantInstance* last = nullptr;
  for (CombatantInstance* enemy : everybody) {
    if (enemy->IsUserTeam() || !enemy->HasHealthLeft()) continue;
    enemy->ReceiveDamage(enemy->CurrentHealth(), true);
    battle.AddCombatantToDeathChecks(*enemy);
    last = enemy;
  }
  if (last) battle.CallMoveUpdate(MoveExecutionType::Death, last);  // tells the view who has died
}

void BattleSwitches::OnLateFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const bool isFighting = app && app->GetBattleManager().Sim();
  if (!isFighting) fellsWave = winsBattle = false;

  // The code that shows these objects does not know about the switches, and shows them again.
  std::vector<Ref<Object>> unwanted;
  if (isFighting) unwanted = Unwanted();
  for (const Ref<Object>& object : std::exchange(_hidden, unwanted)) {
    if (object && std::ranges::find(unwanted, object) == unwanted.end()) object->SetLocalScale(Vec3(1));
  }
  for (const Ref<Object>& object : unwanted) object->SetLocalScale(Vec3(0));

  if (!isFighting) return;
  HideHeroes();
  BattleModel& battle = *app->GetBattleManager().BattleModel();
  if (!battle.AcceptingInput() || !battle.IsMoveHistoryEmpty()) return;
  if (std::exchange(fellsWave, false) || winsBattle) FellWave(battle);
}

std::vector<Ref<Object>> BattleSwitches::Unwanted() const {
  std::vector<Ref<Object>> unwanted;
  if (!damage) {
    for (const auto& text : World::FindAll<FloatingCombatTextController>())
      unwanted.emplace_back(&text->Owner());
  }
  for (const auto& bar : World::FindAll<CharacterSpeedbar>()) {
    if (!speedBars) unwanted.emplace_back(&bar->Owner());
    if (!turnPointer && bar->TurnMark) unwanted.push_back(bar->TurnMark);
  }
  for (const UILayerEnums layer : {UILayerEnums::FloatersLayer, UILayerEnums::DefaultHUDLayer}) {
    if (battleUI) break;
    for (const auto& element : App().GetUIManager().GetLayer(layer).GetElementsByType<UIElement>())
      unwanted.emplace_back(&element->Owner());
  }
  return unwanted;
}

void BattleSwitches::HideHeroes() {
  const Ref<TacticalEncounterLayout> layout = App().GetBattleManager().Stage()->SelectedLayout();
  if (!layout || (heroes && !_heroesAreHidden)) return;
  for (const Ref<TacticalPerformer>& hero : layout->Performers(BattleWords::AttackerFactionID)) {
    if (hero) hero->SetVisibility(heroes && !hero->IsDead());
  }
  _heroesAreHidden = !heroes;
}
