#include "engine/content/Resources.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/CombatAITuningDataManager.h"
#include "game/combat/sim/HeadlessBattle.h"
#include "game/data/config/ExperimentManager.h"
#include "game/profile/InboxMessage.h"
#include "game/profile/LeaderboardInstance.h"
#include "game/profile/MissionInstance.h"
#include "game/profile/MoveUpgrade.h"
#include "game/profile/PvPNodeInstance.h"
#include "game/profile/RemoteProfile.h"
#include "game/profile/SuperteamManager.h"
#include "tests/game/profile/Fixtures.h"

namespace {

// --- without a server

class RecordsOfAPlayerTest : public ProfileTest {
 protected:
  static Json::Value Parse(const std::string& text) { return Json::Parser::Parse(text); }
};

TEST_F(RecordsOfAPlayerTest, TheDripFillsWithTheHeroes) {
  files["DailyDrip"] = R"({"dripCurrency": "HeroPoints", "levels": [{}, {"minimumCollectValue": 20,
      "maxStoredValue": 100, "baseFillRatePerHour": 60, "fillRatePerHourPerOwnedCharacter": 2}]})";
  ReloadData();
  std::string heroes;
  for (int i = 0; i < 10; ++i)
    heroes += std::string(i ? ", " : "") + R"({"ID": ")" + std::to_string(i) + "\"}";
  Load(R"({"ProfileData": {"Level": 7}, "CharacterData": {"OwnedCharacters": [)" + heroes +
       R"(]}, "DailyDrip": {"state": "Active", "lastCollectionTimestamp": 1000000}})");
  const DailyDripManager& drip = profile.DailyDripManager();
  const struct {
    int64_t minutes, amount, cooldown, full;
    DailyDripState state;
  } cases[] = {{5, 6, 600, 4230, DailyDripState::InCooldown},
               {30, 40, -900, 2700, DailyDripState::Active},
               {90, 100, -4500, 0, DailyDripState::Full}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.minutes);
    ServerTime::Now = 1000000 + one.minutes * 60;
    EXPECT_EQ(drip.GetCollectableCurrencyAmount(), one.amount);
    EXPECT_EQ(drip.GetTimeLeftInCooldown(), one.cooldown);
    EXPECT_EQ(drip.GetTimeTillCollect(), one.full);
    EXPECT_EQ(drip.GetDisplayState(), one.state);
  }

  // Only players who have the well get a notification, only once, and not if the well is already full.
  const char* since = R"({"DailyDrip": {"state": "Active", "lastCollectionTimestamp": 1000000}})";
  ServerTime::Now = 1000000 + 30 * 60;
  Load(since);
  EXPECT_TRUE(fullDrips.empty());
  Load(R"({"ProfileData": {"Level": 7, "UnlockedRooms": ["DailyDripRoom"]}})");
  Load(since);
  Load(since);
  EXPECT_EQ(fullDrips, std::vector<int64_t>{2700});
  Load(R"({"DailyDrip": {"state": "Active", "lastCollectionTimestamp": 0}})");
  EXPECT_EQ(fullDrips.size(), 1);

  Load(R"({"DailyDrip": {"state": "Frozen", "lastCollectionTimestamp": 5}, "id": "loaded"})");
  EXPECT_EQ(drip.GetTimeSinceLastCollect(), ServerTime::Now - 5);
  EXPECT_EQ(profile.GetID(), "loaded") << "what nobody knows stops nothing else";
}

TEST_F(RecordsOfAPlayerTest, MovesAreUpgradedStepByStep) {
  MoveModel move;
  move.Id = "m";
  move.CommonUpgrades.resize(4);
  move.CommonUpgrades[0].LevelReq = 5;
  move.CommonUpgrades[1].RankReq = 2;
  move.CommonUpgrades[2].CurrencyCosts = {{"Matter", 7}};
  move.CommonUpgrades[3].MaterialCosts = {{"ore", 2}};
  Load(R"({"ProfileData": {"Currencies": {"Matter": 7}},
           "InventoryData": {"GearMaterials": [{"ID": "ore", "RK": 1, "NUM": 9}]}})");
  const auto can = [&](int level, int reached, bool isAscension = false) {
    const CharacterInstance hero(
        profile.Services().design,
        Parse(R"({"ProtoID": "ashka", "Rank": 1, "Level": )" + std::to_string(level) +
              R"(, "MoveUpgrades": [{"MoveId": "m", "CommonLevel": )" + std::to_string(reached) + "}]}"));
    return MoveUpgrade::CanPerformMoveUpgrade(hero, move, isAscension, profile);
  };
  EXPECT_TRUE(can(5, 0));
  EXPECT_FALSE(can(4, 0));
  EXPECT_FALSE(can(5, 0, true)) << "there is no such track";
  EXPECT_FALSE(can(5, 1)) << "the rank is too low";
  EXPECT_TRUE(can(5, 2));
  profile.TryDeductCurrency("Matter", 1);
  EXPECT_FALSE(can(5, 2));
  EXPECT_FALSE(can(5, 3)) << "only materials without a rank count";
  EXPECT_FALSE(can(5, 4)) << "complete";
  EXPECT_FALSE(move.CommonUpgrades[0].ToJson().Has("CurrencyCosts"));
}

