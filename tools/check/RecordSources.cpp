#include "game/combat/sim/TargetUtils.h"
#include "tools/check/DataSource.h"

// The types of a record's fields are checked by Records.cpp. These rules say which fields no record may leave
// out, and which values are allowed for plain texts.
namespace {

const Json::EnumTable& searchTypes = EnumTableOf(AISearchType());
const Json::EnumTable& conditionTypes = EnumTableOf(AIConditionType());

const DataSource sources[] = {
    {"Records", "ProtoDB", "*", {{"", Nullable, {}, ReadsAll}}},  // see Records.cpp
    {"AIAbility",
     "ProtoDB",
     "AIAbility/*",
     {ValidateEnum(searchTypes, "PrimarySearchStat"), ValidateEnum(conditionTypes, "PrimaryCondition"),
      ValidateEnum(searchTypes, "SecondarySearchStat", Nullable),
      ValidateEnum(conditionTypes, "SecondaryCondition", Nullable),
      ValidateEnum(searchTypes, "TertiarySearchStat", Nullable),
      ValidateEnum(conditionTypes, "TertiaryCondition", Nullable)}},
    {"Arena", "ProtoDB", "Arena/*", {"WorldName", "RegionName", "SceneAsset", "MusicTrackAsset"}},
    {"Campaign",
     "ProtoDB",
     "Campaign/*",
     {"Type", "Maps=>Name", "Maps=>Description",
      ValidateDataSourceReference("Mapset or Map", "Maps=>MapID")}},
    {"Chapter", "ProtoDB", "Chapter/*", {"Name"}},
    {"Character",
     "ProtoDB",
     "Character/*",
     {"characterType", "name", "subname", "class", "damageType", "combatantProtoID"}},
    {"Currency", "ProtoDB", "Currency/*", {"typeName", "displayName"}},
    {"Gear", "ProtoDB", "Gear/*", {"Name", "Description", "Icon"}},
    {"LootTable", "ProtoDB", "LootTable/*", {"itemsAndWeights=>item"}},
    {"Map", "ProtoDB", "Map/*", {"Name", "Nodes/*/Type"}},
    {"Material", "ProtoDB", "Material/*", {"NameID", "Description", "Icon"}},
    {"MatchmakingBand",
     "ProtoDB",
     "MatchmakingBand/*",
     {"BattleVictoryRewardSummary", "RestorationLootTableSummary"}},
    {"Mission",
     "ProtoDB",
     "Mission/*",
     {"name", "description", "goals", "rewardsLootTableProtoID", "rewardsSummaryProtoID",
      ValidateDataSourceReference("player level", "minPlayerLevel", Nullable)}},
    {"PvPBattle", "ProtoDB", "PvPBattle/*", {"BattleVictoryRewardSummary"}},
    {"PvPEventData",
     "ProtoDB",
     "PvPEventData/*",
     {"campaignId", "matchmakingId", "ladderId", "ScheduleProtoId"}},
    {"ScriptedBattle", "ProtoDB", "ScriptedBattle/*", {"Name", "Arena", "ReplacementBattleId"}},
    {"Shard", "ProtoDB", "Shard/*", {"name", "description", "spriteName", "ascendedSpriteName"}},
    {"Stat", "ProtoDB", "Stat/*", {"Name", "Abbreviation", "Description"}},
    {"Synergy", "ProtoDB", "Synergy/*", {"Name"}},
    {"XPItem", "ProtoDB", "XPItem/*", {"Name", "Description", "Icon"}},
};

}  // namespace
