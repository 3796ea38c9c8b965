#include "game/cellar/Files.h"
#include "tests/game/combat/Fixtures.h"

namespace {

class CharacterTest : public BattleTest {
 protected:
  CharacterInstance Character(const std::string& members = R"("Rank": 0)") {
    return {design, Json::Parser::Parse(R"({"ID": "a", "ProtoID": "hero", )" + members + "}")};
  }
};

TEST_F(CharacterTest, IsReadAndWritten) {
  Hero("hero");
  Load();
  const CharacterInstance plain = Character();
  EXPECT_FALSE(plain.IsUnlocked());
  EXPECT_EQ(plain.GetAIProfile(), "plain");
  EXPECT_TRUE(plain.Save().Item("Gear").IsNull());
  EXPECT_FALSE(plain.Save().Has("MoveUpgrades"));
  EXPECT_EQ(plain.Save().Item("StaminaMod").AsFloat(), 1);

  const CharacterInstance full = Character(
      R"("Level": 3, "XP": 5000000000, "Gear": {"ring": 2}, "TrainedAbilities": ["t"], "StrengthMod": 2,
         "StaminaMod": null, "MoveUpgrades": [{"MoveId": "m", "CommonLevel": 2}], "AIProfileOverride": "bold")");
  const CharacterInstance again(design, full.Save());
  EXPECT_EQ(again.Level(), 3);
  EXPECT_EQ(again.XP(), 5000000000);
  EXPECT_EQ(again.GetPieceOfGearLevel("ring"), 2);
  EXPECT_EQ(again.MoveUpgrades().at(0).CommonLevel, 2);
  EXPECT_EQ(again.GetAIProfile(), "bold");
  EXPECT_EQ(again.GetBaseStat(HeroStat::Strength), 20);
  EXPECT_EQ(again.GetBaseStat(HeroStat::Stamina), 100);
  EXPECT_TRUE(again.TrainedAbilities().empty());

  const CharacterInstance loose = Character(R"("Level": 10.0, "Gear": {"ring": "2"}, "StaminaMod": "much")");
  EXPECT_EQ(loose.Level(), 10);
  EXPECT_EQ(loose.GetPieceOfGearLevel("ring"), 2);
  EXPECT_EQ(loose.Save().Item("StaminaMod").AsFloat(), 1);
}

TEST_F(CharacterTest, GrowsByExperienceAndRank) {
  Hero("hero");
  Load();
  files[Files::heroStatsFile] = R"({"hero": [{"MaxLevel": 3}, {"MinLevel": 4, "MaxLevel": 9}]})";
  files[Files::heroLevelCost] = R"({"HeroLevel": [[0, 10], [10, 20], [30, 40], [70, 0]]})";
  progression.ReloadData(files.Loader());
  CharacterInstance hero = Character(R"("Level": 1)");
  hero.AddXP(15, 60);
  EXPECT_EQ(hero.Level(), 2);
  EXPECT_EQ(hero.GetXPPercent(5), 0.5f);
  hero.AddXP(-3, 60);
  EXPECT_EQ(hero.XP(), 5);
  hero.AddXP(15 + 40, 60);
  EXPECT_EQ(hero.Level(), 3);
  EXPECT_EQ(hero.XP(), 40) << "full, but not over";
  hero.AddXP(1, 60);
  EXPECT_EQ(hero.XP(), 0);
  EXPECT_TRUE(hero.RankUp());
  EXPECT_EQ(hero.Level(), 4);
  EXPECT_FALSE(hero.RankUp());
  EXPECT_EQ(hero.GetXPPercent(5), 0) << "the last level";
  CharacterInstance held = Character(R"("Level": 1)");
  held.AddXP(1000, 2);
  EXPECT_EQ(held.Level(), 2) << "no further than the player's own level allows";
}

// The server sets levels for one kind of move, or for all.
TEST_F(CharacterTest, EnemiesBringUpgradedMoves) {
  Hero("hero");
  for (const std::string type : {"Basic", "Heavy", "Super"})
    Move("hero", type, R"("AbilityType": ")" + type + "\"");
  Load();
  const CharacterInstance enemy = Character(
      R"("AllCommonLevel": 2, "SuperCommonLevel": 3, "HeavyCommonLevel": 0, "BasicLegendaryLevel": 1)");
  std::string levels;
  for (const auto& info : enemy.MoveUpgrades()) {
    levels += info.MoveId + std::to_string(info.CommonLevel) + std::to_string(info.AscensionLevel) + " ";
  }
  EXPECT_EQ(levels, "Basic21 Heavy20 Super30 ");
}

