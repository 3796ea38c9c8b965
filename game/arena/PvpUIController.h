#pragma once

#include "game/arena/BattleLogManager.h"
#include "game/arena/PvPMatchManager.h"

class CharacterInstance;
class IProfile;
class LocalizationManager;
class OstrelApp;
class Sprite;

// Answers the questions of the arena's screens. An opponent is identified by the id of the battle, which may
// be one from the list or an attack on the player.
class PvpUIController final : public Tracked {
 public:
  using Matches = PvPMatchManager::Entry;
  using Logs = BattleLogManager::Entry;
  using LeaderboardRank = PvPMatchManager::LeaderboardRank;
  using PvpRewards = PvPMatchManager::PvpRewards;

  // --- lists, in the server's order; empty while there are none
  std::vector<Matches> GetMatchesList() const;
  const std::vector<Logs>& GetLogsList() const;
  const std::vector<LeaderboardRank>& GetTopList() const;
  std::vector<PvpRewards> GetRewardList() const;

  // --- the player's own standing
  int32_t GetCurrentLeaderboardRank() const;
  int32_t GetCurrentLeaderboardLeague() const;
  int32_t GetCurrentWinStreak() const;
  std::optional<Reward> GetFirstCompletionReward() const;  // without its amount
  std::vector<Currency> GetRefreshCost() const;

  // --- an opponent. For an unknown battle, these return null or nothing.
  std::shared_ptr<const IPvpMatchEntry> GetMatchEntry(const std::string& battleId) const;
  std::shared_ptr<BattleInstance> GetBattleInstanceById(const std::string& battleId) const;
  std::vector<std::shared_ptr<CharacterInstance>> GetEnemyList(const std::string& battleId) const;
  bool IsRevengeBattle(const std::string& battleId) const;
  std::vector<Currency> GetCost(const std::string& battleId) const;

  // Returns false if nothing was sent. Then the player has been told why.
  bool StartPvpBattle(int32_t superteamIndex, const std::string& battleId);
  void Play(const std::string& battleId);  // opens the screen before the battle
  void InspectOpponent(const std::string& battleId);
  void InspectPlayer(const std::string& userId);  // loads the player from the server
  void OpenProfile(const std::shared_ptr<IProfile>& profile);

  // --- texts
  // The rewards for a victory; "0", with a warning, if the entry has none.
  static std::string VictoryPointsOf(const IPvpMatchEntry& entry);
  static std::string TokensOf(const IPvpMatchEntry& entry);
  static std::string LevelText(int32_t level);
  static int64_t GetLeaderboardTimeLeftInSeconds(OstrelApp& app);  // until the tournament ends
  static std::string GetLeaderboardTimeLeft(OstrelApp& app);
  std::string GetTimeLeft(int64_t foughtTime) const;  // how long ago the battle was
  static std::string GetDiffTime(const LocalizationManager& texts, int64_t start, int64_t end);
  static std::string GetRankIcon(int32_t rank) { return "rank_" + std::to_string(rank) + "_pvp"; }
  static void ShowRankIcon(Sprite& icon, int32_t rank);  // only a few ranks have one
  static std::string ToStringPlusMinus(int64_t value);
  static std::string ToStringMultiply(int64_t value);

 private:
  PvPMatchManager& Manager() const;
  BattleLogManager& Log() const;
};
