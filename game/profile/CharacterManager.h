#pragma once

#include "engine/base/Action.h"
#include "game/profile/CharacterInstance.h"

// The heroes that a player owns. Every load makes them anew: keep a hero's id and look it up again.
class CharacterManager {
 public:
  using Character = std::shared_ptr<CharacterInstance>;
  // Fetches an asset's bundle for later, and calls back with the name of the bundle.
  using DownloadModel = Action<const std::string&, Action<const std::string&>>;

  // Whoever is about to ascend looks different afterwards: that model is asked for in advance.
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
  // For a hero that is not owned a new one, only to be shown.
  Character GetCharacterByProtoId(std::string_view protoId) const;
  // An owned one, or one of those by the id that it was given.
  Character GetAnyCharacterById(std::string_view id) const;

  static Character GetCharacterById(std::string_view id, const std::vector<Character>& source);
  static Character GetCharacterByProtoId(std::string_view protoId, const std::vector<Character>& source);

 private:
  void PrefetchLegendaryModelIfNeeded(const CharacterInstance& character) const;

  const DesignData _design;
  const DownloadModel _downloadModel;
  std::vector<Character> _ownedCharacters;
};
