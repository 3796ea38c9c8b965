#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/profile/InboxMessage.h"
#include "game/profile/MissionInstance.h"
#include "tests/game/analytics/Fixtures.h"

namespace {

using Json::Value;
using Costs = std::vector<Currency>;
using Offer = TrackingManager::Offer;

const Costs twoCosts = {{Currency::Tempus, 100}, {Currency::HeroPoints, 50}};

Offer PaidOffer(float price) {
  return {.id = "chest",
          .catalogId = "c7",
          .iapPackageId = "sku",
          .IsIAP = true,
          .product = {{price, "", "EUR"}}};
}

BattleResultData Ended(int32_t attackersHealth, int32_t defendersHealth) {
  BattleResultData results;
  results.AttackerCharacterStatus["a"].SetHealth(attackersHealth);
  results.DefenderCharacterStatus["d"].SetHealth(defendersHealth);
  return results;
}

class EventsTest : public TrackingTest {
 protected:
  // A battle with heroes in the first and the third place.
  static BattleInstance Battle(const std::string& design) {
    BattleInstance battle;
    battle.ID = "b1";
    battle.ScriptedBattle = design;
    battle.AttackerSuperteam.SetCharacters({Hero(0).ID()});
    battle.AttackerSuperteam.AddCharacter(Hero(1).ID(), 2);
    return battle;
  }
  static std::string Power() { return std::to_string(Hero(0).GetPower() + Hero(1).GetPower()); }
};

TEST(TrackingWithoutApplication, NobodyHearsOfAnything) {
  Outside::ForgetCalls();
  TrackingManager& tracking = TrackingManager::Current();
  tracking.TrackUINavigationEntered("game", "heroes");
  tracking.TrackPurchase(PaidOffer(1), {});
  tracking.TrackPurchase({}, twoCosts);
  tracking.TrackSeenFlag("ZelbruntUnlocked");
  tracking.TrackMissionStart({});
  tracking.AssignSuperteam({});
  tracking.StartedBattle({}, false, 1);
  tracking.TrackAutoResolve({});
  tracking.GlobalTrack("userinit", 1, "end");
  EXPECT_TRUE(Outside::Reports().empty());
}

TEST_F(EventsTest, Purchases) {
  Tracking().TrackPurchase(PaidOffer(4.99f), {});
  EXPECT_EQ(Outside::Reports().at(1).amount, double{4.99f});
  EXPECT_EQ(Heard(),
            "IAP_chest(IAP,valid,EUR)=499[iap] @bought(iap_complete,economy,store,chest) "
            "@iapwin(iap_complete,economy,store,chest)");
  ExpectHas(data.at(0)["tollanaData"], R"("iap_name": "IAP_chest", "iap_value": 499, "profile_id": null)");

  Tracking().TrackInProgressPurchase(PaidOffer(0.125f));
  Tracking().TrackPendingReceiptVerification(PaidOffer(0.375f));
  EXPECT_EQ(Heard(), "iap_in_progress(economy,store,sku)=12 iap_receipt_verification(economy,store,sku)=38");

  const Offer unknown{.iapPackageId = "sku", .IsIAP = true};
  Tracking().TrackPurchase(unknown, {});
  Tracking().TrackInvalidPurchase(unknown);
  EXPECT_EQ(Heard(), "@badbuy(,,,) iap_invalid(economy,store,sku)=0");
  EXPECT_FALSE(data.at(0).Has("item_price"));

  Tracking().TrackPurchase({.id = "pack"}, twoCosts);
  EXPECT_EQ(Heard(), "pack(Sink,,)=100[sink] pack(Sink,,)=50[sink]");
  ExpectHas(data.at(0), R"("currency_type": "hard", "sub3": "store")");
  ExpectHas(data.at(1)["tollanaData"], R"("currency_type": "soft", "currency_change": 50)");
  EXPECT_EQ(data.at(1)["tollanaData"]["wallet_energy"].AsLong(),
            App().GetProfile().GetCurrency(Currency::Energy));

  Tracking().TrackInlinePurchase({"iron", true, "", "Tempus", 9});
  Tracking().TrackInlinePurchase({"refill", false, "Energy", "Tempus", 5});
  EXPECT_EQ(Heard(), "inline_iron(Sink,Material,Tempus)=9[sink] inline_refill(Sink,energy,Tempus)=5[sink]");
  Tracking().TrackCustomizedOfferSeen("chest", 60);
  EXPECT_EQ(Heard(), "custoffer_activated(customizedoffers,store,chest)=0[customizedoffers]");
}

TEST_F(EventsTest, GainsAndLacks) {
  const std::tuple<const char*, int32_t, std::string> gains[] = {
      {Currency::EnergyProto, 5, ""},
      {Currency::Energy, 5, "soft_currency_acquired(INV,store,)=5[inv]"},
      {Currency::AutoResolveTicketProto, 1, "tachyra_currency_acquired(INV,store,)=1[inv]"},
      {Currency::VictoryPoints, -12, "trophy_lost(INV,store,)=-12[inv]"},
      {Currency::VictoryPoints, 0, "trophy_gained(INV,store,)=0[inv]"}};
  for (const auto& [id, amount, heard] : gains) {
    Tracking().AddCurrency(id, "store", "", {}, amount);
    EXPECT_EQ(Heard(), heard);
  }

  InboxMessage letter(Value::Object());
  letter.Date = 77;
  letter.Rewards = {{"Tempus", "Currency", int64_t{1} << 40}, {"", "XP", 9}, {"iron", "Material", 2, 3}};
  App().GetProfile().InventoryManager().GearMaterials.Items.push_back({"iron", 3, 11});
  Tracking().TrackPvpReward(letter);
  EXPECT_EQ(Heard(),
            "hard_currency_acquired(INV,pvp,)=2147483647[inv] material_acquired(INV,,)=2[inv] "
            "leaderboard_reward_received(INV,Date,77)=0");
  ExpectHas(data.at(1), R"("rank": 3, "total_materials": 11, "sub3": "pvp")");

  Tracking().InsufficientCurrency({{Currency::PvP, 1}, {Currency::Energy, 6}, {Currency::Matter, 300}}, "",
                                  "map");
  EXPECT_EQ(Heard(),
            "insufficient_third_currency(insufficient_currency,map,)=1[insufficient] "
            "insufficient_energy(battle,map,)=6[insufficient] "
            "insufficient_soft_currency(battle,map,)=300[insufficient]");
  Tracking().SuperteamUIControllerActive({true, "battle_arena", "b1", "bronze"});
  Tracking().InsufficientCurrency({{Currency::Tempus, 40}}, "economy", "store");
  Tracking().SuperteamUIControllerDeActive();
  Tracking().InsufficientCurrency({{Currency::Tempus, 40}}, "economy", "store");
  EXPECT_EQ(Heard(),
            "insufficient_hard_currency(economy,bronze,)=40[insufficient] "
            "insufficient_hard_currency(economy,store,)=40[insufficient]");
  ExpectHas(data.at(0), R"("is_pvp": true, "pvp_battle_instance_id": "b1")");
}

TEST_F(EventsTest, Heroes) {
  const std::string id = Hero().ProtoID(), rank = std::to_string(Hero().Rank());
  Tracking().CharacterRankUp(Hero(), {{Currency::HeroPoints, 5000}}, 12);
  EXPECT_EQ(Heard(),
            "character_rank_up(Sink,,)=5000[characterimprove] @rankup(character_rank_up,,soft," + id + ")");
  ExpectHas(data.at(0)["tollanaData"], R"("shards_remaining": 12, "character_rank": ")" + rank + "\"");

