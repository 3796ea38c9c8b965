#pragma once

#include "game/data/records/Prototype.h"

class CharacterPrototype;
class LootTablePrototype;
class ScriptedBattlePrototype;
class ScriptedBattleRewardsPrototype;

// For example "Daily": the tab that lists the mission.
struct MissionCategory : std::string {
  static std::string_view What() { return "mission category"; }
};

// A number of events of one kind that meet certain conditions. The server counts them.
struct MissionGoal {
  AtLeast<1, int64_t> Count;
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
  MissionCategory Category;
  AtLeast<0> Tier;
  Within<0, 1> IsEnabled;  // 1 or 0
  int32_t SortOrder = 0;
  SpriteId FlavorImage;
  SpriteId BorderImageOverride;
  SpriteId BorderCompleteImageOverride;
  SpriteId FillBarProgressOverride;
  LinkId ActionURL;

  std::vector<MissionGoal> Goals;
  AtLeast<0, int64_t> PlayerXP;
  Id<LootTablePrototype> RewardsLootTableProtoID;
  Lower<Id<ScriptedBattleRewardsPrototype>> RewardsSummaryProtoID;

  // --- when it is available, and to whom
  AtLeast<-1, int64_t> Duration;  // hours; -1: no limit
  AtLeast<0, int64_t> Cooldown;
  AtLeast<0, int64_t> StartDate;
  AtLeast<0, int64_t> EndDate;
  AtLeast<0> MinPlayerLevel;
  AtLeast<0> MaxPlayerLevel;
  Id<CharacterPrototype> OwnedHeroProtoId;
  AtLeast<0> OwnedHeroMinRank;
  Id<MissionPrototype> PreviousMission;
  Id<MissionPrototype> CompletedMissionProtoID;
  AtLeast<0> CompletedMissionCount;
  Id<MissionPrototype> CompletedMissionProtoIDForVisibility;
  Id<ScriptedBattlePrototype> CompletedBattleID;
  Id<ScriptedBattlePrototype> UnlockedBattleID;
  Id<ScriptedBattlePrototype> IncompleteBattleID;

  static void Describe(Type<MissionPrototype>& type);
};
