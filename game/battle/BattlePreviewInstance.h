#pragma once

#include "game/data/records/Reward.h"
#include "json/OrderedMap.h"

class CharacterInstance;
struct DesignData;

// What the server tells about a battle before it is fought: the enemies, and the possible rewards.
class BattlePreviewInstance {
 public:
  using Characters = std::vector<std::shared_ptr<CharacterInstance>>;

  // The possible amount of each reward.
  class PotentialRewardsContainer {
   public:
    void Setup(const Json::Value& data, int32_t battleXP);
    void AddRewardRange(const std::string& name, int32_t min, int32_t max);  // keeps the first range per name
    std::string GetPotentialRewardValue(std::string_view name) const;        // "10-25"; "" for none

   private:
    struct MinMax {
      int32_t min, max;
    };
    Json::OrderedMap<MinMax> _allPotentialRewards;
  };

  BattlePreviewInstance(const Json::Value& reply, const DesignData& design);

  std::string BattleId;
  std::string ConquestStateId;
  std::string ScriptedBattle;
  std::string BattleState;  // the preview is valid while the server reports this state
  int32_t RecommendedPowerScore = 0;
  // These lists contain ids of enemies.
  std::vector<std::string> WaveBosses;
  std::vector<std::vector<std::string>> Encounters;
  Characters Enemies;
  PotentialRewardsContainer FirstTimePotentialRewards, EveryTimePotentialRewards;
  std::vector<Reward> BattleRewards, CaptureRewards, FirstTimeRewards;

  std::string Boss() const { return WaveBosses.empty() ? "" : WaveBosses.back(); }
  std::shared_ptr<CharacterInstance> GetEnemyById(std::string_view id) const;  // null if there is none
  Characters GetWaveBosses() const { return EnemiesAmong(WaveBosses); }
  Characters GetEncounterCharacters(int32_t encounterIndex) const {
    return EnemiesAmong(Encounters.at(encounterIndex));
  }

 private:
  Characters EnemiesAmong(const std::vector<std::string>& ids) const;
};