TEST_F(RecordsOfAPlayerTest, ALoginRewardForEveryDay) {
  files["LoginRewards"] =
      R"({"2024": [[], [{"Reward": "a", "Type": "Currency", "Amount": "10-20"}, {"Reward": "b"}]]})";
  ReloadData();
  constexpr int64_t day = 86400, leapDay = 1709164800;  // 29 February 2024
  const struct {
    int64_t collected, updated;
    int32_t times;
    bool can;
  } cases[] = {{leapDay - 1, leapDay, 1, true},
               {leapDay, leapDay + day - 1, 1, false},
               {leapDay - 1, leapDay, 2, false},
               {leapDay, leapDay + day, 0, false}};
  for (const auto& one : cases) {
    loginRewards.UpdateProfileData(Json::Value::Object({{"TimesCollectedThisMonth", one.times},
                                                        {"LastTimeCollected", one.collected},
                                                        {"LastTimeUpdated", one.updated}}));
    EXPECT_EQ(loginRewards.CanCollectDailyLoginReward(), one.can) << one.updated;
  }
  EXPECT_EQ(LoginRewardManager::GetTimeRemainingUntilReset(leapDay - day / 2), 129599);
  EXPECT_EQ(LoginRewardManager::GetTimeRemainingUntilReset(leapDay + day - 1), 0);
  EXPECT_EQ(loginRewards.GetRewardForDay("2024", 1, 0), nullptr);
  EXPECT_EQ(loginRewards.GetRewardForDay("2024", 1, 1)->Reward.GetPotentialRange(), "10-20");
  EXPECT_EQ(loginRewards.GetRewardsForMonth("2024", 11), nullptr);
}

TEST_F(RecordsOfAPlayerTest, MessagesSayWhatTheyMean) {
  const InboxMessage plain(Parse(R"({"subject": "Hello", "expirationDate": 4600, "timestamp": 5})"));
  EXPECT_EQ(plain.GetTextField(texts, "subject"), "Hello");
  EXPECT_EQ(plain.DisplayFormat, "Default");
  EXPECT_EQ(plain.GetTimeRemaining(1000), 3600);
  EXPECT_TRUE(plain.HasExpired(4600));
  const InboxMessage league(Parse(R"({"subject": "id", "header": "", "type": "PvPLeagueClaim",
                                      "localization": false, "timestamp": 9})"));
  EXPECT_EQ(league.GetTextField(texts, "subject"), texts.T("id"));
  EXPECT_EQ(league.GetTextField(texts, "header"), "");
  EXPECT_TRUE(league.IsClaimableType());
  EXPECT_FALSE(league.HasExpired(std::numeric_limits<int64_t>::max()));
  EXPECT_TRUE((InboxMessage::SortingComparer{true, false}(league, plain))) << "the newer one first";
  EXPECT_FALSE((InboxMessage::SortingComparer{true, false}(league, league)));
}

TEST_F(RecordsOfAPlayerTest, WhatTheDesignDoesNotKnowStillLoads) {
  ServerTime::Now = 10000;
  PvPNodeInstance node;
  node.Load(Parse(R"({"MapId": "nowhere", "NodeHarvestTime": 3600, "TimePassed": 600, "LastUpdated": 9900,
                      "Abandoned": true, "LastModified": 9000})"),
            app.GetProtoDB());
  EXPECT_EQ(node.GetTimeLeft(), 2900);
  EXPECT_EQ(node.GetCooldownLeft(), 0);
  node.Paused = true;
  EXPECT_EQ(node.GetTimeLeft(), 3000);

  MissionInstance mission;
  mission.Load("mission_daily_battles",
               Parse(R"({"state": "Lost", "stateChangeTimestamp": 10000, "storedGoalProgress": [2, 5]})"));
  EXPECT_EQ(mission.GetGoalProgress(app.GetProtoDB()).size(), 1u);
  EXPECT_EQ(mission.GetSecondsRemaining(app.GetProtoDB()), 24 * 3600);
}

