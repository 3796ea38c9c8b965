#include "game/profile/CharacterManager.h"

#include "game/cellar/LoggingManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"

static constexpr std::string_view notOwnedPrefix = "temp_";

void CharacterManager::Load(const Json::Value& record) {
  if (record.IsNull()) return;
  ClearCharacters();
  for (const Json::Value& hero : record["OwnedCharacters"].Elements()) {
    try {
      _ownedCharacters.push_back(std::make_shared<CharacterInstance>(_design, hero));
    } catch (const std::exception& exception) {
      LoggingManager::LogError("A hero does not read: " + hero["ID"].Text() + " " + exception.what());
      continue;
    }
    PrefetchLegendaryModelIfNeeded(*_ownedCharacters.back());
  }
}

void CharacterManager::PrefetchLegendaryModelIfNeeded(const CharacterInstance& character) const {
  if (character.Rank() != _design.config.maximumHeroicRank) return;
  const CharacterViewData::Entry next =
      _design.progression.CharacterViewData().GetViewData(character.ProtoID(), character.Rank() + 1);
  if (!next) return;
  _downloadModel(next->ModelPrefabAsset, [protoId = character.ProtoID()](const std::string& bundle) {
    LoggingManager::Log("Legendary model preloaded for character: " + protoId + " (" + bundle + ")");
  });
}

CharacterManager::Character CharacterManager::GetAnyCharacterById(std::string_view id) const {
  if (!id.starts_with(notOwnedPrefix)) return GetCharacterById(id);
  return GetCharacterByProtoId(id.substr(notOwnedPrefix.size()));
}

CharacterManager::Character CharacterManager::GetCharacterById(std::string_view id,
                                                               const std::vector<Character>& source) {
  const auto found =
      std::ranges::find_if(source, [id](const Character& character) { return character->ID() == id; });
  return found == source.end() ? nullptr : *found;
}

CharacterManager::Character CharacterManager::GetCharacterByProtoId(std::string_view protoId,
                                                                    const std::vector<Character>& source) {
  const auto found = std::ranges::find_if(
      source, [protoId](const Character& character) { return character->ProtoID() == protoId; });
  return found == source.end() ? nullptr : *found;
}

CharacterManager::Character CharacterManager::GetCharacterByProtoId(std::string_view protoId) const {
  if (const Character owned = GetCharacterByProtoId(protoId, _ownedCharacters)) return owned;
  const Json::Value record = Json::Value::Object({{"ID", std::string(notOwnedPrefix).append(protoId)},
                                                  {"ProtoID", protoId},
                                                  {"Stamina", 100000},
                                                  {"Rank", 0},
                                                  {"PrestigeCount", 0}});
  return std::make_shared<CharacterInstance>(_design, record);
}

CharacterManager::Character CharacterManager::GetCharacterByShardName(std::string_view shardProtoId) const {
  const auto found = std::ranges::find_if(_ownedCharacters, [shardProtoId](const Character& character) {
    return character->GetPrototype() && character->GetPrototype()->shardProtoId == shardProtoId;
  });
  return found == _ownedCharacters.end() ? nullptr : *found;
}
