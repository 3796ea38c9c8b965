// What changes for a player of the real server as time passes.
#include "game/profile/MapStateManager.h"
#include "tests/game/profile/Fixtures.h"

namespace {

// The fair is open from 16:00 to midnight, and allows three victories a day.
constexpr const char* offers = R"({
  "server/players/new": {"Currencies": {"Energy": 60}},
  "data/HeroLevelCost": {"PlayerLevel": [[5, 60, 66, 10, 40, 0, 100], [5, 200, 400, 10, 40, 100, 9999]]},
  "data/LoginRewards": {"2027": [[], [], [{"Reward": "proto_currency_matter", "Type": "Currency", "Amount": 5000000000},
                                          {"Reward": "brannoch", "Type": "Character", "Amount": 1}],
                                 [{"Reward": "proto_currency_energy", "Type": "Currency", "Amount": "40-50"}]]},
  "data/BattleSpecialConditions": {"battle_lanternfair_2": {"Restrictions": []}},
  "data/SurvivalModeConf": {"maxThreats": 0},
  "data/ProtoDB": {
    "ScriptedBattle": {"battle_1_1": {"XP": 100, "FirstRewardTable": ""}},
    "Campaign": {"proto_campaign_lanternfair": {"Maps": [{"MapID": "proto_map_lanternfair", "DailyMaximum": 3}]}}}})";

class DaysTest : public PlayerTest {
 protected:
  DaysTest() : PlayerTest("new", offers) {}

  bool CollectLoginReward() {
    loginRewards.CollectReward([this](bool agreed) { answer = agreed; }, false);
    return Answered().AsBoolean();
  }
};

TEST_F(DaysTest, EachDayBringsOneLoginReward) {
  const int64_t matter = Held("Matter");
  const auto shards = [this] {
    return profile.InventoryManager().ShardInventoryData.GetItemStackCount("shard_brannoch");
  };
  const struct {
    const char* when;
    int64_t days;
    bool can;
    int32_t times;
  } visits[] = {{"the first day", 0, false, 0},
                {"the second", 1, true, 1},
                {"once more", 0, false, 1},
                {"days later", 5, true, 2},
                {"the month has no more", 1, false, 2},
                {"another month", 20, true, 1}};
  for (const auto& visit : visits) {
    SCOPED_TRACE(visit.when);
    Later(visit.days * day);
    EXPECT_EQ(loginRewards.CanCollectDailyLoginReward(), visit.can);
    EXPECT_EQ(CollectLoginReward(), visit.can);
    EXPECT_EQ(loginRewards.TimesCollectedThisMonth(), visit.times);
    EXPECT_FALSE(loginRewards.CanCollectDailyLoginReward());
  }
  EXPECT_EQ(Held("Matter"), matter + 5'000'000'000);
  EXPECT_EQ(shards(), progression.HeroStatsData().GetHeroStats("brannoch", 0)->RankUpItemQty)
      << "for a hero one has";
  EXPECT_GE(Held("Energy"), 100) << "also beyond what refills";

  // Updates that come while the record is locked are ignored, and requested again later.
  loginRewards.LockLoginRewardData();
  Later(30 * day);
  EXPECT_EQ(loginRewards.TimesCollectedThisMonth(), 1);
  loginRewards.UnlockLoginRewardData();
  loginRewards.UpdateUser([this](bool agreed) { answer = agreed; });
  EXPECT_TRUE(Answered().AsBoolean());
  EXPECT_EQ(loginRewards.TimesCollectedThisMonth(), 0);
}

TEST_F(DaysTest, TheDripPaysWhatItShows) {
  DailyDripManager& drip = profile.DailyDripManager();
  for (const auto& [seconds, state] :
       {std::pair{2 * 3600, DailyDripState::Active}, {30 * 86400, DailyDripState::Full}}) {
    Later(seconds);
    EXPECT_EQ(drip.GetDisplayState(), state);
    const int64_t held = Held("HeroPoints"), shown = drip.GetCollectableCurrencyAmount();
    drip.PerformCollectDailyDrip(Answer(), Answer());
    const int64_t paid = Answered()["HeroPoints"].AsLong();
    EXPECT_NEAR(paid, shown, 1) << "it drips on while the request is under way";
    EXPECT_EQ(Held("HeroPoints"), held + paid);
    EXPECT_EQ(drip.GetDisplayState(), DailyDripState::InCooldown);
  }
}

TEST_F(DaysTest, EnergyRefillsAlikeOnBothSides) {
  Start("battle_1_1");
  Later(300 + 150);
  EXPECT_EQ(Held("Energy"), 55);
  Start("battle_1_1");
  EXPECT_EQ(Held("Energy"), 49);
  Later(200);
  EXPECT_EQ(Held("Energy"), 50) << "paying has not thrown the begun 150 seconds away";

  // The battle brings a new level, which fills up the energy. The new limit is higher, but the energy did not
  // grow while it was at the old one.
  const std::string battle = Start("battle_1_1")["battleID"].Text();
  Later(day);
  Finish(battle);
  EXPECT_EQ(profile.ProfileData().Level, 2);
  EXPECT_EQ(Held("Energy"), 200) << "well rested, as the celebration says";
  Do("SkyholmController", "OnReturnToSkyholm");
  EXPECT_TRUE(profile.LevelUp) << "until the player has been told";

  WriteFile(world->Path() + "/data/CurrencyRecharge.json", R"({"Matter": {}})", 0644, false);
  Later(0);
  EXPECT_TRUE(profile.ProfileData().GetCurrencyLastUpdate("Matter")) << "it refills from now on";
}

TEST_F(DaysTest, ARefundIsNeverCutShort) {
  for (int i = 0; i < 2; ++i) Start("battle_1_1");
  Later(day);
  for (const Json::Value entry :
       Do("EscrowController", "GetRefundableEscrowEntries")["refundableEntries"].Elements()) {
    Ask("EscrowController/ClaimRefund", R"("escrowEntryId": ")" + entry["id"].Text() + "\"");
  }
  EXPECT_EQ(Held("Energy"), 72);
}

TEST_F(DaysTest, ALiveEventKeepsToItsSchedule) {
  const std::string first = "battle_lanternfair_1", second = "battle_lanternfair_2";
  const MapStateManager& map = profile.MapStateManager();
  EXPECT_EQ(Start(first)["error"].Text(), "This battle is not open yet");
  Later(4 * 3600);
  Win("battle_1_1");
  for (const std::string& battle : {first, second, second}) Win(battle);
  EXPECT_EQ(map.GetNumBattlesCompleted(second), 2);
  EXPECT_EQ(Start(first)["error"].Text(), "This battle has been fought often enough today");
  int64_t expiry = 0;
  map.ForeachMapStateExpiration([&](const std::string&, int64_t time) { expiry = time; });
  EXPECT_EQ(expiry, noon + day / 2);

  Later(8 * 3600);
  EXPECT_EQ(Start(first)["error"].Text(), "This battle is not open yet");
  EXPECT_EQ(map.GetTotalBattles(), 1) << "the story keeps its progress";
  Later(16 * 3600);
  EXPECT_EQ(Start(second)["error"].Text(), "This battle is not open yet");
  EXPECT_TRUE(Start(first).Has("battleID"));
}

}  // namespace
