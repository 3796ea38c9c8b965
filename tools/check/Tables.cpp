#include "game/data/config/ChatConfigManager.h"
#include "game/data/config/ColorManager.h"
#include "game/data/records/Reward.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/BattleSpecialConditionsData.h"
#include "tools/check/ContentReading.h"

namespace {

// `keys` says what the names of its members are the ids of.
template <class Table>
typename Table::Shape ReadTable(ContentReading& content, const char* name, const char* keys = nullptr) {
  const Json::Value table = content.Open(name);
  if (keys) content.Each(table, [&](const Json::Value&) { content.Names(keys, content.Key()); });
  return content.Read<typename Table::Shape>(table);
}

void CheckProgression(ContentReading& content) {
  ReadTable<HeroLevelCostData>(content, "HeroLevelCost");
  ReadTable<PrestigeConfigData>(content, "PrestigeConfig");
  ReadTable<HeroStatsData>(content, "HeroStats", "Character");
  ReadTable<GearLevelData>(content, "GearLevel");
  ReadTable<CharacterGearData>(content, "CharacterGear", "Character");
  ReadTable<CharacterViewData>(content, "CharacterView", "Character");
  ReadTable<FindDataTable>(content, "FindTableData");
  ReadTable<BattleShardData>(content, "BattleShardData", "ScriptedBattle");
  ReadTable<BattleSpecialConditionsData>(content, "BattleSpecialConditions", "ScriptedBattle");
  ReadTable<UnlockableObjectsData>(content, "UnlockableObjects");
  ReadTable<StatusEffectDetailsData>(content, "StatusEffectDetails");
  ReadTable<BondData>(content, "Bonds");

  for (const auto& [battle, prices] :
       ReadTable<BattleRefreshCostData>(content, "BattleRefreshCosts", "ScriptedBattle")) {
    content.Expect(!prices.empty(), battle + " has no price");
  }
  for (const auto& board : ReadTable<RollingLeaderboardData>(content, "RollingLeaderboard")) {
    content.Expect(board.CycleLength > 0, board.Key + " has no cycleLength");
  }
  const std::vector<ArenaLadderEntry> leagues = ReadTable<ArenaLadderData>(content, "ArenaLadder");
  content.Expect(std::ranges::is_sorted(leagues, {}, &ArenaLadderEntry::TrophyRequirement),
                 "the leagues go from the lowest up");
}

void CheckOffers(ContentReading& content) {
  content.Each(content.Open("StoreOffers"), [&](const Json::Value& offer) {
    for (const char* key : {"Title", "Description", "LookInDescription"}) content.NamesIn(offer, key, "text");
    content.NamesIn(offer, "Sprite", "sprite");
    content.In(offer, "Rewards",
               [&](const Json::Value& rewards) { content.Read<std::vector<Reward>>(rewards); });
  });
}

// Every month of every year has the same days.
void CheckLoginRewards(ContentReading& content) {
  const Json::Value years = content.Open("LoginRewards");
  if (years.IsEmpty()) return;
  content.In(years, years.MemberNames().front(), [&](const Json::Value& months) {
    content.Each(months[0],
                 [&](const Json::Value& day) { content.NamesIn(day, "Reward", day["Type"].View()); });
  });
}

void CheckSurvivalRewards(ContentReading& content) {
  content.In(content.Open("SurvivalModeRewardTiers"), "buckets", [&](const Json::Value& buckets) {
    content.Read<Json::OrderedMap<std::vector<Reward>>>(buckets);
  });
}

void CheckTables(ContentReading& content) {
  CheckProgression(content);
  CheckOffers(content);
  CheckLoginRewards(content);
  CheckSurvivalRewards(content);
  content.NamesIn(content.Open("CharacterIndex"), "OwnableCharacters", "Character");
  content.Each(content.Open("SkyholmRooms"),
               [&](const Json::Value& room) { content.NamesIn(room, "heroes", "Character"); });
  content.Read<std::vector<ColorConfig>>(content.Open("Colors"));
  content.Read<ChatSettings>(content.Open("ChatConfig"));
}

const Check check(&CheckTables);

}  // namespace
