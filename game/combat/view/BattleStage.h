#pragma once

#include "game/combat/view/BattleAssetManager.h"
#include "game/combat/view/EncounterTreatmentManager.h"

class ArenaPerformer;
class BattleModel;
class EncounterNodes;
class OstrelApp;
class TacticalEncounterLayout;
class TacticalPerformer;

// Where a battle is watched: the arena, who stands there, and what the design adds to it. The battle's host
// holds it beside the model, which knows nothing of it. A headless battle has no nodes and no performers.
class BattleStage final : public Tracked {
 public:
  void Set(OstrelApp& app, BattleModel& battle);  // for the battle that has just begun
  void Clear();

  ::BattleAssetManager& BattleAssetManager() { return _battleAssetManager; }
  const EncounterTreatmentManager& EncounterTreatment() const { return _encounterTreatment; }  // of the last
  Ref<::EncounterNodes> EncounterNodes() const { return _encounterNodes; }
  Ref<TacticalEncounterLayout> SelectedLayout() const;
  Ref<TacticalPerformer> GetPerformerByIdInCurrentLayout(std::string_view combatantId) const;  // or null
  // Leaves out those who have none.
  std::vector<Ref<TacticalPerformer>> GetPerformersByIdInCurrentLayout(
      const std::vector<std::string>& combatantIds) const;
  void ReplayIntroCamera();

 private:
  ::BattleAssetManager _battleAssetManager;
  EncounterTreatmentManager _encounterTreatment;
  Ref<::EncounterNodes> _encounterNodes;
  Ref<ArenaPerformer> _arenaPerformer;
};