  Tracking().CharacterPrestige(Hero(), twoCosts);
  EXPECT_EQ(Heard(), "character_prestige(Sink,,)=0[characterimprove] character_prestige(Sink," + rank +
                         ",hard)=100[sink] character_prestige(Sink," + rank + ",soft)=50[sink]");
  Tracking().ApplyHeroXP(Hero(), {});
  EXPECT_EQ(Heard(), "@heroxp(apply_hero_xp,Sink,,)");

  Tracking().GearLevelUp(Hero(), "none", {{Currency::Tempus, 1}});
  Tracking().GearRankUp(Hero(), {{Currency::Matter, 2}});
  EXPECT_EQ(Heard(), "gear_level_up(Sink,,)=1[gearlevelup] @gearlv(gear_level_up,,hard," + id +
                         ") gear_rank_up(Sink,,)=2[gearrankup] @gearrk(gear_rank_up,,other," + id + ")");
  Tracking().TrackCharacterCheckedPrestige(Hero());
  Tracking().TrackCharacterSkinChange(id, "a", "b");
  EXPECT_EQ(
      Heard(),
      "check_prestige_ui(prestige,general,prestige)=0[prestige] skin_change(skin,general,skin)=0[skin]");

  // During the tutorial, none of this counts as a milestone.
  App().GetProfile().ProfileData().Load(Json::Parser::Parse(R"({"Level": 300, "SeenFlags": []})"));
  Tracking().CharacterRankUp(Hero(), {{Currency::HeroPoints, 1}}, 0);
  EXPECT_EQ(Heard(), "character_rank_up(Sink,,)=1[characterimprove]");
  ExpectHas(data.at(0)["tollanaData"], R"("player_level": 44)");
}

