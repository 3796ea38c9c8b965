#include "game/data/records/MissionPrototype.h"

static const Json::Registered<MissionPrototype> registered;

void MissionGoal::Describe(Type<MissionGoal>& type) {
  type.Field("count", &MissionGoal::Count);
  type.Field("eventID", &MissionGoal::EventID);
  type.Field("condition1", &MissionGoal::Condition1);
  type.Field("condition1Value", &MissionGoal::Condition1Value);
  type.Field("condition2", &MissionGoal::Condition2);
  type.Field("condition2Value", &MissionGoal::Condition2Value);
  type.Field("condition3", &MissionGoal::Condition3);
  type.Field("condition3Value", &MissionGoal::Condition3Value);
}

void MissionPrototype::Describe(Type<MissionPrototype>& type) {
  type.Base<Prototype>();
  type.Field("name", &MissionPrototype::Name);
  type.Field("description", &MissionPrototype::Description);
  type.Field("longDescription", &MissionPrototype::LongDescription);
  type.Field("category", &MissionPrototype::Category);
  type.Field("tier", &MissionPrototype::Tier);
  type.Field("isEnabled", &MissionPrototype::IsEnabled);
  type.Field("sortOrder", &MissionPrototype::SortOrder);
  type.Field("flavorImage", &MissionPrototype::FlavorImage);
  type.Field("borderImageOverride", &MissionPrototype::BorderImageOverride);
  type.Field("borderCompleteImageOverride", &MissionPrototype::BorderCompleteImageOverride);
  type.Field("fillBarProgressOverride", &MissionPrototype::FillBarProgressOverride);
  type.Field("actionURL", &MissionPrototype::ActionURL);

  type.Field("goals", &MissionPrototype::Goals);
  type.Field("playerXPReward", &MissionPrototype::PlayerXP);
  type.Field("rewardsLootTableProtoID", &MissionPrototype::RewardsLootTableProtoID);
  type.Field("rewardsSummaryProtoID", &MissionPrototype::RewardsSummaryProtoID);

  type.Field("duration", &MissionPrototype::Duration);
  type.Field("cooldown", &MissionPrototype::Cooldown);
  type.Field("startDate", &MissionPrototype::StartDate);
  type.Field("endDate", &MissionPrototype::EndDate);
  type.Field("minPlayerLevel", &MissionPrototype::MinPlayerLevel);
  type.Field("maxPlayerLevel", &MissionPrototype::MaxPlayerLevel);
  type.Field("ownedHeroProtoID", &MissionPrototype::OwnedHeroProtoId);
  type.Field("ownedHeroMinRank", &MissionPrototype::OwnedHeroMinRank);
  type.Field("previousMission", &MissionPrototype::PreviousMission);
  type.Field("completedMissionProtoID", &MissionPrototype::CompletedMissionProtoID);
  type.Field("completedMissionCount", &MissionPrototype::CompletedMissionCount);
  type.Field("completedMissionProtoIDForVisibility", &MissionPrototype::CompletedMissionProtoIDForVisibility);
  type.Field("completedBattleID", &MissionPrototype::CompletedBattleID);
  type.Field("unlockedBattleID", &MissionPrototype::UnlockedBattleID);
  type.Field("incompleteBattleID", &MissionPrototype::IncompleteBattleID);
}
