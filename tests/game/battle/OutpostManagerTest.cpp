// The requests that screens send before a battle, with the real server.
#include "game/battle/BattlePreviewManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/SuperteamManager.h"
#include "game/ui/kit/rewards/HelpersRewards.h"
#include "tests/game/battle/Fixtures.h"

namespace {

using Names = std::vector<std::string>;

struct OutpostManagerTest : FightTest, IEventListener {
  OutpostManagerTest() : FightTest("rich", R"({"Won": 2, "Currencies": {"Energy": 30, "Tachyra": 4}})") {}

  void SetUp() override {
    FightTest::SetUp();
    App().GetProfile().SuperteamManager().UpdateLocalCopy();
    for (const char* name : {"StartBattleSuccessEventName", "StartBattleFailEventName", "StartBattleFailed",
                             "AutoResolve", "Cooldown", "CooldownList", "MapCooldownEvent", "MapCooldownList",
                             "RefreshMapTransactionComplete", "ResetMapBattleCountTransactionComplete"}) {
      App().GetEventManager().AddListener(this, std::string_view(name));
    }
  }
  bool HandleEvent(const IEvent& event) override {
    events.emplace_back(event.GetName());
    if (const auto* results = event.Read(OutpostManager::AutoResolveEventName)) swept = *results;
    if (const auto* cooldown = event.Read(OutpostManager::CoolDownDataEventName)) counts = *cooldown;
    if (const auto* list = event.Read(OutpostManager::ListMapCoolDownDataEventName)) mapCounts = *list;
    return false;
  }
  Names Heard() {
    Settle();
    return std::exchange(events, {});
  }
  // Checks that a pop-up shows this text, and closes it.
  void ExpectPopup(const std::string& text) {
    EXPECT_TRUE(Says(text)) << text << " is not among " << testing::PrintToString(Screen::Texts());
    GoHome();
  }
  static int64_t Has(const char* currency) { return App().GetProfile().GetCurrency(currency); }

