#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"
#include "tools/pack/Data.h"

namespace {

namespace fs = std::filesystem;

struct Mistake {
  const char *file, *right, *wrong, *complaint;  // if `right` is empty, the file is new
};

// Puts mistakes into the game's own content, and runs the real tools on it.
class ContentToolsTest : public testing::Test {
 protected:
  ContentToolsTest() {
    fs::copy("content", folder.Path() + "/content", fs::copy_options::recursive);
    fs::copy(tools + "/package", folder.Path() + "/package", fs::copy_options::recursive);
    fs::copy("game", folder.Path() + "/game", fs::copy_options::recursive);
  }

  // Makes all mistakes at once, because each must also be found if there are others.
  void ExpectComplaints(const std::vector<Mistake>& mistakes) const {
    for (const Mistake& mistake : mistakes) Make(mistake);
    const std::string folders = " '" + folder.Path() + "/content' '" + folder.Path() + "/package' ";
    const std::string command = tools + "/pack" + folders + "> /dev/null && " + tools + "/check" + folders +
                                "server '" + folder.Path() + "/game'";
    EXPECT_NE(std::system(("(" + command + ") 2> '" + folder.Path() + "/said'").c_str()), 0);
    const std::string said = ReadFile(folder.Path() + "/said").value_or("");
    for (const Mistake& mistake : mistakes)
      EXPECT_NE(said.find(mistake.complaint), said.npos) << mistake.complaint << "\nis not in\n" << said;
  }

 private:
  void Make(const Mistake& mistake) const {
    const std::string path = folder.Path() + "/content/" + mistake.file;
    std::string text = ReadFile(path).value_or("");
    const size_t at = text.find(mistake.right);
    ASSERT_NE(at, text.npos) << mistake.file << " no longer has " << mistake.right;
    WriteFile(path, text.replace(at, std::strlen(mistake.right), mistake.wrong), 0644, false);
  }

