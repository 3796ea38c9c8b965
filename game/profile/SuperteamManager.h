#pragma once

#include "game/cellar/Unsaved.h"
#include "game/profile/SuperteamInstance.h"

class CharacterManager;
class Profile;

// A player's teams as the server sent them, and a copy in which screens change them. Both lists hold the same
// objects at first. A load creates new ones, but keeps the copy with its changes.
class SuperteamManager : public Tracked {
 public:
  static constexpr int32_t CharactersPerSuperteam = SuperteamInstance::CharactersPerSuperteam;
  static constexpr const char* ServerSuperteamsController = "SuperteamsController";

  using Team = std::shared_ptr<SuperteamInstance>;

  // Without a profile, these are the teams of another player, for display only.
  explicit SuperteamManager(const CharacterManager& characters, Profile* profile = nullptr)
      : _characters(characters), _profile(profile) {}
  void Load(const Json::Value& record);
  void Reset();

  // --- the teams as they were loaded
  int32_t TeamsTotal() const { return static_cast<int32_t>(_superteams.size()); }
  // -1 if the last one is gone and no other can fight.
  int32_t GetLastUsedOrFirstValidSuperteam(const SuperteamInstance::Characters& ownedCharacters) const;
  void SetLastUsedSuperteamIndex(int32_t index);

  // --- the copy. It is empty until a screen asks for it.
  void UpdateLocalCopy();  // keeps changes that the server has not answered yet
  Team GetSuperteamInstanceByIndex(int32_t index) const;  // null if there is none
  std::vector<Team> GetValidSuperteamList() const;        // those with somebody in them

  // Counts only heroes that the player owns. Hero screens use the manager of the profile that they show.
  bool IsCharacterInSuperteam(std::string_view characterId, int32_t superteamIndex) const;

  // --- changes. Heroes are sent to the server by UpdateSuperteams or a little later, a name at once.
  void AddCharacterToSuperteam(int32_t teamIndex, int32_t teamPosition, const std::string& characterId,
                               const Action<>& callback = {});
  void RemoveCharacterFromSuperteam(int32_t teamIndex, const std::string& characterId,
                                    const Action<>& callback = {});
  void ChangeSuperteamName(int32_t teamIndex, const std::string& newName);
  // Calls back once the server has accepted the teams, unless a later call has replaced this one.
  void UpdateSuperteams(Action<> callback = {});

  // --- used only by tests so far
  float GetHealDiscount(int32_t teamIndex) const;  // a share of the price
  const std::vector<Team>& Superteams() const { return _localCopySuperteams; }
  int32_t GetValidSuperteamCount() const { return static_cast<int32_t>(GetValidSuperteamList().size()); }
  std::string GetUniqueSuperteamName() const;
  bool HasOneEmptySuperteam() const;
  bool IsCharacterInAnySuperteam(std::string_view characterId) const;

 private:
  Profile& Owner() const;
  bool Holds(const SuperteamInstance& team, std::string_view characterId) const;
  void OnEdited();
  void SaveEdits() { SendTeams(false); }
  void SendTeams(bool isAwaited);
  void OnSuperteamsUpdated(int32_t edits, bool isAwaited);
  void OnUpdateFailed(int32_t edits, bool isAwaited, const Json::Value& refusal);
  void SayRefused(const Json::Value& refusal);

  const CharacterManager& _characters;
  Profile* const _profile;
  std::vector<Team> _superteams;
  std::vector<Team> _localCopySuperteams;
  Action<> _updateCharacterCallback;
  int32_t _edits = 0, _answeredEdits = 0;
  Unsaved _unsaved;
};
