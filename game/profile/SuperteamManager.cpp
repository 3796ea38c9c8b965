#include "game/profile/SuperteamManager.h"

#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/Statistics.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/ProfilePart.h"

static const ProfilePart<SuperteamManager> teams(
    {.make =
         [](Profile& profile) {
           return std::make_unique<SuperteamManager>(profile.CharacterManager(), &profile);
         },
     .load = [](SuperteamManager& teams, Profile&,
                const Json::Value& user) { teams.Load(user["SuperteamData"]); },
     .tearDown = &SuperteamManager::Reset});

SuperteamManager& Profile::SuperteamManager() {
  return teams.Of(*this);
}

namespace {

SuperteamManager::Team TeamAt(const std::vector<SuperteamManager::Team>& teams, int32_t index) {
  return index >= 0 && index < std::ssize(teams) ? teams[index] : nullptr;
}

Json::Value PlacesOf(const SuperteamInstance& team, int32_t teamIndex) {
  const Json::Value places = Json::Value::Array();
  for (const std::string& hero : team.Heroes()) {
    places.Append(Json::Value::Object({{"characterId", hero},
                                       {"teamIndex", teamIndex},
                                       {"teamPosition", places.Size()},
                                       {"teamName", team.Name}}));
  }
  return places;
}

}  // namespace

void SuperteamManager::Load(const Json::Value& record) {
  if (record.IsNull()) return;
  _superteams.clear();
  for (const Json::Value& team : record["Teams"].Elements()) {
    const int32_t index = TeamsTotal();
    _superteams.emplace_back(std::make_shared<SuperteamInstance>())->Load(team, index);
  }
}

void SuperteamManager::Reset() {
  for (const Team& team : std::exchange(_superteams, {})) team->ClearCharacters();
  for (const Team& team : std::exchange(_localCopySuperteams, {})) team->ClearCharacters();
  _updateCharacterCallback = {};
  _answeredEdits = _edits;
  _unsaved.Saved();
}

Profile& SuperteamManager::Owner() const {
  if (!_profile) throw std::logic_error("These teams are another player's");
  return *_profile;
}

// --- the teams as they were loaded

int32_t SuperteamManager::GetLastUsedOrFirstValidSuperteam(
    const SuperteamInstance::Characters& ownedCharacters) const {
  const int32_t lastUsed =
      _profile ? Owner().Services().options.GetInt(OptionsManager::LastUsedSuperteam, 0) : 0;
  if (const Team team = TeamAt(_superteams, lastUsed)) return team->Index;
  const auto able = std::ranges::find_if(
      _superteams, [&](const Team& team) { return team->GetPower(ownedCharacters) > 0; });
  return able == _superteams.end() ? -1 : (*able)->Index;
}

void SuperteamManager::SetLastUsedSuperteamIndex(int32_t index) {
  Owner().Services().options.SetInt(OptionsManager::LastUsedSuperteam, index);
}

float SuperteamManager::GetHealDiscount(int32_t teamIndex) const {
  const Team team = TeamAt(_superteams, teamIndex);
  const int32_t companions = team ? std::max(team->GetActiveCharacterCount() - 1, 0) : 0;
  return static_cast<float>(companions * Owner().Services().config.superteamHealingDiscountPercent) * 0.01f;
}

// --- the copy

// The loaded teams may be older than the changes.
void SuperteamManager::UpdateLocalCopy() {
  if (_answeredEdits == _edits) _localCopySuperteams = _superteams;
  if (!_profile) return;  // another player's teams are shown whole
  for (const Team& team : _localCopySuperteams) team->KeepPlaces(Owner().Services().config.PlacesInTeam());
}

SuperteamManager::Team SuperteamManager::GetSuperteamInstanceByIndex(int32_t index) const {
  return TeamAt(_localCopySuperteams, index);
}

std::vector<SuperteamManager::Team> SuperteamManager::GetValidSuperteamList() const {
  std::vector<Team> valid;
  for (int32_t index = 0; index < TeamsTotal(); ++index) {
    const Team team = GetSuperteamInstanceByIndex(index);
    if (team && team->GetActiveCharacterCount() > 0) valid.push_back(team);
  }
  return valid;
}

std::string SuperteamManager::GetUniqueSuperteamName() const {
  std::string name;
  for (int32_t number = 1; number <= TeamsTotal() + 1; ++number) {
    name = Owner().Services().texts.T("tf_superteam_defaultName", {{"1", std::to_string(number)}});
    if (std::ranges::none_of(_localCopySuperteams, [&](const Team& team) { return team->Name == name; }))
      break;
  }
  return name;
}

