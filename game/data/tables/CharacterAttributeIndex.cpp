#include "game/data/tables/CharacterAttributeIndex.h"

#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "json/Compiler.h"
#include "json/Converter.h"

void CharacterAttributeIndex::Setup(const DataLoader& load) {
  _isLoaded = false;
  load(Files::characterAttributeIndex, {this, &CharacterAttributeIndex::OnFileLoaded});
}

void CharacterAttributeIndex::OnFileLoaded(const DataFile& file) {
  if (!file.asset) return;
  SetupFromAssetBytes(file.asset->Bytes());
  _isLoaded = true;
}

void CharacterAttributeIndex::SetupFromAssetBytes(std::shared_ptr<const std::string> bytes) {
  try {
    _cache = Json::Compiler::Parse(std::move(bytes));
  } catch (const std::exception& exception) {
    LoggingManager::LogError("Unable to load data from source file CharacterAttributeIndex: " +
                             std::string(exception.what()));
  }
}

std::vector<std::string> CharacterAttributeIndex::List(const char* section) const {
  return Json::Converter::AsStringList(_cache[section]);
}

std::string CharacterAttributeIndex::GetCharacterProtoIDByShardID(std::string_view shardID) const {
  return _cache["ShardIDToProtoID"][shardID].Text();
}

std::string CharacterAttributeIndex::GetCurrencyProtoIDByType(std::string_view type) const {
  const Json::Value id = _cache["CurrencyProtoIDByType"][type];
  return id.IsNull() ? std::string(type) : id.Text();
}

std::string CharacterAttributeIndex::GetPotentialRewardIDFromScriptedBattleID(
    std::string_view scriptedBattleID) const {
  return _cache["ScriptedBattlePotentialRewards"][scriptedBattleID].Text();
}

std::string CharacterAttributeIndex::GetAbilityToChoreographyId(std::string_view abilityID) const {
  return _cache["AbilityChoreoJoin"][abilityID].Text();
}

Json::Value CharacterAttributeIndex::GetConditionalListIfPresent(std::string_view abilityProtoID) const {
  return _cache["Conditionals"][abilityProtoID];
}