  const TemporaryFolder folder;
  const std::string tools = fs::read_symlink("/proc/self/exe").parent_path();
};

TEST_F(ContentToolsTest, WhatCannotBePackedIsNamed) {
  ExpectComplaints({
      {"data/people/ashka.json", "\"Striker\"", "\"Dancer\"",
       "people/ashka.json: there is no class \"Dancer\""},
      {"data/Bonds.json", "[", "[]", "Bonds.json:2: End of file not found."},
      {"data/people/notes.json", "", "{}", "people/notes.json: there is no figures/notes.json"},
      {"figures/ashka.json", "\"manner\": \"spear\"", "\"manner\": \"hammer\"",
       "figures/ashka.json: there is no acts/hammer.json; there are acts/anybody.json, acts/bow.json"},
      {"figures/selwyn.json", "\"brim\": 1.25", "\"birm\": 1.25",
       "figures/selwyn.json: \"hat\" has no \"birm\"; there are bend, brim, color, glow, high"},
      {"figures/reeve.json", "\"orb\"", "\"rob\"",
       "figures/reeve.json: there is no style \"rob\"; there are ring, branch, orb"},
      {"lands/terraces.json", "[\"well\", 20, 6.5", "[\"well\", 20, 2",
       "lands/terraces.json: \"well\" hides a road or a node"},
      {"resources/Prefabs/UI/Zoo/Screens.json", "", "{\"PvPInfoPopup\": \"Cage\"}",
       "UI/Zoo/Screens.json: another folder has the key \"PvPInfoPopup\""},
  });
}

TEST_F(ContentToolsTest, MistakesInTheDataAreNamedWithTheirFileAndPlace) {
  ExpectComplaints({
      {"data/people/ashka.json", "\"gear_feather\"", "\"gear_fether\"", "there is no Gear \"gear_fether\""},
      {"data/chapters/1.json", "\"arena_terrace\"", "\"arena_terace\"",
       "chapters/1.json: arena: there is no Arena \"arena_terace\""},
      {"data/texts/people.json", "\"ashka_name\"", "\"ashka_nam\"",
       "people/ashka.json: Synergy/ashka/Name: there is no text \"ashka_name\""},
      {"data/people/ashka.json", "\"DamageCombatAbility\"", "\"Damage\"",
       "people/ashka.json: ashka_quick_step/Abilities/0: \"Damage\" is no CombatAbility"},
      {"data/records/arenas.json", "\"ArenaTerrace\"", "\"ArenaTerace\"",
       "there is no asset \"ArenaTerace\""},
      {"data/records/arenas.json", "\"EngagementRadius\": 2", "\"EngagementRadius\": \"far\"",
       "EngagementRadius: a whole number is expected"},
      {"data/records/loot.json", "\"RollCount\"", "\"Rolls\"", "LootTablePrototype has no field \"Rolls\""},
      {"data/records/arena.json", ", \"arenaType\": \"Blitz\"", "",
       "records/arena.json: PvPEventData/pvpevent_matinee: The tournament pvpevent_matinee has no arenaType"},
      {"data/records/events.json", "\"Dependencies\": []", "\"Dependencies\": [\"node2\"]",
       "records/events.json: Map/proto_map_lanternfair: node1 never opens"},
      {"data/records/synergies.json", "\"gatekeepers\"", "\"Gatekeepers\"",
       "Synergy/Gatekeepers: ids have no capital letters"},
      {"data/rules/company.json", "\"pell\"", "\"pel\"",
       "rules/company.json: OwnableCharacters/3: there is no Character \"pel\""},
      {"data/StoreOffers.json", "\"shard_vesh\"", "\"shard_vash\"", "there is no Shard \"shard_vash\""},
      {"data/UISounds.json", "\"sound_tap\"", "\"sound_tip\"",
       "UISounds.json: Default/AssetName: there is no sound \"sound_tip\""},
      {"data/records/arenas.json", "\"RegionName\": \"arena_name\", ", "",
       "RegionName: Null Value at \"RegionName\""},
      {"data/FTUE.json", "\"AnchorPoint\": \"Bottom\"", "\"AnchorPoint\": \"Botom\"",
       "FTUE.json: 7/AnchorPoint: a name of PivotPoint is expected: TopLeft, "},
      {"server/InlinePrices.json", "\"Tempus\"", "\"Tempos\"", "0/Currency: there is no currency \"Tempos\""},
  });
}

TEST_F(ContentToolsTest, MistakesInTablesAndMovesAreNamed) {
  ExpectComplaints({
      {"data/Costs.json", "{\"Energy\": 6}", "{\"Enrgy\": 6}",
       "Costs.json: pve_start_battle/Enrgy: there is no currency \"Enrgy\""},
      {"data/Costs.json", "\"Energy\": 10", "\"Energy\": 10.0", "Energy: a whole number is expected"},
      {"data/StoreOffers.json", "{\"Tempus\"", "{\"Tempos\"", "costs/Tempos: there is no currency"},
      {"data/StoreOffers.json", "\"offer_gold\"", "\"offer_feast\"", "there are two \"offer_feast\""},
      {"data/records/arena.json", "\"Blitz\"", "\"Snow\"",
       "there is no text \"tf_mappvp_topbar_title_Snow\""},
      {"data/CurrencyRecharge.json", "\"Stamina\"", "\"Stamna\"", "there is no currency \"Stamna\""},
      {"data/DailyDrip.json", "\"HeroPoints\"", "\"Gold\"", "there is no currency \"Gold\""},
      {"data/records/missions.json", "\"battle_1_8\"}", "\"battle_1_80\"}",
       "there is no ScriptedBattle \"battle_1_80\""},
      {"data/records/missions.json", "\"HeroLevelUp\"", "\"HeroLevelsUp\"",
       "the server counts no \"HeroLevelsUp\""},
      {"data/SurvivalModeRewardTiers.json", "[\"coins\"", "[\"coin\"", "there is no bucket \"coin\""},
      {"server/DailySpin.json", "\"xpitem_page\"", "\"xpitem_nix\"", "DailySpin.json: rewards/"},
      {"server/TalentPoints.json", "\"Legend\": 4", "\"Legend\": 3",
       "the golden steps of brannoch need more than the 9 points that a hero can get"},
      {"data/rules/ranks.json", "\"proto_currency_ascensionpoints\"", "\"proto_currency_heropoints\"",
       "AscensionPoints, which is good for nothing"},
      {"server/Letters.json", "\"letter_take\"", "\"letter_nix\"", "there is no text \"letter_nix\""},
      {"server/Letters.json", "\"xpitem_page\"", "\"xpitem_nix\"", "Letters.json: welcome/message/rewards/"},
      {"streaming/GlobalConfig.txt", "\"inbox_go\"", "\"inbox_nix\"", "there is no text \"inbox_nix\""},
      {"data/AllianceConfig.json", "{\"Tempus\": 50}", "{\"Tempus\": 50, \"HeroPoints\": 9}",
       "allianceCreationCost: the game can show only one currency"},
      {"data/AllianceConfig.json", "\"emblem_lantern\"", "\"\"", "there is no alliance emblem"},
      {"streaming/GlobalConfig.txt", "\"proto_loottable_store_premiumhc_001\"", "\"offer_brown\"",
       "does not fit the FirstIsFree of offer_brown"},
      {"data/records/events.json", "\"Level\": 6,", "\"Level\": 6.0,", "/Level: a whole number is expected"},
      {"data/LoadingScreens.json", "\"loading_default_1\"", "\"loading_nix\"",
       "there is no text \"loading_nix\""},
      {"data/rules/upgrades.json", "\"Matter\"", "\"HeroPoints\"", "Matter, which is good for nothing"},
      {"data/records/missions.json", "room=heroes", "room=MapRoom",
       "there is no place for the link \"vorsk://skyholm?room=MapRoom"},
      {"data/Moves.json", "[", R"([{"Id": "a", "ExecutionType": "Selected", "Requirements": [
           {"Type": "GearRequirement", "GearId": "nope"}, {"Type": "SynergyRequirement", "Synergy": "nope"},
           {"Type": "CharacterTagRequirement", "Tag": "Nope", "TargetType": "99"}]},)",
       "Moves.json: a: a move that can be chosen has an ability"},
      {"data/Moves.json", "", "", "a/Requirements/0/GearId: there is no Gear \"nope\""},
      {"data/Moves.json", "", "", "a/Requirements/1/Synergy: there is no synergy \"nope\""},
      {"data/Moves.json", "", "", "a/Requirements/2/Tag: there is no character with the tag \"Nope\""},
      {"data/Moves.json", "", "", "a/Requirements/2/TargetType: a name is expected, not \"99\""},
      {"data/Moves.json", "\"TargetSelf\"", "\"None\"", "TargetType: this aims at nobody"},
      {"data/people/pell.json", "\"AbilityType\": \"Basic\", ", "",
       "people/pell.json: pell_lantern_flash: a move that can be chosen has an AbilityType"},
      {"data/people/thessaly.json", "\"Turns\": 2", "\"Turns\": 0", "its effect lasts for one turn at least"},
      {"data/rules/company.json", "\"pell\"", "\"pell\", \"skirl\"",
       "people/skirl.json: a hero has at least 3 moves"},
      {"data/records/missions.json", "\"RewardType1\": \"Currency\"", "\"RewardType1\": \"Curency\"",
       "there is no type of reward \"Curency\""},
  });
}