  const std::string chapter1 = "proto_mapset_campaign1_chapter1",
                    chapter2 = "proto_mapset_campaign1_chapter2";
  Names events;
  OutpostManager::Results swept;
  OutpostManager::CoolDownData counts;
  std::vector<OutpostManager::MapCoolDownData> mapCounts;
};

TEST_F(OutpostManagerTest, WhatCannotStartIsNotSent) {
  const std::tuple<const char*, int32_t, const char*> cases[] = {
      {"nowhere", 9, "No team"},
      {"nowhere", 0, "No map knows of \"nowhere\"."},
      {"battle_2_1", 0, "This battle cannot be fought at the moment."}};
  for (const auto& [battle, team, text] : cases) {
    EXPECT_FALSE(Outposts().StartPvEFight(battle, team));
    ExpectPopup(text);
  }
  App().GetCampaignManager().ScheduleManager().ForceUnlockAll = true;
  EXPECT_FALSE(Outposts().StartPvEFight("battle_lanternfair_2", 0));
  ExpectPopup("Not with this team");
  App().GetProfile().TryDeductCurrency(Currency::Energy, 29);
  EXPECT_FALSE(Outposts().StartPvEFight("battle_1_1", 0));
  ExpectPopup("Not enough");

  EXPECT_FALSE(Outposts().StartPvPBattle("nobody", 0));
  ExpectPopup("They have moved on");
  EXPECT_EQ(server.Answered("StartPvEBattle") + server.Answered("StartPvPBattle"), 0);
  EXPECT_EQ(Heard(), Names());
}

TEST_F(OutpostManagerTest, EveryStartThatFailsSaysSo) {
  EXPECT_TRUE(Outposts().StartPvEFight("battle_1_5", 0)) << "only the server looks at the node";
  EXPECT_EQ(Heard(), Names{"StartBattleFailEventName"});
  ExpectPopup("The battle has not begun");
  EXPECT_FALSE(Outposts().CurrentBattleInstance);

  server.Kill();
  Outposts().StartPvEFight("battle_1_1", 0);
  EXPECT_EQ(Heard(), Names{"StartBattleFailEventName"});
  server.Restart();
  TapWhatSays("Try again");
  AwaitBattle();
  EXPECT_EQ(events, Names{"StartBattleSuccessEventName"});
  EXPECT_EQ(Has(Currency::Energy), 24);
}

TEST_F(OutpostManagerTest, ConditionsSortTeamsAndHeroes) {
  const std::string fair = "battle_lanternfair_2";
  OutpostManager::Conditions requirements, restrictions;
  EXPECT_FALSE(Outposts().CanStartBattle(fair, 0, requirements, restrictions))
      << "four, one of them a bruiser";
  EXPECT_EQ(requirements.size(), 1);
  EXPECT_EQ(restrictions.size(), 1);
  EXPECT_TRUE(Outposts().CanStartBattle("battle_1_1", 0));

  Names allowed;
  for (const auto& [hero, effects] : Outposts().GetAllowedCharactersForBattle(fair)) {
    allowed.push_back(hero->ProtoID());
    EXPECT_EQ(effects.at(0).Icon, "icon_stage_tailwind");
  }
  EXPECT_EQ(allowed, (Names{"ashka", "selwyn", "pell", "ivorin"}));
  EXPECT_EQ(Outposts().GetAllowedCharactersIDForBattle(fair, {"brannoch", "thessaly"}), Names{"thessaly"});
  EXPECT_EQ(Outposts().GetAllowedCharactersIDForBattle("battle_1_1", {"ashka"}), Names());
  EXPECT_EQ(Outposts().GetAllowedCharactersForBattle("battle_1_1").size(), 6);
}

TEST_F(OutpostManagerTest, SweepsCostAndEarnWhatTheBattlesWould) {
  EXPECT_TRUE(Outposts().MultiAutoResolve("battle_1_1", 3));
  EXPECT_EQ(Heard(), Names{"AutoResolve"});
  EXPECT_EQ(Has(Currency::Energy), 12);
  EXPECT_EQ(Has(Currency::Tachyra), 1);
  EXPECT_EQ(Helpers::GetCurrencyRewardFromRewardList(swept->Rewards, Currency::HeroPointsProto), 450);
  EXPECT_EQ(App().GetProfile().MapStateManager().GetNumBattlesCompleted("battle_1_1"), 4);

  // Six times the second count overflows to 2 in 32 bits.
  for (const int32_t count : {2, 715827883}) {
    EXPECT_FALSE(Outposts().MultiAutoResolve("battle_1_1", count));
    ExpectPopup("Not enough");
  }
  EXPECT_TRUE(Outposts().AutoResolve("battle_1_3")) << "it has not been won";
  EXPECT_EQ(Heard(), Names{"Cooldown"}) << "which gives the buttons back";
  ExpectPopup("No sweep");
  EXPECT_EQ(Has(Currency::Energy), 12);

  Outposts().GetCoolDownData("battle_1_1");
  Settle();
  EXPECT_EQ(counts.DailyBattleFought, 3);
}

TEST_F(OutpostManagerTest, CountersAreAskedForOnceAtATimeAndAgainAfterAFailure) {
  server.Refuse("GetMapCooldownData");
  Outposts().GetMapCoolDownData(chapter1);
  EXPECT_EQ(Heard(), Names());
  server.Refuse("");
  for (int32_t i = 0; i < 2; ++i) Outposts().GetMapCoolDownData(chapter1);
  Outposts().GetMapCoolDownDataForBattles({chapter1, chapter2});
  Outposts().GetCoolDownDataForBattles({});
  EXPECT_EQ(Heard(), (Names{"MapCooldownEvent", "MapCooldownList", "CooldownList"}));
  ASSERT_EQ(mapCounts.size(), 1);
  EXPECT_EQ(mapCounts[0].MapSetId, chapter2);

  Outposts().RefreshMap(chapter1, {Currency::Tempus, 1});
  EXPECT_EQ(Heard(), Names{"RefreshMapTransactionComplete"});
  ExpectPopup("They could not be bought. Nothing has been spent.");
  server.Kill();
  Outposts().ResetMapBattleCount(chapter1, {Currency::Tempus, 1});
  EXPECT_EQ(Heard(), Names{"ResetMapBattleCountTransactionComplete"});
}

TEST_F(OutpostManagerTest, APreviewIsKeptWhileItIsTrue) {
  BattlePreviewManager::Preview preview;
  const auto fetch = [&](const char* battle, bool force = false) {
    preview = nullptr;
    App().GetProfile().BattlePreviewManager().FetchPvEBattlePreview(
        battle, [&](const BattlePreviewManager::Preview& fetched) { preview = fetched; }, force);
    Settle();
    return server.Answered("PreviewPvEBattle");
  };
  EXPECT_EQ(fetch("battle_1_4"), 1);
  EXPECT_EQ(preview->GetEnemyById(preview->Boss())->ProtoID(), "husk");
  EXPECT_EQ(preview->GetEncounterCharacters(0).size(), 3);
  ASSERT_EQ(preview->FirstTimeRewards.size(), 1);
  EXPECT_TRUE(preview->FirstTimeRewards[0].isFirstTimeReward);
  EXPECT_EQ(preview->FirstTimePotentialRewards.GetPotentialRewardValue(Currency::TempusProto), "5-5");
  EXPECT_EQ(preview->EveryTimePotentialRewards.GetPotentialRewardValue("shard_selwyn"), "2-4");
  EXPECT_EQ(preview->EveryTimePotentialRewards.GetPotentialRewardValue("proto_currency_xp"), "24-24");
  EXPECT_EQ(preview->EveryTimePotentialRewards.GetPotentialRewardValue("shard_vesh"), "");
  EXPECT_EQ(fetch("battle_1_4"), 1);
  EXPECT_EQ(fetch("battle_1_4", true), 2);

  EXPECT_EQ(fetch("battle_1_1"), 3);
  EXPECT_TRUE(preview->FirstTimeRewards.empty());
  Outposts().AutoResolve("battle_1_1");
  Settle();
  EXPECT_EQ(fetch("battle_1_1"), 3) << "it is as won as before";
  EXPECT_EQ(fetch("battle_1_4"), 4);
}

}  // namespace
