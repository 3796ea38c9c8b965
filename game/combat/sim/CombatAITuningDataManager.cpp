#include "game/combat/sim/CombatAITuningDataManager.h"

#include "game/cellar/Fields.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "json/Compiler.h"
#include "json/Parser.h"

void CombatAITuning::Describe(Type<CombatAITuning>& type) {
  JSON_FIELDS(CombatAITuning, PercentChanceToCancelTauntWhenAlone,
              PercentChanceToCancelTauntWhenAnotherTauntActive, TauntFilterProfileID,
              AverageTeamPercentHealthBelowWhichAiHeals, LowestTeammatePercentHealthBelowWhichAiHeals,
              HealFilterProfileID, PercentChanceToCancelInvisibilityWhenAlone, InvisibilityFilterProfileID);
}

void CombatAITuningDataManager::ReloadData(const DataLoader& load, bool isTextFile) {
  load(Files::combatAITuning,
       {this, [this, isTextFile](const DataFile& file) { OnLoaded(file, isTextFile); }});
}

void CombatAITuningDataManager::OnLoaded(const DataFile& file, bool isTextFile) {
  try {
    _tuning = ReadData<CombatAITuning>(isTextFile ? Json::Parser::Parse(file.Contents().Text())
                                                  : Json::Compiler::Parse(file.Contents().Text()));
  } catch (const std::exception& exception) {
    LoggingManager::LogError(std::string("Unable to load combatAITuning file: ") + exception.what());
  }
}