bool SuperteamManager::HasOneEmptySuperteam() const {
  return std::ranges::any_of(_localCopySuperteams, [this](const Team& team) {
    return team->GetCharacters(_characters.OwnedCharacters()).empty();
  });
}

bool SuperteamManager::Holds(const SuperteamInstance& team, std::string_view characterId) const {
  return team.ContainsCharacter(characterId) && _characters.GetCharacterById(characterId);
}

bool SuperteamManager::IsCharacterInAnySuperteam(std::string_view characterId) const {
  return std::ranges::any_of(_localCopySuperteams,
                             [&](const Team& team) { return Holds(*team, characterId); });
}

bool SuperteamManager::IsCharacterInSuperteam(std::string_view characterId, int32_t superteamIndex) const {
  const Team team = GetSuperteamInstanceByIndex(superteamIndex);
  return team && Holds(*team, characterId);
}

// --- changes

void SuperteamManager::AddCharacterToSuperteam(int32_t teamIndex, int32_t teamPosition,
                                               const std::string& characterId, const Action<>& callback) {
  if (const Team team = GetSuperteamInstanceByIndex(teamIndex)) {
    if (teamPosition >= 0 && teamPosition < std::ssize(team->Heroes())) {
      Statistics::Current().RemoveSuperteam({team->Heroes()[teamPosition], teamIndex});
    }
    team->AddCharacter(characterId, teamPosition);
    OnEdited();
    Statistics::Current().AssignSuperteam({characterId, teamIndex, teamPosition, team->Name});
  }
  callback();
}

void SuperteamManager::RemoveCharacterFromSuperteam(int32_t teamIndex, const std::string& characterId,
                                                    const Action<>& callback) {
  if (const Team team = GetSuperteamInstanceByIndex(teamIndex)) {
    team->RemoveCharacter(characterId);
    OnEdited();
    Statistics::Current().RemoveSuperteam({characterId, teamIndex});
  }
  callback();
}

void SuperteamManager::ChangeSuperteamName(int32_t teamIndex, const std::string& newName) {
  if (!Owner().Ready) return;  // the game was closed while the player typed
  // Rename both: after a load, the copy has its own object, and the next update would send its old name.
  for (const Team& team : {TeamAt(_superteams, teamIndex), GetSuperteamInstanceByIndex(teamIndex)}) {
    if (team) team->Name = newName;
  }
  ++_edits;
  Owner().SendProfileTransaction(ServerSuperteamsController, "RenameSuperteam",
                                 Json::Value::Object({{"teamIndex", teamIndex}, {"name", newName}}), {},
                                 {this, &SuperteamManager::SayRefused}, true);
}

void SuperteamManager::OnEdited() {
  ++_edits;
  _unsaved.Changed({this, &SuperteamManager::SaveEdits});
}

void SuperteamManager::UpdateSuperteams(Action<> callback) {
  _updateCharacterCallback = std::move(callback);
  SendTeams(true);
}

void SuperteamManager::SendTeams(bool isAwaited) {
  _unsaved.Saved();
  const Json::Value teams = Json::Value::Array();
  for (const Team& team : _localCopySuperteams) teams.Append(PlacesOf(*team, teams.Size()));
  Owner().SendProfileTransaction(
      ServerSuperteamsController, "UpdateSuperteams", Json::Value::Object({{"SuperTeam", teams}}),
      {this,
       [this, edits = _edits, isAwaited](const Json::Value&) { OnSuperteamsUpdated(edits, isAwaited); }},
      {this, std::bind_front(&SuperteamManager::OnUpdateFailed, this, _edits, isAwaited)}, isAwaited);
}

void SuperteamManager::OnSuperteamsUpdated(int32_t edits, bool isAwaited) {
  _answeredEdits = std::max(_answeredEdits, edits);
  if (isAwaited) std::exchange(_updateCharacterCallback, {})();
}

// If an update fails that nobody waits for, the changes are kept, and sent again when the screen is left:
// then the player is told about a refusal. After a lost connection, they wait for the next update.
void SuperteamManager::OnUpdateFailed(int32_t edits, bool isAwaited, const Json::Value& refusal) {
  if (!isAwaited) return _unsaved.Keep({this, &SuperteamManager::SaveEdits});
  if (!refusal.IsNull()) _answeredEdits = std::max(_answeredEdits, edits);
  SayRefused(refusal);
}

// If the connection was lost, the player is told anyway.
void SuperteamManager::SayRefused(const Json::Value& refusal) {
  if (refusal.IsNull()) return;
  LoggingManager::LogWarning("The teams were refused: " + refusal["error"].Text());
  Owner().Services().sayThatTeamsWereRefused();
}
