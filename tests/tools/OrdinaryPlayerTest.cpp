#include "tools/days/OrdinaryPlayer.h"

#include "game/data/records/ScriptedBattlePrototype.h"
#include "tests/engine/Fixtures.h"
#include "tools/simulate/Simulator.h"

namespace {

struct OrdinaryPlayerTest : testing::TestWithParam<uint32_t> {};

// What tools/days prints as a table: the curve that the content is made for.
TEST_P(OrdinaryPlayerTest, ComesThroughTheStoryInAWeekOrTwo) {
  const BattleContent battles;
  OrdinaryPlayer player(battles, GetParam());

  const OrdinaryPlayer::Day first = player.PlayDay();
  EXPECT_TRUE(player.HasWon("battle_1_8")) << "the first sitting ends at " << player.LastBattle();
  EXPECT_EQ(std::lround(first.waited), 0) << "he ran out of energy";

  int32_t days = 1, lost = first.lost, fought = first.won + first.lost;
  for (; days < 12 && !player.HasFinishedTheStory(); ++days) {
    const OrdinaryPlayer::Day day = player.PlayDay();
    lost += day.lost;
    fought += day.won + day.lost;
    if (day.number != 7) continue;
    EXPECT_TRUE(player.ClosedRooms().empty()) << player.ClosedRooms().front() << " is still closed";
    EXPECT_TRUE(player.IsInAnAlliance());
  }
  EXPECT_TRUE(player.HasFinishedTheStory())
      << "after " << days << " days he stands at " << player.LastBattle();
  EXPECT_GE(days, 4) << "it is over too soon";
  EXPECT_GT(lost, 2) << "he hardly ever loses";
  EXPECT_LT(lost * 4, fought) << "he loses too often";
}
INSTANTIATE_TEST_SUITE_P(Seeds, OrdinaryPlayerTest, testing::Values(1u, 2u));

// Whoever has only watched so far loses, as the team's screen warns, and comes back with better heroes.
TEST(FourthBattleTest, BeatsHeroesWhoHaveLearnedNothing) {
  const BattleContent content;
  const int32_t wanted =
      content.Design().protoDB.GetPrototype<ScriptedBattlePrototype>("battle_1_4")->RecommendedPowerScore;
  for (const int32_t level : {1, 5}) {
    const Json::Value heroes = Json::Value::Array();
    for (const char* hero : {"brannoch", "ashka", "selwyn", "pell"})
      heroes.Append(Json::Value::Object({{"ID", hero}, {"ProtoID", hero}, {"Rank", 1}, {"Level", level}}));
    const auto battle = BattleInstance::CreateFakeBattleFromScriptedBattle(
        heroes, CharacterControllerType::PlayerAICharacterController,
        CharacterControllerType::AICharacterControllerV2, "battle_1_4", content.Design());
    const int64_t won = Simulator(content, battle->Save()).FightOnAllCores(1, 200).conquered;
    EXPECT_TRUE(level == 1 ? won < 50 : won > 180) << won << " of 200 at level " << level;
    EXPECT_EQ(battle->GetAttackersPower() < wanted, level == 1);
  }
}

}  // namespace