TEST_F(EventsTest, Battles) {
  BattleInstance battle = Battle("battle_1_1");
  Tracking().StartedBattle(battle, true, 2);
  EXPECT_EQ(Heard(),
            "sp_start(GM,SP,battle_1_1)=" + Power() + "[battle] @c1nor1(sp_start,SP,battle_1_1,AUTO_2x)");
  ExpectHas(data.at(0)["tollanaData"], R"("difficulty": "normal", "auto_speed": "AUTO_2x", "character_1": "",
      "character_3_rank": 0, "character_2": ")" +
                                           Hero(1).ProtoID() + "\"");
  EXPECT_EQ(data.at(0)["characters"].Size(), 2);
  EXPECT_EQ(Tracking().GetBattleInfo("battle_1_6_heroic").Difficulty, "hard");

  const std::pair<BattleResultData, std::string> ends[] = {
      {Ended(0, 0), "sp_success"}, {Ended(0, 1), "sp_failure"}, {Ended(1, 1), "sp_quit"}};
  battle.IsFakeBattle = true;
  for (const auto& [results, counter] : ends) {
    Tracking().FinishedBattle(results, battle, false, 1);
    EXPECT_EQ(Heard(), counter + "(tutorial,SP,battle_1_1)=" + Power() + "[battle]");
  }
  battle.IsReplay = true;
  Tracking().StartedBattle(battle, false, 1);
  EXPECT_EQ(Heard(), "");
}

TEST_F(EventsTest, ArenaAndSurvival) {
  BattleInstance battle = Battle("battle_arena");
  battle.IsPVP = true;
  const std::string rest = "(GM,MP,battle_arena)=" + Power() + "[battle]";
  Tracking().StartedBattle(battle, false, 1, {{.level = 7, .trophies = 90, .isRevenge = true}});
  EXPECT_EQ(Heard(), "mp_start" + rest + " @pvpbeg(mp_start,MP,battle_arena,NOAUTO_1x)");
  ExpectHas(data.at(0), R"("defender_level": 7, "is_revengematch": true, "difficulty": "")");

  BattleResultData won = Ended(1, 0);
  won.AttackerVictoryPointGain = 25;
  Tracking().FinishedBattle(won, battle, false, 1);
  EXPECT_EQ(Heard(),
            "@pvpwin(mp_success,GM,MP,battle_arena) mp_success" + rest + " mp_defense_failure" + rest);
  ExpectHas(data.at(1)["tollanaData"],
            R"("battle_result": "mp_defense_failure", "attacker_trophy_gain": 25)");
  Tracking().FinishedBattle(Ended(1, 1), battle, false, 1);
  EXPECT_EQ(Heard(), "mp_quit" + rest + " mp_defense_success" + rest);

  // Five heroes with different power: the strongest is left out of the "top" four.
  const Value roster = Value::Array();
  for (const int32_t level : {1, 5, 2, 4, 3}) {
    roster.Append(Value::Object(
        {{"ID", std::to_string(level)}, {"ProtoID", Hero().ProtoID()}, {"Rank", 1}, {"Level", level}}));
  }
  App().GetProfile().CharacterManager().Load(Value::Object({{"OwnedCharacters", roster}}));
  won.ScriptedBattleID = "battle_1_1";
  Tracking().TrackSurvivalBattle(won, true, {.nodesCleared = 6, .team = {"1", "gone", "5"}, .dead = {"5"}});
  EXPECT_EQ(Heard(), "survival_abandoned(GM,survival,battle_1_1)=6[battle]");
  const int32_t strongest = Hero(1).GetPower();
  EXPECT_EQ(data.at(0)["Top4HeroesPower"].AsInt(), data.at(0)["TotalHeroesPower"].AsInt() - strongest);
  EXPECT_EQ(data.at(0)["DeadHeroesPower"].AsInt(), strongest);
  ExpectHas(data.at(0)["tollanaData"],
            R"("character_0_alive": true, "character_1_alive": false, "character_2_alive": false)");
}

}  // namespace
