// Sends every action of the profile to the real server, both with valid and with invalid data.
#include "game/profile/InboxMessage.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/SuperteamManager.h"
#include "tests/game/profile/Fixtures.h"

namespace {

constexpr int64_t fortune = 9'000'000'000'000;

// A rich player with one hero, in a world where everything is available from the start.
constexpr const char* changes = R"({
  "server/players/new": {"Level": 2, "Heroes": 1, "UnlockedRooms": [],
    "Currencies": {"HeroPoints": 9000000000000, "PrestigeToken": 25, "Matter": 400, "Stone": 3, "Tempus": 50},
    "Rewards": [{"Type": "Shard", "ID": "shard_brannoch", "Amount": 300},
                {"Type": "XPItem", "ID": "xpitem_page", "Amount": 9000000000},
                {"Type": "Material", "ID": "material_rune", "Amount": 3}]},
  "data/PrestigeConfig": {"minLevel": 1, "minRank": 1, "skinChangeCurrencyAmount": 51,
    "prestigeCost": [{"prestigeCostId": "tokens", "prestigeShardsAmount": 100},
                     {"prestigeCostId": "tokens", "prestigeShardsAmount": 201}]},
  "data/Costs": {"tokens": {"PrestigeToken": 10}, "taxed": {"Matter": 10, "Tax": {"Matter": 5}, "Tachyra": 1},
                 "stones": {"currencyId": "Stone", "currencyValue": 3, "protoCurrencyId": "stone"}},
  "data/UnlockableObjects": [{"ObjectId": "Attic", "UnlockLevel": 1, "Cost": "taxed"},
                             {"ObjectId": "Cellar", "UnlockLevel": 1, "Cost": "stones"},
                             {"ObjectId": "Tower", "UnlockLevel": 3, "Cost": ""}],
  "data/Moves": [{"Id": "own", "Synergy": "brannoch", "AscensionUpgrades": [{"AscendedPointsCost": 9}],
                  "CommonUpgrades": [{"CurrencyCosts": [{"Id": "Matter", "Amount": 7}],
                                      "MaterialCosts": [{"Id": "material_rune", "Amount": 2}]}, {}]},
                 {"Id": "foreign", "Synergy": "ashka", "CommonUpgrades": [{}]}],
  "data/ProtoDB": {"Map": {"proto_map_campaign1_chapter1_normal": {
      "Nodes": {"gate": {"Battles": ["battle_1_1"], "XP": 1, "CaptureLootTable": "toll"}}}},
    "LootTable": {"toll": {"RollCount": 1, "itemsAndWeights": [{"item": "proto_currency_tempus", "weight": 1, "amount": 4}]}}},
  "server/Letters": {"late": {"days": 1, "message": {"type": "ClaimableMessage", "rewards": [{}]}},
                     "note": {"message": {"subject": "Hello"}}}})";

class ActionsTest : public PlayerTest {
 protected:
  ActionsTest() : PlayerTest("new", changes) {}

  const CharacterInstance& Hero() { return *profile.CharacterManager().OwnedCharacters().at(0); }
  ::ProfileData& Data() { return profile.ProfileData(); }
  ::InventoryManager& Bags() { return profile.InventoryManager(); }

  // Everything that the player owns, as the client sees it.
  std::string Belongings() {
    std::string all = Data().Name + Data().TollanIDEmail + Json::Writer::Write(Hero().Save());
    for (const auto& [currency, amount] : Data().Currencies()) all += currency + std::to_string(amount);
    for (const Inventory* bag : {&Bags().ShardInventoryData, &Bags().XPItems}) {
      for (const auto& [item, count] : bag->Items) all += item + std::to_string(count);
    }
    for (const auto& item : Bags().GearMaterials.Items) all += item.itemID + std::to_string(item.count);
    return all;
  }
};

