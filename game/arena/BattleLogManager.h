#pragma once

#include "engine/base/Tracked.h"
#include "game/arena/IPvpMatchEntry.h"
#include "json/Value.h"

class Profile;

// An attack on the player's team. The player can take revenge for it once.
struct BattleLogEntry final : IPvpMatchEntry {
  int64_t time = 0;
  std::vector<Reward> rewards;  // the trophies that the player has won or lost
  std::vector<Reward> revengeRewards;
  std::vector<int32_t> revengeBonusPoints;  // additional trophies for each star
  bool revengeWon = false;
  bool revengeAttempted = false;
  bool defeated = false;  // the player's team has lost
  std::shared_ptr<BattleInstance> revengeBattleInstance;
  std::string opponentName;
  int32_t opponentLevel = 0;
  int32_t opponentTrophies = 0;
  int32_t rank = 0;

  std::string GetOpponentName() const override { return opponentName; }
  int32_t GetOpponentLevel() const override { return opponentLevel; }
  const std::vector<Reward>& GetRewards() const override { return revengeRewards; }
  std::shared_ptr<BattleInstance> GetBattleInstance() const override { return revengeBattleInstance; }
  int32_t GetOpponentTrophies() const override { return opponentTrophies; }
  int32_t GetOpponentRank() const override { return rank; }
  std::string CreateVpRangeStringFromMatchData() const override;
};

// The attacks of other players on this one in the arena.
class BattleLogManager final : public Tracked {
 public:
  using Entry = std::shared_ptr<const BattleLogEntry>;

  explicit BattleLogManager(Profile& profile) : _profile(profile) {}
  void Load(const Json::Value& log);  // replaces the old log

  const std::vector<Entry>& GetEntries() const { return _battleLogEntries; }
  Entry GetBattleLogEntryByBattleId(std::string_view battleInstanceId) const;  // null if there is none
  // Returns false if nothing was sent. Then the player has been told why.
  bool StartRevenge(int32_t superteamIndex, const std::string& battleInstanceId);

 private:
  Profile& _profile;
  std::vector<Entry> _battleLogEntries;
};
