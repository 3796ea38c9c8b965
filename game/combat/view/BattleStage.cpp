#include "game/combat/view/BattleStage.h"

#include "engine/objects/World.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/combat/view/arena/ArenaPerformer.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"

void BattleStage::Set(OstrelApp& app, BattleModel& battle) {
  Clear();
  _encounterTreatment = {};
  _encounterTreatment.SetupBeforeBattle(app.GetProfile(),
                                        battle.Design().protoDB.GetPrototype<ScriptedBattlePrototype>(
                                            battle.CurrentBattleInstance()->ScriptedBattle));
  if (BattleModel::IsBattleHeadless()) return;

  _encounterNodes = World::FindFirst<::EncounterNodes>();
  if (!SelectedLayout()) return;
  _arenaPerformer = &SelectedLayout()->Owner().Add<ArenaPerformer>();
  _arenaPerformer->Setup(battle, *this);
}

void BattleStage::Clear() {
  if (_arenaPerformer) Object::Destroy(Ref<Component>(_arenaPerformer));
  _encounterNodes = nullptr;
}

Ref<TacticalEncounterLayout> BattleStage::SelectedLayout() const {
  return _encounterNodes ? _encounterNodes->SelectedLayout() : nullptr;
}

Ref<TacticalPerformer> BattleStage::GetPerformerByIdInCurrentLayout(std::string_view combatantId) const {
  const Ref<TacticalEncounterLayout> layout = SelectedLayout();
  const auto* node = layout ? layout->TryGetNodeForCombatantID(combatantId) : nullptr;
  return node ? node->spawner->Performer() : nullptr;
}

std::vector<Ref<TacticalPerformer>> BattleStage::GetPerformersByIdInCurrentLayout(
    const std::vector<std::string>& combatantIds) const {
  std::vector<Ref<TacticalPerformer>> performers;
  for (const std::string& id : combatantIds) {
    if (const Ref<TacticalPerformer> performer = GetPerformerByIdInCurrentLayout(id))
      performers.push_back(performer);
  }
  return performers;
}

void BattleStage::ReplayIntroCamera() {
  if (_arenaPerformer) _arenaPerformer->ReplayCameraIntroOnly();
}
