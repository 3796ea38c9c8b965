#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Event.h"

class HeroPerformersUC;
class QualitySettingsManager;
class TacticalPerformer;

// For a node of an encounter's layout: creates the performer that stands there, and removes it again.
class TacticalPerformerSpawner final : public Component {
 public:
  struct TacticalPerformerSpawnerData {
    std::string CombatantID;
    Ref<Object> Model3D;  // the performer's object
  };
  static constexpr EventName<TacticalPerformerSpawnerData> PerformerSpawnedEvent{"PerformerSpawned"};
  static constexpr EventName<TacticalPerformerSpawnerData> PerformerDespawnedEvent{"PerformerDespawned"};
  static void Describe(Type<TacticalPerformerSpawner>& type) { type.Base<Component>(); }

  void Setup(HeroPerformersUC& performers, const QualitySettingsManager& quality);
  void Teardown() { _performersController = nullptr; }  // the performer stays on the field

  // `index` is that of the node in its layout. A performer that is already there is removed first.
  void SpawnCombatantByID(const std::string& combatantID, int32_t index);
  void DespawnCombatant();

  const std::string& CombatantID() const { return _combatantID; }
  Ref<TacticalPerformer> Performer() const { return _performer; }
  bool IsPerformerReady() const;

 private:
  Ref<HeroPerformersUC> _performersController;
  std::string _combatantID;
  Ref<TacticalPerformer> _performer;
  int32_t _shadowSetting = 0;
};
