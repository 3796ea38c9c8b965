#include "game/data/records/Reward.h"
#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"SurvivalBucket", "SurvivalModeRewardTiers", "buckets/*", {ValidateRecord<std::vector<Reward>>("")}},
    {"SurvivalTier",
     "SurvivalModeRewardTiers",
     "tiers/*",
     {ValidateDataSourceReference("bucket", "Buckets", Nullable)}},
};

const NameList buckets("bucket", [](const ContentReading& content) {
  return content.Table("SurvivalModeRewardTiers")["buckets"].MemberNames();
});

}  // namespace
