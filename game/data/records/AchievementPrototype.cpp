#include "game/data/records/AchievementPrototype.h"

static const Json::Registered<AchievementPrototype> registered;

void AchievementCheckpoint::Describe(Type<AchievementCheckpoint>& type) {
  type.Field("count", &AchievementCheckpoint::Count);
  type.Field("rewardsOnComplete", &AchievementCheckpoint::RewardsOnComplete);
}

void AchievementPrototype::Describe(Type<AchievementPrototype>& type) {
  type.Base<Prototype>();
  type.Field("name", &AchievementPrototype::Name);
  type.Field("description", &AchievementPrototype::Description);
  type.Field("extraTournamentDescription", &AchievementPrototype::ExtraTournamentDescription);
  type.Field("startDate", &AchievementPrototype::StartDate);
  type.Field("duration", &AchievementPrototype::Duration);
  type.Field("triggerType", &AchievementPrototype::TriggerType);
  type.Field("triggerID", &AchievementPrototype::TriggerID);
  type.Field("checkpoints", &AchievementPrototype::Checkpoints);
}
