#include "engine/objects/World.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleAssetManager.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/EncounterTreatmentManager.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/combat/view/arena/ArenaPerformer.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"

// What only a battle needs that somebody watches.

::BattleAssetManager& BattleModel::BattleAssetManager() {
  if (!_battleAssetManager) _battleAssetManager = std::make_shared<::BattleAssetManager>();
  return *_battleAssetManager;
}

EncounterTreatmentManager& BattleModel::EncounterTreatment() {
  if (!_encounterTreatment) _encounterTreatment = std::make_shared<EncounterTreatmentManager>();
  return *_encounterTreatment;
}

void BattleModel::Update() {
  if (_battleAssetManager) _battleAssetManager->Update();
}

void BattleModel::SetStage() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !_services.options) return;
  _encounterTreatment = nullptr;
  EncounterTreatment().SetupBeforeBattle(
      app->GetProfile(),
      Design().protoDB.GetPrototype<ScriptedBattlePrototype>(_battleInstance->ScriptedBattle));
  if (IsBattleHeadless()) return;

  _encounterNodes = World::FindFirst<::EncounterNodes>();
  if (!SelectedLayout()) return;
  _arenaPerformer = &SelectedLayout()->Owner().Add<ArenaPerformer>();
  _arenaPerformer->Setup(*app, *this);
}

void BattleModel::ClearStage() {
  if (_arenaPerformer) Object::Destroy(Ref<Component>(_arenaPerformer));
  _encounterNodes = nullptr;
}

Ref<TacticalEncounterLayout> BattleModel::SelectedLayout() const {
  return _encounterNodes ? _encounterNodes->SelectedLayout() : nullptr;
}

Ref<TacticalPerformer> BattleModel::GetPerformerByIdInCurrentLayout(std::string_view combatantId) const {
  const Ref<TacticalEncounterLayout> layout = SelectedLayout();
  const auto* node = layout ? layout->TryGetNodeForCombatantID(combatantId) : nullptr;
  return node ? node->spawner->Performer() : nullptr;
}

std::vector<Ref<TacticalPerformer>> BattleModel::GetPerformersByIdInCurrentLayout(
    const std::vector<std::string>& combatantIds) const {
  std::vector<Ref<TacticalPerformer>> performers;
  for (const std::string& id : combatantIds) {
    if (const Ref<TacticalPerformer> performer = GetPerformerByIdInCurrentLayout(id))
      performers.push_back(performer);
  }
  return performers;
}

void BattleModel::ReplayIntroCamera() {
  if (_arenaPerformer) _arenaPerformer->ReplayCameraIntroOnly();
}
