#include "game/profile/SuperteamManager.h"

#include "tests/game/profile/Fixtures.h"

namespace {

using Ids = std::vector<std::string>;

class SuperteamsTest : public PlayerTest {
 protected:
  SuperteamsTest() { teams.UpdateLocalCopy(); }
  Ids FirstTeamOnTheServer() {
    Do("UserController", "UserInit");
    teams.UpdateLocalCopy();
    return teams.Superteams().at(0)->Heroes();
  }

  SuperteamManager& teams = profile.SuperteamManager();
};

TEST_F(SuperteamsTest, ChangesOutliveLoadsAndReachTheServerTogether) {
  const Ids heroes = teams.Superteams().at(0)->Heroes();
  teams.AddCharacterToSuperteam(0, 3, heroes[0]);
  teams.RemoveCharacterFromSuperteam(0, heroes[1]);
  for (const char* name : {"Early", "Late"}) {
    teams.ChangeSuperteamName(0, name);
    Do("UserController", "UserInit");
  }
  const Ids changed{"", "", heroes[2], heroes[0]};
  EXPECT_EQ(teams.Superteams().at(0)->Heroes(), changed);

  bool taken = false;
  teams.UpdateSuperteams([&] { taken = true; });
  EXPECT_TRUE(Until([&] { return taken; }));
  EXPECT_EQ(FirstTeamOnTheServer(), changed);
  EXPECT_EQ(teams.Superteams().at(0)->Name, "Late");
}

TEST_F(SuperteamsTest, ARefusalIsNoSuccess) {
  const Ids before = teams.Superteams().at(0)->Heroes();
  teams.AddCharacterToSuperteam(0, 3, "a stranger");
  teams.UpdateSuperteams([] { ADD_FAILURE() << "the fight would begin with another team"; });
  EXPECT_EQ(FirstTeamOnTheServer(), before);
}

TEST_F(SuperteamsTest, AScreenThatOpensBeforeTheAnswerStillHasTheChanges) {
  const Ids heroes = teams.Superteams().at(0)->Heroes();
  Do("UserController", "UserInit");  // now the profile's teams are not the same objects as the copy's
  teams.RemoveCharacterFromSuperteam(0, heroes[0]);
  teams.UpdateSuperteams();
  teams.UpdateLocalCopy();
  teams.UpdateSuperteams();
  EXPECT_EQ(FirstTeamOnTheServer().at(0), "");
}

TEST_F(ProfileTest, TeamsTellWhichOfThemCanFight) {
  texts.LoadFromRawJson(R"({"tf_superteam_defaultName": "Team {1}"})");
  config.superteamHealingDiscountPercent = 10;
  SuperteamManager& teams = profile.SuperteamManager();
  EXPECT_EQ(teams.GetUniqueSuperteamName(), "Team 1");
  EXPECT_EQ(teams.GetLastUsedOrFirstValidSuperteam({}), -1);

  Load(R"({"CharacterData": {"OwnedCharacters": [{"ID": "c1", "ProtoID": "ashka", "Rank": 1, "Level": 1}]},
           "SuperteamData": {"Teams": [{"Name": "Team 1", "Heroes": ["", ""]}, {"Heroes": ["gone"]},
                                       {"Name": "Team 2", "Heroes": ["c1", "", "gone", "lost"]}]}})");
  EXPECT_EQ(teams.GetValidSuperteamCount(), 0) << "no screen has asked for a copy";
  teams.UpdateLocalCopy();
  EXPECT_EQ(teams.GetValidSuperteamCount(), 2);
  EXPECT_EQ(teams.GetUniqueSuperteamName(), "Team 3");
  EXPECT_TRUE(teams.HasOneEmptySuperteam());
  EXPECT_TRUE(teams.IsCharacterInSuperteam("c1", 2));
  EXPECT_FALSE(teams.IsCharacterInSuperteam("c1", 3));
  EXPECT_FALSE(teams.IsCharacterInAnySuperteam("gone"));
  EXPECT_EQ(teams.GetHealDiscount(1), 0);
  EXPECT_FLOAT_EQ(teams.GetHealDiscount(2), 0.2f);

  const auto& owned = profile.CharacterManager().OwnedCharacters();
  teams.SetLastUsedSuperteamIndex(1);
  EXPECT_EQ(teams.GetLastUsedOrFirstValidSuperteam(owned), 1);
  teams.SetLastUsedSuperteamIndex(3);
  EXPECT_EQ(teams.GetLastUsedOrFirstValidSuperteam(owned), 2);

  config.superteamMaxHeroics = 3;
  teams.UpdateLocalCopy();
  EXPECT_EQ(teams.Superteams().at(2)->Heroes(), (Ids{"c1", "lost", "gone"})) << "nobody fights unseen";
}

}  // namespace
