#include "game/profile/SuperteamInstance.h"

#include "game/cellar/LoggingManager.h"
#include "game/profile/CharacterInstance.h"

void SuperteamInstance::Load(const Json::Value& record, int32_t index) {
  if (record.IsNull()) return;
  if (index != -1) {
    Index = index;
  } else if (!record["Index"].IsNull()) {
    Index = record["Index"].AsInt();
  }
  Name = record["Name"].Text();
  IconSprite = record["IconSprite"].Text();
  _heroes.clear();
  int32_t position = 0;
  for (const Json::Value& hero : record["Heroes"].Elements()) AddCharacter(hero.Text(), position++);
  LastUpdated = record["LastUpdated"].AsLong();
  Locked = record["Locked"].AsBoolean();
}

Json::Builder SuperteamInstance::Save() const {
  Json::Builder record;
  record["Index"] = Index;
  record["Name"] = Name;
  record["IconSprite"] = IconSprite;
  if (!_heroes.empty())
    record["Heroes"] = Json::Builder::Build(_heroes, [](const std::string& id) { return id; });
  record["LastUpdated"] = LastUpdated;
  record["Locked"] = Locked;
  return record;
}

void SuperteamInstance::SetCharacters(const std::vector<std::string>& characterIds) {
  const std::vector<std::string> ids = characterIds;  // they may be the team's own list
  _heroes.clear();
  for (const std::string& id : ids) AddCharacter(id, -1);
}

void SuperteamInstance::AddCharacter(const std::string& characterId, int32_t teamPosition) {
  if (teamPosition >= CharactersPerSuperteam || teamPosition < -1) {
    LoggingManager::LogError("Attempt to add a character to superteam with invalid team position " +
                             std::to_string(teamPosition));
    return;
  }
  const std::string id = characterId;
  if (teamPosition == -1) {
    const auto free = std::ranges::find(_heroes, "");
    if (free != _heroes.end()) {
      *free = id;
    } else if (std::ssize(_heroes) < CharactersPerSuperteam) {
      _heroes.push_back(id);
    }
    return;
  }
  if (std::ssize(_heroes) <= teamPosition) _heroes.resize(teamPosition + 1);
  const auto before = std::ranges::find(_heroes, id);
  if (before != _heroes.end()) *before = _heroes[teamPosition];
  _heroes[teamPosition] = id;
}

void SuperteamInstance::RemoveCharacter(std::string_view characterId) {
  const auto found = std::ranges::find(_heroes, characterId);
  if (found != _heroes.end()) found->clear();
}

void SuperteamInstance::KeepPlaces(std::vector<std::string>& heroes, int32_t places) {
  for (; std::ssize(heroes) > places; heroes.pop_back()) {
    const auto free = std::ranges::find(heroes, "");
    if (free != heroes.end()) std::swap(*free, heroes.back());
  }
}

int32_t SuperteamInstance::GetIndexForCharacter(std::string_view characterId) const {
  const auto found = std::ranges::find(_heroes, characterId);
  return found == _heroes.end() ? -1 : static_cast<int32_t>(found - _heroes.begin());
}

int32_t SuperteamInstance::GetActiveCharacterCount() const {
  return static_cast<int32_t>(
      std::ranges::count_if(_heroes, [](const std::string& id) { return !id.empty(); }));
}

std::shared_ptr<CharacterInstance> SuperteamInstance::GetCharacter(const Characters& ownedCharacters,
                                                                   int32_t teamPosition) const {
  if (teamPosition < 0 || teamPosition >= std::ssize(_heroes) || _heroes[teamPosition].empty())
    return nullptr;
  const auto found = std::ranges::find(ownedCharacters, _heroes[teamPosition],
                                       [](const auto& character) { return character->ID(); });
  return found == ownedCharacters.end() ? nullptr : *found;
}

SuperteamInstance::Characters SuperteamInstance::GetCharacters(const Characters& ownedCharacters) const {
  Characters characters;
  for (int32_t i = 0; i < std::ssize(_heroes); ++i) {
    if (auto character = GetCharacter(ownedCharacters, i)) characters.push_back(std::move(character));
  }
  return characters;
}

int32_t SuperteamInstance::GetPower(const Characters& ownedCharacters) const {
  int32_t power = 0;
  for (const auto& character : GetCharacters(ownedCharacters)) power += character->GetPower();
  return power;
}

SuperteamInstance::SuperteamMemberRole SuperteamInstance::GetRoleFlags(std::string_view characterId,
                                                                       int32_t leadersPosition) const {
  const bool leads = leadersPosition >= 0 && leadersPosition < std::ssize(_heroes) &&
                     _heroes[leadersPosition] == characterId;
  return static_cast<SuperteamMemberRole>(
      static_cast<int32_t>(SuperteamMemberRole::Any) |
      (leads ? static_cast<int32_t>(SuperteamMemberRole::TeamLeader) : 0));
}
