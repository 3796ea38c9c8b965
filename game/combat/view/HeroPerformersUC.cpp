#include "game/combat/view/HeroPerformersUC.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleStage.h"
#include "game/data/tables/ProgressionDataManager.h"

HeroPerformersUC::HeroPerformersUC(BattleModel& battleModel, BattleStage& stage)
    : _battleModel(&battleModel), _stage(&stage) {}

EventManager& HeroPerformersUC::Events() const {
  return _battleModel->Events();
}

float HeroPerformersUC::GetCalculatedAnimationSpeed() const {
  return _battleModel->GetPlayerCalculatedAnimationSpeed();
}

const CombatantInstance* HeroPerformersUC::GetCombatantInstanceForCombatantID(
    std::string_view combatantID) const {
  const CombatantInstance* found = _battleModel->FindCurrentCombatant(combatantID);
  if (!found) found = _battleModel->GetCombatantInstance(combatantID);
  if (!found) {
    LoggingManager::LogError("Could not find a combatant in the battleModel matching the id " +
                             std::string(combatantID));
  }
  return found;
}

int32_t HeroPerformersUC::GetFactionByCombatantID(std::string_view combatantID) const {
  const CombatantInstance* combatant = GetCombatantInstanceForCombatantID(combatantID);
  return combatant ? combatant->FactionID() : -1;
}

std::shared_ptr<const CharacterViewEntry> HeroPerformersUC::GetCharacterViewEntryByCombatantID(
    std::string_view combatantID) const {
  const CombatantInstance* combatant = GetCombatantInstanceForCombatantID(combatantID);
  if (!combatant) return nullptr;
  const CharacterViewData& looks = _battleModel->Design().progression.CharacterViewData();
  const std::string& skin = combatant->CharInstCache()->SkinName();
  return skin.empty() ? looks.GetViewData(combatant->ProtoId(), combatant->Rank())
                      : looks.GetViewDataUsingSkin(combatant->ProtoId(), skin);
}

Ref<Object> HeroPerformersUC::ClaimCharacterModelByCombatantID(std::string_view combatantID) const {
  return _stage->BattleAssetManager().ClaimCharacterModelByCharacterID(combatantID);
}

void HeroPerformersUC::ReleaseCharacterModel(Object& model) {
  BattleAssetManager::ReleaseCharacterModel(model);
}
