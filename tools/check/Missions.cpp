#include "game/data/records/CampaignPrototype.h"
#include "tools/check/Loot.h"

// A goal names a deed, and sometimes its details. Both are defined only in the server's code.
namespace {

constexpr std::pair<std::string_view, std::string_view> details[] = {
    {"BattleID", "ScriptedBattle"},    {"MapID", "Map"},
    {"CampaignID", "Campaign"},        {"HeroID", "Character"},
    {"CampaignType", "campaign type"}, {"Mode", "difficulty"},
    {"Stars", "number of stars"}};

const NameList lists[] = {
    {"campaign type",
     [](const ContentReading&) {
       NameList::List names;
       for (const auto& type : EnumTableOf(CampaignType()).Members()) names.emplace_back(type.name);
       return names;
     }},
    {"difficulty",
     [](const ContentReading&) {
       return NameList::List{"Normal", "Heroic"};
     }},
    {"number of stars",
     [](const ContentReading&) {
       return NameList::List{"1", "2", "3"};
     }},
    {"mission category",
     [](const ContentReading& content) {
       return NameList::List(content.All("word of the game").begin(), content.All("word of the game").end());
     }},
};

bool Gives(const ContentReading& content, const std::string& table, std::string_view id, int64_t amount) {
  std::vector<std::string> tables = RolledBesides(content, table);
  tables.push_back(table);
  return std::ranges::any_of(tables, [&](const std::string& rolled) {
    const Json::Value loot = content.Records("LootTable")[rolled];
    for (const Json::Value item : loot["itemsAndWeights"].Elements()) {
      const int64_t given = item["amount"].AsLong() * loot["RollCount"].AsLong();
      if (item["item"].View() == id && given == amount) return true;
    }
    return false;
  });
}

void CheckGoal(ContentReading& content, const Json::Value& goal) {
  const auto expectCounted = [&](const std::string& word) {
    content.Expect(content.IsThere("word of the server", word), "the server counts no \"" + word + "\"");
  };
  expectCounted(goal["eventID"].Text());
  // Levels and heroes are limited, so a goal must not ask for more.
  const std::pair<std::string_view, int64_t> most[] = {
      {"HeroOwned", content.Table("CharacterIndex")["OwnableCharacters"].Size()},
      {"PlayerLevel", std::ssize(content.All("player level"))}};
  for (const auto& [what, count] : most) {
    content.Expect(goal["eventID"].View() != what || goal["count"].AsLong() <= count,
                   "nobody comes further than " + std::to_string(count));
  }
  for (const std::string condition : {"condition1", "condition2", "condition3"}) {
    const std::string about = goal[condition].Text();
    if (about.empty()) continue;
    expectCounted(about);
    for (const auto& [detail, what] : details) {
      if (about == detail) content.NamesIn(goal, condition + "Value", what);
    }
  }
}

// A mission's card must promise exactly what its loot table gives.
void CheckPromise(ContentReading& content, const Json::Value& mission) {
  const Json::Value promised =
      content.Records("ScriptedBattleRewards")[mission["rewardsSummaryProtoID"].View()];
  const std::string given = mission["rewardsLootTableProtoID"].Text();
  for (const char* place : {"1", "2", "3", "4"}) {
    const std::string id = promised["RewardId" + std::string(place)].Text();
    const int64_t amount = promised["RewardAmount" + std::string(place)].AsLong();
    if (!id.empty())
      content.Expect(Gives(content, given, id, amount),
                     "its table does not give " + std::to_string(amount) + " " + id);
  }
}

void CheckTime(ContentReading& content, const Json::Value& mission) {
  const int64_t end = mission["endDate"].AsLong();
  content.Expect(end == 0 || end > mission["startDate"].AsLong(), "it ends before it begins");
}

// A mission that waits for itself, or for one that waits for it, would never be offered.
void CheckOrder(ContentReading& content, const Json::Value& missions) {
  std::set<std::string_view> open{""};
  const auto comes = [&](const Json::Value& mission) {
    return open.contains(mission["previousMission"].View()) &&
           open.contains(mission["completedMissionProtoID"].View());
  };
  for (size_t before = 0; before != open.size();) {
    before = open.size();
    for (const auto [id, mission] : missions.Members()) {
      if (comes(mission)) open.insert(id);
    }
  }
  content.Each(missions, [&](const Json::Value&) {
    content.Expect(open.contains(content.Key()), "it waits for itself, and never comes");
  });
}

const Check check([](ContentReading& content) {
  content.EachInRecords("Mission", "goals", [&](const Json::Value& goal) { CheckGoal(content, goal); });
  content.In(content.Open("ProtoDB"), "Mission", [&](const Json::Value& missions) {
    CheckOrder(content, missions);
    content.Each(missions, [&](const Json::Value& mission) {
      CheckPromise(content, mission);
      CheckTime(content, mission);
    });
  });
});

}  // namespace
