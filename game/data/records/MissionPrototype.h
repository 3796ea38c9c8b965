#pragma once

#include "game/data/records/Prototype.h"

class CharacterPrototype;
class LootTablePrototype;
class ScriptedBattlePrototype;
class ScriptedBattleRewardsPrototype;

// So many events of one kind, under conditions. The server counts them.
struct MissionGoal {
  int64_t Count = 0;
  std::string EventID;
  std::string Condition1, Condition1Value;
  std::string Condition2, Condition2Value;
  std::string Condition3, Condition3Value;
  static void Describe(Type<MissionGoal>& type);
};

class MissionPrototype : public Prototype {
 public:
  TextId Name;
  TextId Description;
  TextId LongDescription;
  std::string Category;  // the tab that lists it
  int32_t Tier = 0;
  int32_t IsEnabled = 0;  // 1 or 0
  int32_t SortOrder = 0;
  SpriteId FlavorImage;
  SpriteId BorderImageOverride;
  SpriteId BorderCompleteImageOverride;
  SpriteId FillBarProgressOverride;
  std::string ActionURL;

  std::vector<MissionGoal> Goals;
  int64_t PlayerXP = 0;
  Id<LootTablePrototype> RewardsLootTableProtoID;
  Lower<Id<ScriptedBattleRewardsPrototype>> RewardsSummaryProtoID;

  // --- when, and for whom
  int64_t Duration = 0;  // hours; -1: no limit
  int64_t Cooldown = 0;
  int64_t StartDate = 0;
  int64_t EndDate = 0;
  int32_t MinPlayerLevel = 0;
  int32_t MaxPlayerLevel = 0;
  Id<CharacterPrototype> OwnedHeroProtoId;
  int32_t OwnedHeroMinRank = 0;
  Id<MissionPrototype> PreviousMission;
  Id<MissionPrototype> CompletedMissionProtoID;
  int32_t CompletedMissionCount = 0;
  Id<MissionPrototype> CompletedMissionProtoIDForVisibility;
  Id<ScriptedBattlePrototype> CompletedBattleID;
  Id<ScriptedBattlePrototype> UnlockedBattleID;
  Id<ScriptedBattlePrototype> IncompleteBattleID;

  static void Describe(Type<MissionPrototype>& type);
};