TEST_F(CharacterTest, PrestigeIsTheServersToSwitch) {
  Hero("hero");
  Load();
  files[Files::prestigeConfig] = R"({"maxPrestigeBonus": 10})";
  progression.ReloadData(files.Loader());
  const std::string prestiged = R"("PrestigeCount": 3)";
  EXPECT_EQ(Character(prestiged).PrestigeCount(), 0);
  EXPECT_EQ(Character(prestiged).GetBaseStat(HeroStat::Strength), 10);
  design.isPrestigeActive = [] { return true; };
  EXPECT_EQ(Character(prestiged).PrestigeCount(), 3);
  EXPECT_NEAR(Character(prestiged).GetBaseStat(HeroStat::Strength), 13, 0.001);
  EXPECT_EQ(Character(prestiged).GetBaseStat(HeroStat::HealMod), 1);
}

TEST_F(CharacterTest, StatsAddUpFromRankLevelGearAndTuning) {
  Hero("hero");
  Load();
  files[Files::heroStatsFile] = R"({"hero": [{"StrBase": 10, "StrMod": 2, "StaBase": 33.3, "HpMod": 3}]})";
  progression.ReloadData(files.Loader());
  protoDB.Teardown();
  problems.clear();
  protoDB.Open(Json::Parser::Parse(R"({"Gear": {
      "ring": {"RankData": [{"Stats": {"Strength": 1, "Stamina": 10}}]}, "belt": {"RankData": [{"Stats": {"Strength": 2}}]}}})"));
  const std::string tuned =
      R"("Level": 5, "StrengthMod": 2, "StaminaMod": 2, "Gear": {"ring": 1, "belt": 1, "hat": 0})";
  config.enableHPFix = false;
  const CharacterInstance enemy = Character(tuned);
  EXPECT_FLOAT_EQ(enemy.GetBaseStat(HeroStat::Strength, 0, 5, 1.2f), 48);
  EXPECT_EQ(enemy.GetStat(HeroStat::Strength), 43);
  EXPECT_EQ(enemy.GenerateCachedData()->GetStat(HeroStat::Strength), 86) << "tuned once more";
  EXPECT_EQ(enemy.MaxHP(), 199);
  EXPECT_EQ(enemy.GetStatAsInt(HeroStat::HP), 200);
  config.enableHPFix = true;
  EXPECT_EQ(enemy.MaxHP(), 129) << "with the gear, without the tuning";
  EXPECT_NEAR(enemy.GenerateCachedData()->GetBaseStat(HeroStat::HP), 259.8, 0.01);

  EXPECT_EQ(Character(R"("Gear": {"ring": 2, "hat": 1})").GetGearStat(HeroStat::Strength), 0);
  EXPECT_EQ(problems,
            (std::vector<std::string>{"Data Error: no gear rank data for gearProtoId: ring level: 2",
                                      "Data Error: no gear prototype for gear protoID: hat"}));
}

TEST_F(CharacterTest, TeamsKeepTheirPlaces) {
  const auto load = [](const std::string& heroes, int32_t index = -1) {
    SuperteamInstance team;
    team.Load(Json::Parser::Parse(R"({"Index": 6, "Heroes": )" + heroes + "}"), index);
    return team;
  };
  using Ids = std::vector<std::string>;
  SuperteamInstance team = load(R"(["a", "", "b"])", 2);
  EXPECT_EQ(team.Index, 2);
  EXPECT_EQ(team.Heroes(), (Ids{"a", "", "b"}));
  EXPECT_EQ(team.GetActiveCharacterCount(), 2);
  EXPECT_EQ(team.Save().Item("Heroes").Size(), 3);
  EXPECT_EQ(load(R"(["a", "a"])").Heroes(), (Ids{"", "a"}));
  EXPECT_EQ(load(R"(["a", "b", "c", "d", "e"])").Heroes().size(), 4);
  EXPECT_EQ(problems, Ids{"Attempt to add a character to superteam with invalid team position 4"});

  team.SetCharacters({"a", "", "b", "c"});
  EXPECT_EQ(team.Heroes(), (Ids{"a", "b", "c"}));
  team.AddCharacter("a", 2);
  EXPECT_EQ(team.Heroes(), (Ids{"c", "b", "a"}));
  team.RemoveCharacter("b");
  team.AddCharacter("d", 3);
  EXPECT_EQ(team.Heroes(), (Ids{"c", "", "a", "d"}));
  EXPECT_EQ(static_cast<int32_t>(team.GetRoleFlags("c", 0)), 5);
  EXPECT_EQ(static_cast<int32_t>(team.GetRoleFlags("a", 0)), 4);
}

}  // namespace
