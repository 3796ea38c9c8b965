#pragma once

#include "engine/base/Action.h"
#include "game/profile/CharacterInstance.h"

// The heroes that a player owns. Every load creates new objects, so keep a hero's id and look it up again.
class CharacterManager {
 public:
  using Character = std::shared_ptr<CharacterInstance>;
  // Fetches an asset's bundle for later, and calls back with the name of the bundle.
  using DownloadModel = Action<const std::string&, Action<const std::string&>>;

  // Ascended heroes look different. If a hero is about to ascend, this downloads the new model in advance.
  explicit CharacterManager(const DesignData& design, DownloadModel downloadModel = {})
      : _design(design), _downloadModel(std::move(downloadModel)) {}
  void Load(const Json::Value& record);
  void ClearCharacters() { _ownedCharacters.clear(); }

  const std::vector<Character>& OwnedCharacters() const { return _ownedCharacters; }
  bool OwnsCharacter(std::string_view protoId) const {
    return GetCharacterByProtoId(protoId, _ownedCharacters) != nullptr;
  }

  // Null for a hero that is not owned.
  Character GetCharacterById(std::string_view id) const { return GetCharacterById(id, _ownedCharacters); }
  Character GetCharacterByShardName(std::string_view shardProtoId) const;
  // If the player does not own the hero, this makes a new one, for display only.
  Character GetCharacterByProtoId(std::string_view protoId) const;
  // Also finds heroes that are not owned, by the id that GetCharacterByProtoId gave them.
  Character GetAnyCharacterById(std::string_view id) const;

  static Character GetCharacterById(std::string_view id, const std::vector<Character>& source);
  static Character GetCharacterByProtoId(std::string_view protoId, const std::vector<Character>& source);

 private:
  void PrefetchLegendaryModelIfNeeded(const CharacterInstance& character) const;

  const DesignData _design;
  const DownloadModel _downloadModel;
  std::vector<Character> _ownedCharacters;
};
