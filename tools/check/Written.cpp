#include "game/cellar/Fields.h"
#include "tools/check/DataSource.h"

// Checks files that only the packer reads, to make records and tables (tools/pack/Data.h). Those have their
// own checks. These rules find members that the packer would silently leave out.
namespace {

void CheckBoss(ContentReading& content, const Json::Value& battle) {
  const std::string boss = battle["boss"].Text();
  bool fights = boss.empty();
  content.EachText(battle["waves"], [&](const Json::Value& who) { fights |= who.View() == boss; });
  content.Expect(fights, boss + " is announced, and is in no wave");
}

std::vector<ValidateElement> BattleRules() {
  return {ValidateNumber("at=>", {-100, 100}),
          ValidateNumber("level", {1}),
          ValidateDataSourceReference("Character", "waves=>=>"),
          ValidateDataSourceReference("Character", "boss", Nullable),
          ValidateDataSourceReference("Character", "shard", Nullable),
          {"first", Nullable},
          ValidateDataSourceReference("Arena", "arena", Nullable),
          {"room", Nullable},
          {"after", Nullable},
          {"conditions", Nullable},
          ValidateDataSourceReference("text scroll", "scroll", Nullable),
          ValidateDataSourceReference("cutscene", "opening", Nullable),
          ValidateDataSourceReference("cutscene", "ending", Nullable),
          ValidateDataSourceReference("cutscene", "homecoming", Nullable),
          {"", false, &CheckBoss}};
}

// One number for all chapters, or a list with one for each.
ValidateElement ValidateStrength(const char* elementPath) {
  return {elementPath, Nullable, [](ContentReading& content, const Json::Value& value) {
            content.Read<std::vector<Within<0, 20, float>>>(value.IsArray() ? value
                                                                            : Json::Value::Array({value}));
          }};
}

const DataSource sources[] = {
    {"Person",
     "data/people/*",
     "",
     {"class",
      ValidateDataSourceReference("Synergy", "groups", Nullable),
      ValidateDataSourceReference("AI profile", "fights"),
      ValidateNumber("size", {1, 3}),
      ValidateNumber("sceneScale", {0.5, 1.5}, Nullable),
      ValidateNumber("stats/*", {0, 500}, Nullable),
      ValidateDataSourceReference("Gear", "gear", Nullable),
      "moves",
      {"entrance", Nullable},
      {"record", Nullable}}},
    {"Arrival", "data/people/*", "arrival*", {ValidateDataSourceReference("gesture", "act"), "says"}},
    {"WrittenChapter",
     "data/chapters/*",
     "",
     {ValidateNumber("chapter", {1}),
      ValidateDataSourceReference("Arena", "arena"),
      {"land", Nullable},
      ValidateAssetManifestElement("background")}},
    {"WrittenBattle", "data/chapters/*", "battles=>", BattleRules()},
    {"WrittenTrial",
     "data/chapters/*",
     "trial",
     {ValidateNumber("at=>", {-100, 100}), "after", ValidateNumber("levels=>", {1}),
      ValidateDataSourceReference("Character", "waves=>=>")}},
    {"WrittenEvent",
     "data/events/*",
     "",
     {"kind",
      ValidateNumber("order", {0}),
      "affinity",
      ValidateAssetManifestElement("picture"),
      ValidateDataSourceReference("Arena", "arena"),
      {"land", Nullable},
      ValidateAssetManifestElement("background"),
      "opens",
      ValidateNumber("from", {0}),
      "rewards",
      {"drops", Nullable}}},
    {"WrittenBattle", "data/events/*", "battles=>", BattleRules()},
    {"GearStep",
     "data/rules/gear.json",
     "steps=>",
     {"rarity", ValidateNumber("price", {0}), ValidateNumber("main=>", {1}),
      ValidateNumber("runes=>", {1}, Nullable)}},
    {"GearPiece",
     "data/rules/gear.json",
     "pieces/*",
     {"icon", ValidateDataSourceReference("Material", "of"), ValidateNumber("stats/*", {0})}},
    {"WrittenRank",
     "data/rules/ranks.json",
     "ranks=>",
     {ValidateNumber("levels=>", {1}), ValidateNumber("strength", {0.1}), ValidateNumber("shards", {0}),
      ValidateNumber("price", {0}), ValidateDataSourceReference("Currency", "currency", Nullable)}},
    {"UsualStats",
     "data/rules/ranks.json",
     "",
     {ValidateDataSourceReference("Currency", "currency"), ValidateNumber("attribute/base", {1}),
      ValidateNumber("attribute/perLevel", {0}), ValidateNumber("usual/*", {0})}},
    {"LoginRewards",
     "data/rules/login.json",
     "",
     {ValidateNumber("years/from", {2000}), ValidateNumber("years/to", {2000})}},
    {"LoginReward",
     "data/rules/login.json",
     "days=>",
     {"Reward", "Type", ValidateNumber("Amount", {1}), ValidateNumber("Rank", {1}, Nullable),
      ValidateBoolean("Highlight", Nullable), ValidateBoolean("Sash", Nullable),
      ValidateLocStringElement("SashText", Nullable)}},
    {"Difficulty",
     "data/rules/campaign.json",
     "*",
     {ValidateNumber("base", {0}, Nullable),
      ValidateNumber("perLevel", {0}, Nullable),
      ValidateNumber("levels", {0}, Nullable),
      ValidateDataSourceReference("cost", "cost", Nullable),
      ValidateDataSourceReference("cost", "autoResolveCost", Nullable),
      ValidateNumber("dailyMaximum", {0}, Nullable),
      ValidateNumber("xp", {0}, Nullable),
      ValidateStrength("strength/body"),
      ValidateStrength("strength/blow"),
      ValidateStrength("strength/boss"),
      ValidateNumber("fiercer/*", {0.1}, Nullable),
      ValidateDataSourceReference("LootTable", "always", Nullable),
      ValidateDataSourceReference("LootTable", "firstToo", Nullable),
      {"first", Nullable},
      {"drops", Nullable},
      {"shards", Nullable},
      ValidateNumber("shardWeight", {0}, Nullable),
      ValidateNumber("rolls", {1}, Nullable),
      ValidateNumber("refreshes=>", {1}, Nullable),
      {"background", Nullable},
      {"map", Nullable}}},
};

}  // namespace
