#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"SurvivalMode",
     "SurvivalModeConf",
     "",
     {ValidateNumber("rolloverTimeOffset", {0}), ValidateNumber("maxThreats", {1}),
      ValidateDataSourceReference("cost", "resetCosts")}},
    {"SurvivalBucket", "SurvivalModeRewardTiers", "buckets/*", {ValidateRewards("")}},
    {"SurvivalTier",
     "SurvivalModeRewardTiers",
     "tiers/*",
     {ValidateBoolean("IsSpecial"), ValidateDataSourceReference("bucket", "Buckets", Nullable)}},
};

const NameList buckets("bucket", [](const ContentReading& content) {
  return content.Table("SurvivalModeRewardTiers")["buckets"].MemberNames();
});

}  // namespace