// All of these files can be read, but players would notice the mistakes.
TEST_F(ContentToolsTest, NumbersSettingsAndTheTutorialAreHeldToWhatTheyMean) {
  ExpectComplaints({
      {"data/records/missions.json", "\"count\": 3", "\"count\": 0", "goals/0/count: at least 1 is expected"},
      {"data/records/missions.json", "\"category\": \"Daily\"", "\"category\": \"Dayly\"",
       "there is no mission category \"Dayly\""},
      {"data/records/missions.json", "\"previousMission\": \"mission_story_1_a\"",
       "\"previousMission\": \"mission_story_1_b\"", "it waits for itself, and never comes"},
      {"data/records/loot.json", "\"weight\": 1, \"amount\": 150", "\"amount\": 150",
       "LootTable/loot_road/itemsAndWeights/0/weight: at least 1 is expected"},
      {"data/records/loot.json", "[\"loot_league_1_shards\"]", "[\"loot_league_1\"]",
       "LootTable/loot_league_1: its AdditionalRolls lead back to it"},
      {"data/HeroLevelCost.json", "[5, 62,", "[5, 2,", "a new level takes something away"},
      {"data/chapters/1.json", "\"room\": \"Right\"", "\"room\": \"Rigt\"",
       "its arena has no vista \"Rigt\""},
      {"data/chapters/1.json", "\"ending\"", "\"endng\"", "battles/7/endng: nobody reads this"},
      {"data/people/pell.json", "\"act\": \"Move2\", \"says\"", "\"act\": \"Wave\", \"say\"",
       "arrival/act: there is no gesture \"Wave\""},
      {"data/people/pell.json", "", "", "arrival/says: Null Value"},
      {"data/people/ysolde.json", "\"arrival\"", "\"arival\"", "can be won, and has no \"arrival\""},
      {"data/people/ashka.json", "\"Stamina\": 88", "\"Stamina\": 0", "StaBase: at least 1 is expected"},
      {"data/UnlockableObjects.json", "\"MissionsRoom\"", "\"MissionRoom\"",
       "there is no room \"MissionRoom\""},
      {"data/FTUE.json", "\"FirstMapPvEView\"", "\"FirstMapView\"", "there is no trigger \"FirstMapView\""},
      {"data/FTUE.json", "\"Highlight\": \"MapFight\"", "\"Highlight\": \"Fight\"",
       "there is no place to point at \"Fight\""},
      {"data/FTUE.json", "\"RequiredSeenFlag\": \"FTUE_FirstVictory\"",
       "\"RequiredSeenFlag\": \"FTUE_Victory\"", "there is no flag \"FTUE_Victory\""},
      {"data/texts/store.json", "for {3}.", "for {6}.",
       "nothing fills the {6} of the text \"tf_insufficient_energy_prompt_body\""},
      {"data/texts/heroes.json", "Your own level {level} opens", "Your own level {levl} opens",
       "nothing fills the {levl} of the text \"hero_next_own_level\""},
      {"data/DailyDrip.json", "\"baseFillRatePerHour\": 40", "\"baseFillRatePerHour\": 0",
       "a number from 1 is expected"},
      {"server/Letters.json", "\"days\"", "\"day\"", "day: nobody reads this"},
      {"server/DailySpin.json", "\"rewards\": [",
       "\"rewards\": [{\"ID\": \"xpitem_page\", \"Type\": \"XPItem\", \"Amount\": 1},",
       "DailySpin.json: the wheel has 12 sectors"},
      {"server/RuntimeVars.json", "\"[]\"", "\"none\"", "RuntimeVars.json: GDPR_COUNTRIES: "},
      {"streaming/GlobalConfig.txt", "\"enableHPFix\"", "\"enableHpFix\"", "has no field \"enableHpFix\""},
      {"streaming/GlobalConfig.txt", "\"freePvELimit\": 0", "\"freePvELimit\": \"none\"",
       "freePvELimit: a whole number is expected"},
      {"streaming/GlobalConfig.txt", "\"DamageTypeB\": \"strong\", ", "",
       "severity/DamageTypeB: one of the matchupBonuses is expected"},
      {"streaming/GlobalConfig.txt", "{\"Store\": {}}", "{\"Shop\": {}}", "there is no ShopBadgeInput"},
      {"resources/Data/GamePhases.json", "PhaseUserAuth", "PhaseUserAut",
       "there is no boot phase \"PhaseUserAut\""},
  });
}