TEST_F(ActionsTest, EachDoesWhatItSays) {
  const std::string map = "proto_map_campaign1_chapter1_normal";
  const Action<> agreed([this] { answer = Json::Value::Object(); });
  const auto answerNext = [this] {
    profile.SendProfileTransaction("UserController", "UserInit", {}, Answer(), WhenRefused::Note());
  };
  const TollanIDInfo ada{"Ada@example.org", "a long word", false, 30};
  Json::Value result;
  const struct {
    const char* name;
    std::function<void()> send;
    std::function<bool()> holds;
  } actions[] = {
      {"Prestige", [&] { profile.PrestigeHero(Hero(), Answer(), Refused()); },
       [&] {
         return result["OwnedCharacters"][0]["PrestigeCount"].AsInt() == 1 && Held("PrestigeToken") == 15 &&
                Bags().ShardInventoryData.GetItemStackCount("shard_brannoch") == 200;
       }},
      {"UpgradeMove",
       [&] { profile.PerformCharacterMoveUpgrade(Hero().ID(), "own", 1, false, Answer(), Refused()); },
       [&] {
         return Hero().MoveUpgrades().at(0).CommonLevel == 1 && Held("Matter") == 393 &&
                Bags().GearMaterials.GetItemCountForRank("material_rune", 0) == 1;
       }},
      {"UpgradeMove, for free",
       [&] { profile.PerformCharacterMoveUpgrade(Hero().ID(), "own", 2, false, Answer(), Refused()); },
       [&] { return Hero().MoveUpgrades().at(0).CommonLevel == 2; }},
      {"RankUp, out of more than 32 bits hold",
       [&] {
         profile.PerformHeroRankUp(*profile.CharacterManager().GetCharacterById(Hero().ID()), Answer(),
                                   Answer());
       },
       [&] { return Held("HeroPoints") == fortune - Hero().StatsRow(1)->RankUpCost; }},
      {"UnlockRoom, with a tax",
       [&] { profile.UnlockSkyholmRoom("Attic", profile.GetCost("taxed").value(), Answer(), Refused()); },
       [&] { return Data().IsRoomUnlocked("Attic") && Held("Matter") == 393 - 29; }},
      {"UnlockRoom, for a currency of its own",
       [&] { profile.UnlockSkyholmRoom("Cellar", profile.GetCost("stones").value(), Answer(), Refused()); },
       [&] { return Data().IsRoomUnlocked("Cellar") && Held("Stone") == 0; }},
      {"GetPveNodeState",
       [&] {
         Win("battle_1_1");
         profile.PerformGetPveNodeState("battle_1_1", "gate", map, Answer());
       },
       [&] { return result["Conquered"].AsBoolean() && !result["Harvested"].AsBoolean(); }},
      {"HarvestPveRewards", [&] { profile.PerformHarvestPveNode("battle_1_1", "gate", map, Answer()); },
       [&] {
         const auto design = app.GetProtoDB().GetPrototype<MapPrototype>(map);
         return result["Rewards"][1]["Amount"].AsInt() == 4 &&
                profile.MapStateManager().IsRewardCollected(*design, "gate");
       }},
      {"TollanIDSignUp", [&] { profile.PerformTollanIDSignUp(ada, agreed, Refused()); },
       [&] { return Data().TollanIDEmail == "ada@example.org"; }},
      {"CustomerService",
       [&] {
         CustomerServiceTicket ticket;
         ticket.email = ada.email;
         ticket.issue = "The well\nis dry";
         profile.CustomerService(ticket, Answer(), Answer());
       },
       [&] { return server.HasWritten("The wellis dry"); }},
      {"RateMeSeen", [&] { Data().SetRateMeSeen(), answerNext(); },
       [&] { return Data().RateMeSeen >= noon; }},
      {"NoMoreRateMe", [&] { Data().SetNoMoreRateMe(), answerNext(); }, [&] { return Data().NoMoreRateMe; }},
      {"NativeRateViewed", [&] { Data().SetNativeRateView(), answerNext(); },
       [&] { return Data().RateMeiOSNativeCount == 1 && Data().GetLatestNativeRate() > 0; }},
      {"RenameUser", [&] { Data().SetName(Profile::EENodeUnlockKey), answerNext(); },
       [&] { return Data().Name == Profile::EENodeUnlockKey && !profile.MapStateManager().ForceUnlockAll; }},
      {"RenameUser",
       [&] {
         options.SetBoolSlow("DeveloperNames", true), Data().SetName(Profile::EENodeUnlockKey), answerNext();
       },
       [&] { return profile.MapStateManager().ForceUnlockAll; }},
      {"GetDailySpinInfo", [&] { profile.GetDailySpinInfo(Answer(), Refused()); },
       [&] { return result["cost"].IsEmpty() && result["nextRollover"].AsLong() == noon + day / 2; }},
      {"GetSurvivalModeInfo", [&] { profile.GetSurvivalModeInfo(Answer(), Refused()); },
       [&] { return result["userData"]["nodes"][0].Has("threatId"); }},
      {"OnReturnToSkyholm", [&] { Start("battle_1_1"), profile.GetSkyholmInfo(), answerNext(); },
       [&] { return escrow.NumRefundables() == 1; }},
      {"ResetProfile",
       [&] {
         profile.SendProfileTransaction("UserController", "ResetProfile", {}, Answer(), WhenRefused::Note());
       },
       [&] {
         return Held("HeroPoints") == fortune && !Data().IsTollanIDLoggedIn() &&
                !profile.MapStateManager().ForceUnlockAll &&
                !profile.MapStateManager().IsBattleComplete("battle_1_1");
       }},
      {"TollanIDLogin", [&] { profile.PerformTollanIDLogin(ada, agreed, [this] { answer = "no"; }); },
       [&] { return Data().IsTollanIDLoggedIn() && !server.HasWritten(ada.password); }},
  };
  for (const auto& action : actions) {
    action.send();
    result = Answered();
    EXPECT_FALSE(result.IsString() || result.Has("error"))
        << action.name << ": " << Json::Writer::Write(result);
    EXPECT_TRUE(action.holds()) << action.name;
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

// This bypasses the client's own checks, because the server must not rely on them.
TEST_F(ActionsTest, EachIsRefusedWithNothingChanged) {
  Ask("CharacterController/Prestige", R"("CharacterProtoId": "brannoch")");
  Ask("UserController/TollanIDSignUp", R"("email": "ada@example.org", "password": "a long word", "age": 30)");
  const std::string road =
      Ask("BattleController/StartPvEBattle",
          R"("scriptedBattleID": "battle_1_1", "superteamIndex": 0, "Cost": {"Energy": 6})")["battleID"]
          .Text();
  const std::string gate =
      R"("nodeId": "gate", "mapId": "proto_map_campaign1_chapter1_normal", "battleId": )";
  const struct {
    std::string action, members, error;
  } refusals[] = {
      {"CharacterController/RankUp", R"("CharacterProtoId": "burr")", "Nobody can own this hero"},
      {"CharacterController/RankUp", R"("CharacterProtoId": "ashka")", "There is not enough shard_ashka"},
      {"CharacterController/RankUp", R"("CharacterProtoId": "brannoch", "Cost": {"HeroPoints": -1})",
       "The price has changed"},
      {"CharacterController/ChangeSkin", R"("CharacterProtoId": "brannoch", "SkinName": "Fur")",
       "There is no such look"},
      {"CharacterController/ActivateChangeSkin", R"("CharacterProtoId": "brannoch")",
       "There is not enough Tempus"},
      {"CharacterController/Prestige", R"("CharacterProtoId": "brannoch")",
       "There is not enough shard_brannoch"},
      {"CharacterController/LevelUpGear", R"("CharacterId": "MINE")", "The hero is not ready for this gear"},
      {"CharacterController/LevelUpGearPiece", R"("CharacterId": "MINE", "GearProtoId": "hat")",
       "The hero has no such gear"},
      {"CharacterController/UpgradeMove", R"("CharacterId": "MINE", "MoveId": "foreign", "UpgradeLevel": 1)",
       "This move is another hero's"},
      {"CharacterController/UpgradeMove", R"("CharacterId": "MINE", "MoveId": "own", "UpgradeLevel": 2)",
       "Another upgrade comes first"},
      {"CharacterController/UpgradeMove",
       R"("CharacterId": "MINE", "MoveId": "own", "UpgradeLevel": 1, "IsAscensionUpgrade": true)",
       "The hero is not ready for this upgrade"},
      {"InventoryController/ApplyXPItemsToHero", R"("CharacterId": "c2")", "This hero is not yours"},
      {"InventoryController/ApplyXPItemsToHero", R"("CharacterId": "MINE", "XPItems": {"xpitem_page": -1})",
       R"("XPItems.xpitem_page" must be a number from 0 to 2147483647)"},
      {"InventoryController/ApplyXPItemsToHero", R"("CharacterId": "MINE", "XPItems": {"xpitem_chapter": 1})",
       "There is not enough xpitem_chapter"},
      {"SuperteamsController/UpdateSuperteams",
       R"("SuperTeam": [[{"characterId": "MINE"}, {"characterId": "MINE"}]])",
       "A hero cannot stand in two places"},
      {"SuperteamsController/UpdateSuperteams", R"("SuperTeam": [[], ["MINE"]])",
       R"("SuperTeam[1][0]" must be an object)"},
      {"SuperteamsController/UpdateSuperteams", R"("SuperTeam": "all")",
       R"("SuperTeam" must be a list of at most 6)"},
      {"InboxController/SetMessageSeenStates", R"("messageStates": {"a": "no"})",
       R"("messageStates.a" must be true or false)"},
      {"BattleController/GetCooldownDataForBattles", R"("battleInstanceIDs": ["battle_1_1", "x"])",
       "There is no battle x"},
      {"BattleController/GetMapCooldownData", R"("mapSetId": "x")", "There is no map set x"},
      {"SuperteamsController/RenameSuperteam", R"("teamIndex": 6, "name": "Seventh")",
       "\"teamIndex\" must be a number from 0 to 5"},
      {"MissionController/CollectMission", R"("id": "mission_daily_battles")",
       "This mission has nothing to collect"},
      {"BattleController/HarvestPveRewards", gate + "\"battle_1_1\"", "This node has not been won"},
      {"BattleController/GetPveNodeState", gate + "\"battle_1_2\"", "There is no such node"},
      {"BattleController/StartPvEBattle", R"("scriptedBattleID": "battle_arena")",
       "This battle is not open yet"},
      {"BattleController/StartPvPBattle", R"("superteamIndex": 0, "battleInstanceID": ")" + road + "\"",
       "There is no such battle"},
      {"PvPMatchController/GetMatchData", R"("eventId": "PvPEvent_Rehearsal")",
       "There is no such tournament"},
      {"SkyholmController/UnlockRoom", R"("RoomName": "Tower")", "Your level is too low for this room"},
      {"SkyholmController/UnlockRoom", R"("RoomName": "Attic", "Cost": {"Matter": 10, "Tachyra": 1})",
       "The price has changed"},
      {"DailySpinController/SpinRewards", R"("Cost": {"Tempus": 1})", "The price has changed"},
      {"DailyDripController/CollectDailyDrip", "", "There is not enough to collect yet"},
      {"LoginRewardController/CollectDailyLoginBonus", "", "Today's reward has been collected"},
      {"EscrowController/ClaimRefund", R"("escrowEntryId": "none")", "There is nothing to give back"},
      {"EscrowController/StartEncounter", "", "\"battleId\" must be a text of at most 200 bytes"},
      {"ExperimentController/CreateDynamicExperiment", R"("experimentId": "e", "variantCount": 0)",
       "\"variantCount\" must be a number from 1 to 100"},
      {"LeaderboardController/GetDefaultLeaderboard", "", "\"type\" must be a text of at most 200 bytes"},
      {"UserController/MarkAsSeen", R"("seen": 5)", "\"seen\" must be a text of at most 200 bytes"},
      {"UserController/RenameUser", R"("name": " ")", "A name needs a letter at least"},
      {"UserController/NativeRateViewed", R"("Time": -1)", "\"Time\" must be a number from 0 to 2147483647"},
      {"UserController/InspectPvPProfile", R"("OtherUserID": "nobody", "eventId": "event")",
       "There is no such player"},
      {"UserController/TollanIDSignUp",
       R"("email": "ADA@example.org", "password": "another word", "age": 30)", "This address has an account"},
      {"UserController/TollanIDSignUp", R"("email": "bo@example.org", "password": "another word", "age": 12)",
       "You are too young for an account"},
      {"UserController/TollanIDLogin", R"("email": "ada@example.org", "password": "a wrong word")",
       "The address or the password is wrong"},
      {"UserController/CustomerService", R"("email": "ada", "issue": "Help")", "This is no e-mail address"},
  };
  const std::string before = Belongings();
  for (auto [action, members, error] : refusals) {
    for (size_t at; (at = members.find("MINE")) != members.npos;) members.replace(at, 4, Hero().ID());
    EXPECT_EQ(Ask(action, members)["error"].Text(), error) << action << " " << members;
  }
  Do("UserController", "UserInit");
  EXPECT_EQ(Belongings(), before);
}

TEST_F(ActionsTest, ARefusalTakesBackWhatTheClientHadDoneAlready) {
  const std::string before = Belongings();
  const auto stranger = profile.CharacterManager().GetCharacterByProtoId("ashka");
  Bags().ShardInventoryData.SetItemStackCount("shard_ashka", 1000);
  ASSERT_TRUE(profile.PerformHeroRankUp(
      *stranger, [](const Json::Value&) { ADD_FAILURE(); }, Answer()));
  Data().SetName(" ");
  EXPECT_EQ(Answered()["error"].Text(), "There is not enough shard_ashka");
  EXPECT_TRUE(Until([&] { return UnderWay() == 0; }));
  EXPECT_EQ(Belongings(), before);
}

TEST_F(ActionsTest, WhoDoesNotLookForAnErrorHearsOfItAsAFailure) {
  const Profile::OnReply paid = [](const Json::Value&) { ADD_FAILURE(); };
  profile.DailyDripManager().PerformCollectDailyDrip(paid, Answer());
  EXPECT_EQ(Answered()["error"].Text(), "There is not enough to collect yet");
  profile.PerformHarvestPveNode("battle_1_1", "gate", "proto_map_campaign1_chapter1_normal", paid, Answer());
  EXPECT_EQ(Answered()["error"].Text(), "This node has not been won");
}

TEST_F(ActionsTest, WhatAPlayerTypesComesBackAsItWas) {
  const std::string typed = "a\\n \\\" \x01 \\";
  Do("UserController", "RenameUser", Json::Value::Object({{"name", typed}}));
  EXPECT_EQ(Data().Name, typed);
}

TEST_F(ActionsTest, LettersWaitUntilTheyAreClaimed) {
  const auto inbox = [this] {
    return Ask("SkyholmController/OnReturnToSkyholm", R"("limit": 10)")["messages"];
  };
  const auto claim = [this](const std::string& id) {
    return Ask("InboxController/ClaimMessage", R"("messageId": ")" + id + "\"")["errorCode"].AsInt();
  };
  const InboxMessage welcome(inbox()["welcome"]);
  ASSERT_TRUE(welcome.IsClaimableType() && welcome.HasRewards());
  EXPECT_EQ(Ask("InboxController/GetMessages", R"("limit": 1)")["messages"].Size(), 1);

  Ask("InboxController/SetMessageSeenStates", R"("messageStates": {"note": true, "none": true})");
  EXPECT_EQ(claim("welcome"), -1);
  EXPECT_EQ(Held("HeroPoints"), fortune + welcome.Rewards.at(0).Amount);
  Later(day + 600);
  for (const auto& [id, code] : {std::pair{"welcome", 1}, {"late", 2}, {"note", 5}})
    EXPECT_EQ(claim(id), code) << id;
  EXPECT_FALSE(inbox().Has("welcome"));
  EXPECT_TRUE(InboxMessage(inbox()["note"]).Seen);
}

// A player who has every hero.
class EveryHeroTest : public PlayerTest {
 protected:
  EveryHeroTest() : PlayerTest("heroes") {}
};

TEST_F(EveryHeroTest, AllOfThemLoadWhole) {
  const auto& owned = profile.CharacterManager().OwnedCharacters();
  ASSERT_EQ(owned.size(), characters.GetOwnableCharacterProtoIDs().size());
  for (const auto& hero : owned) {
    SCOPED_TRACE(hero->ProtoID());
    EXPECT_EQ(profile.CharacterManager().GetCharacterById(hero->ID()), hero);
    EXPECT_EQ(profile.CharacterManager().GetCharacterByShardName(hero->GetPrototype()->shardProtoId), hero);
    EXPECT_TRUE(hero->GetShardPrototype() && hero->GetCombatantPrototype() && hero->ViewEntry());
    EXPECT_FALSE(hero->Gear().empty() || hero->MoveList().empty());
    EXPECT_GT(hero->GetPower(), 0);
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