TEST_F(RecordsOfAPlayerTest, RewardsHaveOneOrder) {
  std::vector<Reward> rewards;
  for (const auto& [type, id, rank] : {std::tuple{"XPItem", "xpitem_page", 0},
                                       {"Odd", "", 0},
                                       {"Material", "m", 2},
                                       {"Currency", "c", 0},
                                       {"XPItem", "xpitem_chapter", 0},
                                       {"Character", "h", 0},
                                       {"Material", "m", 1}})
    rewards.push_back({.ID = id, .Type = type, .Amount = 5'000'000'000, .Rank = rank});
  std::ranges::stable_sort(rewards, [this](const Reward& a, const Reward& b) {
    return Reward::ComesBefore(a, b, app.GetProtoDB());
  });
  std::string order;
  for (const Reward& reward : rewards) order += reward.ID + std::to_string(reward.Rank) + " ";
  EXPECT_EQ(order, "h0 c0 m1 m2 xpitem_page0 xpitem_chapter0 0 ");
  EXPECT_EQ(Reward::FromJson(rewards[0].ToJson()).Amount, 5'000'000'000);
  rewards[0].SetPotentialRange("10-10");
  EXPECT_EQ(rewards[0].GetPotentialRange(), "10");
}

TEST_F(RecordsOfAPlayerTest, ANodeCoolsDownAsItsBattleSays) {
  ProtoDBManager design;
  design.Open(Parse(R"({"Map": {"m": {"Nodes": {"plain": {"Battles": ["a"]}, "special": {"Battles": ["b"]}}}},
      "ScriptedBattle": {"a": {}, "b": {"PvPBattle": "p"}}, "PvPBattle": {"p": {"CooldownAfterAbandon": 900}},
      "MatchmakingBand": {"band": {"CooldownAfterAbandon": 300}}})"));
  ServerTime::Now = 1050;
  for (const auto& [name, left] : {std::pair<std::string, int64_t>{"plain", 250}, {"special", 850}}) {
    PvPNodeInstance node;
    node.Load(Parse(R"({"MapId": "m", "Band": "band", "Abandoned": true, "LastModified": 1000, "NodeId": ")" +
                    name + "\"}"),
              design);
    EXPECT_EQ(node.GetCooldownLeft(), left) << name;
  }
}

TEST_F(RecordsOfAPlayerTest, MessagesFillInTheirTokens) {
  texts.LoadFromRawJson(R"({"gift": "{who} sends {what}", "gold": "Gold"})");
  const InboxMessage message(Parse(R"({"subject": "gift", "from": "gold", "localization": {"subject": true},
      "unlocalizedTokens": {"who": "gold"}, "localizedTokens": {"what": "gold"}})"));
  EXPECT_EQ(message.GetSubject(texts), "gold sends Gold");
  EXPECT_EQ(message.GetFrom(texts), "gold");
}

TEST_F(RecordsOfAPlayerTest, ModelsAreFetchedBeforeTheyAreNeeded) {
  const CharacterViewData& looks = progression.CharacterViewData();
  const int32_t last = config.maximumHeroicRank;
  const int32_t unlock = progression.HeroStatsData().GetHeroStats("pell", 0)->RankUpItemQty;
  const auto hero = [](const char* protoId, int32_t rank) {
    return Json::Value::Object({{"ProtoID", protoId}, {"Rank", rank}});
  };
  const Json::Value shards =
      Json::Value::Object({{"shard_pell", unlock}, {"shard_runa", 1}, {"shard_ashka", 1000}});
  const Json::Value heroes = Json::Value::Array({hero("ashka", last), hero("vesh", last - 1)});
  profile.Load(Json::Value::Object({{"InventoryData", Json::Value::Object({{"Shards", shards}})},
                                    {"CharacterData", Json::Value::Object({{"OwnedCharacters", heroes}})}}));
  EXPECT_EQ(downloads, (std::vector<std::string>{looks.GetViewData("ashka", last + 1)->ModelPrefabAsset,
                                                 looks.GetViewData("pell", 0)->ModelPrefabAsset}));
}

TEST_F(RecordsOfAPlayerTest, ConsentIsAskedUnlessTheCountryIsKnownToBeFree) {
  runtimeVars.Setup(network, app.GetEventManager());
  EXPECT_TRUE(profile.IsGDPRAccont());
  const std::string here = "[\"" + Profile::GetCountry() + "\"]";
  for (const auto& [countries, asked] : {std::pair{here, true}, {"[\"??\"]", false}, {"[", false}}) {
    runtimeVars.LoadData(Json::Value::Object({{"GDPR_COUNTRIES", countries}}));
    EXPECT_EQ(profile.IsGDPRAccont(), asked) << countries;
  }
}

TEST_F(RecordsOfAPlayerTest, AFileOfTheDeviceCanHoldThePlayer) {
  const TemporaryFolder folder;
  profile.LocalProfileFile = folder.Path() + "/player";
  ASSERT_TRUE(profile.WriteLocalProfileToDisk(Parse(R"({"ProfileData": {"Level": 9}})")));
  EXPECT_TRUE(profile.LoadLocalProfileFromDisk());
  WriteFile(profile.LocalProfileFile, "{\"Prof");
  EXPECT_FALSE(profile.LoadLocalProfileFromDisk());
  EXPECT_EQ(profile.ProfileData().Level, 9);

  profile.DeleteLocalProfile();
  const std::string before = Resources::Package();
  Resources::SetPackage(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package");
  EXPECT_TRUE(profile.LoadLocalProfileFromDisk());
  Resources::SetPackage(before);
  EXPECT_EQ(profile.ProfileData().Level, 1) << "the player of the package";
}

TEST_F(RecordsOfAPlayerTest, AnOpponentOfABattleIsLookedAtWithoutAsking) {
  const auto battle = BattleInstance::CreateFakeBattleFromScriptedBattle(
      Json::Value::Array(), {}, {}, "battle_1_1", profile.Services().design);
  battle->DefenderUserName = "Bo";
  battle->DefenderSuperteamData.SetCharacters({"e2"});
  RemoteProfile other(app.GetEventManager(), profile.Services().design);
  other.Load(*battle, 5'000'000'000, 3, "bo");
  other.SuperteamManager().UpdateLocalCopy();
  EXPECT_EQ(other.ProfileData().Name, "Bo");
  EXPECT_EQ(other.ProfileData().GetCurrencyRaw(Currency::VictoryPoints), 5'000'000'000);
  EXPECT_TRUE(other.SuperteamManager().IsCharacterInSuperteam("e2", 0));
}

// --- with the real server

TEST_F(PlayerTest, WhatWasPaidForNothingComesBackOnce) {
  const int64_t energy = Held("Energy");
  Do("BattleController", "StartPvEBattle",
     Json::Parser::Parse(
         R"({"scriptedBattleID": "battle_1_1", "superteamIndex": 0, "Cost": {"Energy": 6}})"));
  EXPECT_EQ(Held("Energy"), energy - 6);

  // The game is closed before the battle begins.
  std::string said;
  const auto note = [&said](bool success) { said += success ? "yes " : "no "; };
  escrow.RefetchData(note);
  escrow.RefetchData(note);
  EXPECT_TRUE(Until([&] { return !said.empty(); }));
  EXPECT_EQ(std::exchange(said, ""), "yes yes ");
  ASSERT_EQ(escrow.NumRefundables(), 1);
  const std::string entry = escrow.FindNextRefundableEntryId(false);
  escrow.ClaimRefund(entry, note, false);
  escrow.ClaimRefund(entry, note, false);
  EXPECT_EQ(escrow.NumRefundsInFlight(), 1);
  EXPECT_EQ(escrow.FindNextRefundableEntryId(false), "");
  EXPECT_TRUE(Until([&] { return !said.empty(); }));
  EXPECT_EQ(std::exchange(said, ""), "yes yes ");
  EXPECT_EQ(escrow.NumRefundables(), 0);
  EXPECT_EQ(Held("Energy"), energy);

  escrow.StoreRefundables(Json::Parser::Parse(
      R"([{"id": "a", "state": "Consumed"}, {"id": "b", "state": "Refundable", "type": 2}])"));
  EXPECT_EQ(escrow.NumRefundables(), 1);
  escrow.ClaimRefund("b", note, false);
  EXPECT_TRUE(Until([&] { return !said.empty(); }));
  EXPECT_EQ(said, "no ");
  EXPECT_EQ(escrow.NumRefundables(), 1) << "a refusal keeps the entry";
  EXPECT_EQ(Held("Energy"), energy);
}

TEST_F(PlayerTest, WhatWasPaidIsSpentOnceTheFightBegins) {
  const std::string id = Start("battle_1_1")["battleID"].Text();
  const DesignData& design = profile.Services().design;
  const Json::Value heroes = Json::Value::Array({profile.CharacterManager().OwnedCharacters().at(0)->Save()});
  const auto ai = CharacterControllerType::AICharacterControllerV2;
  const auto battle =
      BattleInstance::CreateFakeBattleFromScriptedBattle(heroes, ai, ai, "battle_1_1", design);
  battle->ID = id;
  CombatAITuningDataManager aiTuning;
  aiTuning.ReloadData(files.Loader());
  BattleModel model({design, aiTuning, app.GetEventManager()});
  HeadlessBattle(model, *battle).PlayTurn();
  EXPECT_TRUE(Until([this] { return UnderWay() == 0; }));
  EXPECT_TRUE(Do("EscrowController", "GetRefundableEscrowEntries")["refundableEntries"].IsEmpty());
}

TEST_F(PlayerTest, LooksAtOthers) {
  Do("UserController", "RenameUser", Json::Value::Object({{"name", "Ada"}}));
  std::shared_ptr<IProfile> other;
  profile.PerformInspectProfile(profile.GetID(),
                                [&](const std::shared_ptr<IProfile>& seen) { other = seen; });
  ASSERT_TRUE(Until([&] { return other != nullptr; }));
  EXPECT_EQ(other->ProfileData().Name, "Ada");
  EXPECT_EQ(other->CharacterManager().OwnedCharacters().size(),
            profile.CharacterManager().OwnedCharacters().size());
  EXPECT_FALSE(other->CanAfford({}));
  profile.PerformInspectProfile("nobody", {}, Answer());
  EXPECT_EQ(Answered()["error"].Text(), "There is no such player");
}

class LeaderboardTest : public PlayerTest, public IEventListener {
 protected:
  bool HandleEvent(const IEvent& event) override {
    if (const auto* rows = event.Read(LeaderboardInstance::ReceivedLeaderboardData)) {
      for (const LeaderboardEntry& row : rows->Entries) heard += std::to_string(row.Rank) + row.Name;
      heard += ";";
    }
    return false;
  }
  std::string heard;
};

TEST_F(LeaderboardTest, IsFetchedWhenItIsOld) {
  Do("UserController", "RenameUser", Json::Value::Object({{"name", "Ada"}}));
  app.GetEventManager().AddListener(this, LeaderboardInstance::ReceivedLeaderboardData);
  LeaderboardInstance board(LeaderboardType::Individual, profile, app.GetEventManager());
  board.GetLeaderboardData();
  board.GetLeaderboardData();
  EXPECT_TRUE(Until([this] { return heard.size() > 1; }));
  EXPECT_EQ(heard, ";1Ada;");
  board.GetLeaderboardData();
  EXPECT_EQ(net.TransactionEngine().InProgressCount(), 0);
  Frame(0);
  EXPECT_EQ(heard, ";1Ada;1Ada;");
}

TEST_F(PlayerTest, SmallFeaturesAnswer) {
  profile.GetDailySpinRewards(CostManager::Cost(), Answer(), Refused());
  EXPECT_TRUE(Answered().Has("reward"));
  profile.GetDailySpinRewards(CostManager::Cost(), Answer(), Refused());
  EXPECT_EQ(Answered().Text(), "The price has changed") << "one spin a day is free";

  int32_t variant = -1;
  const auto request = [&] {
    app.GetExperimentManager().RequestCurrentVariantForExperimentDynamic(
        profile, "Doors", 3, [&](int32_t drawn) { variant = drawn; });
  };
  request();
  EXPECT_TRUE(Until([&] { return variant >= 0; }));
  const int32_t drawn = std::exchange(variant, -1);
  request();
  EXPECT_EQ(variant, drawn) << "known by now";

  profile.UnlockSkyholmRoom("Nowhere", {}, Answer(), Refused());
  EXPECT_EQ(Answered().Text(), "There is no room Nowhere");
}

}  // namespace
