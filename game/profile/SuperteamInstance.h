#pragma once

#include "json/Builder.h"
#include "json/Enum.h"

class CharacterInstance;

// A team: up to four heroes by their ids, each in a place.
class SuperteamInstance {
 public:
  static constexpr int32_t CharactersPerSuperteam = 4;

  JSON_MEMBER_ENUM(SuperteamMemberRole, TeamLeader = 1, AIOnly = 2, Any = 4);  // flags
  using Characters = std::vector<std::shared_ptr<CharacterInstance>>;

  int32_t Index = 0;  // among the player's teams
  std::string Name;
  std::string IconSprite;
  int64_t LastUpdated = 0;
  bool Locked = false;

  // If `index` is -1, it is read from the record.
  void Load(const Json::Value& record, int32_t index);
  Json::Builder Save() const;

  const std::vector<std::string>& Heroes() const { return _heroes; }  // "" for an empty place
  void SetCharacters(const std::vector<std::string>& characterIds);
  // -1 stands for the first free place. A hero who is already in the team swaps places.
  void AddCharacter(const std::string& characterId, int32_t teamPosition);
  void RemoveCharacter(std::string_view characterId);
  void ClearCharacters() { _heroes.clear(); }
  // Takes away the places beyond this number. Their heroes move to free ones, or leave the team.
  void KeepPlaces(int32_t places) { KeepPlaces(_heroes, places); }
  static void KeepPlaces(std::vector<std::string>& heroes, int32_t places);

  int32_t GetIndexForCharacter(std::string_view characterId) const;  // -1 if it is not there
  bool ContainsCharacter(std::string_view characterId) const {
    return GetIndexForCharacter(characterId) >= 0;
  }
  int32_t GetActiveCharacterCount() const;
  std::shared_ptr<CharacterInstance> GetCharacter(const Characters& ownedCharacters,
                                                  int32_t teamPosition) const;
  Characters GetCharacters(const Characters& ownedCharacters) const;
  int32_t GetPower(const Characters& ownedCharacters) const;
  SuperteamMemberRole GetRoleFlags(std::string_view characterId, int32_t leadersPosition) const;

 private:
  std::vector<std::string> _heroes;
};
