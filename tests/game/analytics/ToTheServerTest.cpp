// Follows events from the player's action to the server's database.
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/missions/MissionManager.h"
#include "game/profile/SuperteamManager.h"
#include "tests/game/analytics/Fixtures.h"
#include "tests/game/hub/Fixtures.h"

namespace {

using Json::Value;

std::map<std::string, int> CountByName(const std::vector<Value>& events) {
  std::map<std::string, int> counts;
  for (const Value& event : events) ++counts[event["event_name"].Text()];
  return counts;
}

// The game drops an event that does not fit its schema, and only logs a warning. So every publisher event
// with a new structure must be added here.
TEST_F(TrackingTest, EveryPublisherEventFitsItsSchema) {
  ASSERT_TRUE(Until([&] { return !server.Events().empty(); }, 1));  // the events of the start
  const size_t before = server.Events().size();
  Outside::ForgetCalls();

  const std::vector<Currency> cost = {{Currency::Tempus, 1}};
  BattleInstance battle;
  battle.ScriptedBattle = "battle_1_1";
  BattleResultData results;
  results.ScriptedBattleID = battle.ScriptedBattle;
  TrackingManager& tracking = Tracking();
  tracking.TrackSocialAuth();
  tracking.TrackGDPRToSSeen("DE");
  tracking.TrackSeenFlag("");
  tracking.TrackRateMe("yes", "a", "b", "c");
  tracking.TrackUINavigationEntered("game", "heroes");
  tracking.TrackMissionFailed("unknown");
  tracking.TrackAllianceMissionGoalCompletedRewardsCollected({});
  tracking.StartedBattle(battle, false, 1);
  tracking.CurrencySpentForBattle(battle);
  tracking.FinishedBattle(results, battle, false, 1);
  tracking.TrackSurvivalBattle(results, false, {});
  tracking.TrackAutoResolve(results);
  tracking.AddXPItem("potion", "store", 1);
  tracking.TrackPurchase({.IsIAP = true, .product = {{1}}}, {});
  tracking.InsufficientCurrency(cost, "", "");
  tracking.TrackCustomizedOfferSeen("offer", 1);
  tracking.CharacterLevelUp(Hero(), cost);
  tracking.GearLevelUp(Hero(), "", cost);
  tracking.GearRankUp(Hero(), cost);
  tracking.TrackCharacterPrestiged(Hero());
  tracking.TrackCharacterSkinChange("", "", "");
  tracking.RemoveSuperteam({Hero().ID()});
  Heard();
  std::vector<Value> published = {Value::Object({{"event_name", "heartbeat"}})};
  for (const Value& counter : data) published.push_back(counter["tollanaData"]);
  ASSERT_EQ(published.size(), 23u);

  ASSERT_TRUE(Until([&] { return CountByName(server.Events()).contains("heartbeat"); }, 1));
  const std::vector<Value> events = server.Events();
  EXPECT_EQ(CountByName({events.begin() + before, events.end()}), CountByName(published)) << log;
  const Value schemas = Json::Parser::ParseFile(built + "/Resources/Data/SchemaFingerprints.json");
  EXPECT_EQ(CountByName(events).size(), schemas.Size()) << "a schema has no event in this test";

  // The player's login data must not appear in the game's log, nor in the server's files.
  for (const std::string& login : {Device::Identifier(), GamesPlatform::UserId()}) {
    ASSERT_FALSE(login.empty());
    EXPECT_EQ(log.find(login), log.npos);
    EXPECT_FALSE(server.HasWritten(login));
  }
  for (const Value& event : events) {
    EXPECT_EQ(event["profile_id"].Text(), App().GetProfile().GetID());
    EXPECT_EQ(event["uuid"].Text().size(), 64u) << event["event_name"].Text();
    EXPECT_EQ(event["event_name"].View() == "mission", !event["mission_status"].Text().empty());
  }
}

TEST_F(TrackingTest, TheProfileTellsOfItsChanges) {
  Profile& profile = App().GetProfile();
  const std::string first = Hero(0).ProtoID(), second = Hero(1).ProtoID();
  profile.SuperteamManager().UpdateLocalCopy();
  profile.SuperteamManager().AddCharacterToSuperteam(0, 0, Hero(1).ID(), {});
  EXPECT_EQ(Heard(), "character_remove_superteam(economy," + first +
                         ",)=0[superteam] character_assign_superteam(economy," + second + ",)=0[superteam]");

  profile.ProfileData().TryMarkAsTempSeen("Hint");
  profile.ProfileData().TryMarkAsTempSeen("Hint");
  profile.TryDeductCurrency(Currency::Tempus, -3);
  EXPECT_EQ(Heard(), "FTUE_step_complete(FTUE,Hint,)=0[ftue] hard_currency_acquired(INV,deduct,)=3[inv]");

  profile.MissionManager().HandleAlertJson(Json::Parser::Parse(R"([
      {"missionProtoID": "mission_story_1_a", "alertCode": "Activated"},
      {"missionProtoID": "not_held", "alertCode": "Activated"},
      {"missionProtoID": "mission_story_1_a", "alertCode": "Collectable"},
      {"missionProtoID": "not_held", "alertCode": "Failed"}])"));
  EXPECT_EQ(Heard(),
            "quest_start(economy,mission_story_1_a,)=0[mission] "
            "quest_completed(economy,mission_story_1_a,)=0[mission] "
            "quest_failed(economy,not_held,)=0[mission]");
}

TEST_F(HubTest, WhatThePlayerDidWhileTheServerWasGoneArrivesLater) {
  ASSERT_TRUE(Settle());
  server.Kill();
  TrackingManager::Current().TrackUINavigationEntered("game", "heroes");
  for (int seconds = 0; seconds < 40; ++seconds) Step(1);
  EXPECT_EQ(PopupTitles(), std::vector<std::string>());

  server.Restart();
  ASSERT_TRUE(Until([&] { return CountByName(server.Events()).contains("menu"); }, 1));
  EXPECT_EQ(CountByName(server.Events())["applaunch"], 1);
}

}  // namespace
