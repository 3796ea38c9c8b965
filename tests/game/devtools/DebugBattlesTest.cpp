// Runs batches of real battles, and checks the tables that they write.
#include <sstream>

#include "engine/content/FileSet.h"
#include "engine/device/Preferences.h"
#include "game/combat/sim/BattleModel.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/battles/DebugBattleController.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct DebugBattlesTest : HubTest {
  DebugBattlesTest() : HubTest("ready") {}

  static DebugBattleController& Batch() { return DebugBattleController::Get(); }
  bool Finish() {
    return Until([] { return !Batch().IsRunning(); });
  }
  static std::vector<std::string> Lines() {
    std::istringstream text(ReadFile(Batch().GenerateResultFilePath()).value_or(""));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    return lines;
  }
};

TEST_F(DebugBattlesTest, ABatchLeavesALineForEachBattle) {
  EXPECT_EQ(Batch().GetEstimatedTimeRemaining(0, 50), 0);
  Batch().ScriptedBattle = "battle_1_2";
  Batch().PlayXtime = 3;
  bool told = false;
  Batch().StartTestBattle([&] { told = true; });
  ASSERT_TRUE(Until([] { return BattleModel::IsBattleHeadless(); }));
  EXPECT_FALSE(Preferences::Has(BattleModel::HeadlessBattleTogglePrefsKey)) << "it would outlive the game";
  ASSERT_TRUE(Finish());
  EXPECT_TRUE(told);
  EXPECT_EQ(Batch().Problem(), "");
  EXPECT_GT(Batch().GetAverageBattleLength(), 0);
  EXPECT_EQ(Batch().GetEstimatedTimeRemaining(3, 3), 0);

  const std::vector<std::string> lines = Lines();
  ASSERT_EQ(lines.size(), 5);
  EXPECT_EQ(lines[0], "\xEF\xBB\xBFResults for battle_1_2");
  for (size_t i = 1; i < lines.size(); ++i) EXPECT_EQ(std::ranges::count(lines[i], ','), 17) << lines[i];
  EXPECT_TRUE(lines[2].starts_with("1,3,0,")) << lines[2];
  EXPECT_NE(lines[2].find(",2,12,2,brannoch,"), std::string::npos) << lines[2];
  EXPECT_EQ(server.Answered("FinishBattle"), 0);
  EXPECT_FALSE(BattleModel::IsBattleHeadless()) << "the player's next battle has an arena again";
  GoHome();
}

TEST_F(DebugBattlesTest, AnotherTeamDefendsInOneWave) {
  Batch().DefenderTeamFilePath = std::string(DebugBattleController::TeamFolder) + "sparring_partners.txt";
  Batch().PlayXtime = 1;
  Batch().StartTestBattle({});
  ASSERT_TRUE(Finish());
  const std::vector<std::string> lines = Lines();
  ASSERT_EQ(lines.size(), 3) << Batch().Problem();
  EXPECT_EQ(lines[0],
            "\xEF\xBB\xBFResults for battle vs PvP Team: vesh (L:12 R:2 G:2) : runa (L:12 R:2 G:2) : garrick "
            "(L:12 R:2 G:2)");
  EXPECT_TRUE(lines[2].find(",3,") != std::string::npos) << lines[2];
}

TEST_F(DebugBattlesTest, TheScreenChoosesABattle) {
  Graphics::Open({});
  Graphics::Rest();
  Json::Create<DeveloperTool>("DebugBattles")->Start(App());
  Pass(0.2f);
  Look("battles");
  Tap("battle_1_1");
  Batch().PlayXtime = 2;
  Tap("Start");
  ASSERT_TRUE(Finish());
  Settle();
  Look("battles-done");
  EXPECT_EQ(Batch().CurrentBattleIndex(), 2);
}

}  // namespace