// Things that would never happen, would cost nothing, or would look wrong.
TEST_F(ContentToolsTest, NothingIsPromisedThatNobodyCouldMeet) {
  ExpectComplaints({
      {"data/UnlockableObjects.json", "\"UnlockLevel\": 9", "\"UnlockLevel\": 99",
       "there is no player level \"99\""},
      {"data/records/missions.json", "\"count\": 12, \"eventID\": \"HeroOwned\"",
       "\"count\": 120, \"eventID\": \"HeroOwned\"", "goals/0: nobody comes further than"},
      {"data/records/missions.json", "\"goals\": [{\"count\": 3, \"eventID\": \"BattleWon\"}]",
       "\"goals\": [], \"startDate\": 2, \"endDate\": 1", "mission_daily_battles/goals: Null Value"},
      {"data/records/missions.json", "", "", "mission_daily_battles: it ends before it begins"},
      {"data/AndroidAchievements.json", "\"battle_1_1\"", "\"battle_1_11\"",
       "there is no ScriptedBattle \"battle_1_11\""},
      {"data/BattleSpecialConditions.json", "\"Value\": 3", "\"Value\": 9", "Value: 1 to 4 is expected"},
      {"data/people/ashka.json", "\"StatModifier\": \"AtkMod\", \"StatValue\": 100",
       "\"StatModifier\": \"AtkMod\"", "ashka_quick_step/Abilities/0/StatValue: at least 1 is expected"},
      {"data/people/ashka.json", "\"Cooldown\": 2", "\"Cooldown\": -2", "Cooldown: at least 0 is expected"},
      {"data/people/thessaly.json", "\"ExecutionChance\": 35", "\"ExecutionChance\": 350",
       "ExecutionChance: 0 to 100 is expected"},
      {"data/chapters/1.json", "\"at\": [42, 6]", "\"at\": [31, -2]", "node8 covers node7"},
      {"data/chapters/1.json", "\"boss\": \"husk\"", "\"boss\": \"korrag\"",
       "battles/3: korrag is announced, and is in no wave"},
      {"data/chapters/2.json", "\"level\": 10", "\"level\": 9", "battle_2_2: it asks for a power of"},
      {"data/cutscenes/setting_out.json", "EmoteShrug", "EmoteShrg", "there is no gesture \"EmoteShrg\""},
      {"data/texts/people.json", "\"ashka_name\": \"Ashka\"", "\"ashka_name\": \"\"",
       "ashka_name: it says nothing"},
      {"resources/A.layout.json", "", R"({"components": [{"class": "Sprite", "size": "36"}]})",
       "A:Sprite.size: a size is two numbers"},
  });
}

