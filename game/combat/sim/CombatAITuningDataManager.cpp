#include "game/combat/sim/CombatAITuningDataManager.h"

#include "game/app/LoggingManager.h"
#include "game/common/Files.h"
#include "game/data/records/Fields.h"
#include "json/Parser.h"

void CombatAITuning::Describe(Type<CombatAITuning>& type) {
  JSON_FIELDS(CombatAITuning, PercentChanceToCancelTauntWhenAlone,
              PercentChanceToCancelTauntWhenAnotherTauntActive, TauntFilterProfileID,
              AverageTeamPercentHealthBelowWhichAiHeals, LowestTeammatePercentHealthBelowWhichAiHeals,
              HealFilterProfileID, PercentChanceToCancelInvisibilityWhenAlone, InvisibilityFilterProfileID);
}

void CombatAITuningDataManager::ReloadData(const DataLoader& load) {
  load(Files::combatAITuning, {this, &CombatAITuningDataManager::OnLoaded});
}

void CombatAITuningDataManager::OnLoaded(const DataFile& file) {
  try {
    if (!file.asset) throw std::runtime_error("there is no such file");
    _tuning = ReadData<CombatAITuning>(Json::Parser::Parse(file.asset->Text()));
  } catch (const std::exception& exception) {
    LoggingManager::LogError(std::string("Unable to load combatAITuning file: ") + exception.what());
  }
}
