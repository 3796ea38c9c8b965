#include "game/combat/view/TacticalPerformerSpawner.h"

#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/view/HeroPerformersUC.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"

static const Json::Registered<TacticalPerformerSpawner> registered;

void TacticalPerformerSpawner::Setup(HeroPerformersUC& performers, const QualitySettingsManager& quality) {
  _performersController = &performers;
  _shadowSetting = quality.GetExtra("Shadows").value_or(0);
}

void TacticalPerformerSpawner::SpawnCombatantByID(const std::string& combatantID, int32_t index) {
  DespawnCombatant();
  LoggingManager::Log("Instantiate Tactical Performer " + combatantID + " Now!");
  HeroPerformersUC& performers = *_performersController;
  if (!performers.GetCombatantInstanceForCombatantID(combatantID)) return;

  const int32_t side = performers.GetFactionByCombatantID(combatantID);
  const Vec3 facing = Owner().GetInParents<TacticalEncounterLayout>()->GetTeamFacing(side);
  _combatantID = combatantID;
  _performer = PerformerFactory::CreateTacticalPerformer(combatantID);
  _performer->Setup({combatantID, index, side, Owner().Position(), facing,
                     performers.GetCharacterViewEntryByCombatantID(combatantID), _shadowSetting},
                    performers);
  performers.Events().QueueEvent(PerformerSpawnedEvent, {combatantID, &_performer->Owner()});
}

void TacticalPerformerSpawner::DespawnCombatant() {
  if (!_performer) return;
  const Ref<Object> figure = &_performer->Owner();
  if (_performersController)
    _performersController->Events().TriggerEvent(PerformerDespawnedEvent, {_combatantID, figure});
  figure->Send(TacticalPerformer::LeavesMessage);
  _combatantID.clear();
  _performer->Teardown();
  Object::Destroy(figure);
}

bool TacticalPerformerSpawner::IsPerformerReady() const {
  return _performer && _performer->IsLoaded();
}