TEST_F(ContentToolsTest, MistakesInLayoutsAndCodeAreNamedWithTheirFileAndPlace) {
  ExpectComplaints({
      {"resources/A.layout.json", "", R"({"children": [{"name": "B", "components": ["Labl"]}]})",
       "resources/A.layout.json: A/B: there is no class \"Labl\""},
      {"resources/Scenes/C.json", "", R"({"components": [{"class": "Label", "txt": ""}]})",
       "Scenes/C.json: C: Label has no field \"txt\""},
      {"assets/D/D.layout.json", "", R"({"components": [{"class": "Label", "text": "no_such"}]})",
       "assets/D/D.layout.json: D: there is no text \"no_such\""},
      {"assets/D/E.layout.json", "", R"({"components": [{"class": "Sprite", "sprite": "nosuch"}]})",
       "E.layout.json: E: there is no sprite \"nosuch\""},
      {"resources/F.layout.json", "",
       R"({"components": [{"class": "UIButton", "onClick": [{"on": ":UIButton", "do": "Fly"}]}]})",
       "F:UIButton.onClick: UIButton has no operation \"Fly\""},
      {"resources/G.layout.json", "", R"({"childs": []})", "G: an object has no \"childs\""},
      {"resources/H.layout.json", "", R"({"children": [{"use": "H"}]})",
       "H.layout.json: The resource H needs itself"},
      {"resources/I.layout.json", "", R"({"use": "Effects/IconFlash"})",  // its bundle may not be loaded yet
       "I.layout.json: I: there is no layout \"Effects/IconFlash\" to use"},
      {"resources/J.layout.json", "",
       R"({"components": [{"class": "GenericPrefabLoader", "prefabName": "Nix"}]})",
       "J:GenericPrefabLoader.prefabName: there is no asset \"Nix\""},
      {"resources/K.layout.json", "", R"({"components": [{"class": "UIButtonSound", "ClickSound": "Boom"}]})",
       "K:UIButtonSound.ClickSound: a name of Sound is expected"},
      {"assets/D/L.material.json", "", R"({"shader": "Nix"})", "assets/D/L.material.json: "},
      {"resources/P.layout.json", "", R"({"components": [{"class": "Label", "text": "tf_okay"}]})",
       "P.layout.json: P: players read the id"},
      {"resources/Prefabs/UI/New/Screens.json", "", R"({"new": "Nix"})",
       "New/Screens.json: new: there is no layout \"Nix\""},
      {"../game/M.cpp", "", "// \"tf_remark\"\nShow(\"a \\\" b\", \"tf_nix\");",
       "game/M.cpp:2: there is no text \"tf_nix\""},
      {"../game/N.cpp", "", "T(\"tf_nix_\" + name);", "N.cpp:1: no text begins with \"tf_nix_\""},
      {"../game/O.h", "", "UISoundManager::Play(\"Boom\");", "O.h:1: there is no UI sound \"Boom\""},
  });
}

TEST(DataText, ReadsBackAsItWasWritten) {
  const std::string table = R"({"a\"b":[1,1.0,0.25,1E-05,null,true],"path":"C:\\new\u000a"})";
  EXPECT_EQ(DataText(Json::Parser::Parse(table)), table);
}

}  // namespace
