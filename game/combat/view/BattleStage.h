#pragma once

#include "game/combat/view/BattleAssetManager.h"
#include "game/combat/view/EncounterTreatmentManager.h"

class ArenaPerformer;
class BattleModel;
class EncounterNodes;
class OstrelApp;
class TacticalEncounterLayout;
class TacticalPerformer;

// The visible side of a battle: the arena, the performers, and what the design adds. The BattleManager owns
// it together with the model, which does not use it. A headless battle has no nodes and performers.
class BattleStage final : public Tracked {
 public:
  void Set(OstrelApp& app, BattleModel& battle);  // for the battle that has just begun
  void Clear();

  ::BattleAssetManager& BattleAssetManager() { return _battleAssetManager; }
  // Kept after the battle, until the next one begins.
  const EncounterTreatmentManager& EncounterTreatment() const { return _encounterTreatment; }
  Ref<::EncounterNodes> EncounterNodes() const { return _encounterNodes; }
  Ref<TacticalEncounterLayout> SelectedLayout() const;
  Ref<TacticalPerformer> GetPerformerByIdInCurrentLayout(std::string_view combatantId) const;  // or null
  // Leaves out combatants without a performer.
  std::vector<Ref<TacticalPerformer>> GetPerformersByIdInCurrentLayout(
      const std::vector<std::string>& combatantIds) const;
  void ReplayIntroCamera();

 private:
  ::BattleAssetManager _battleAssetManager;
  EncounterTreatmentManager _encounterTreatment;
  Ref<::EncounterNodes> _encounterNodes;
  Ref<ArenaPerformer> _arenaPerformer;
};
