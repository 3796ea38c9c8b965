#include "tools/days/OrdinaryPlayer.h"

#include "game/data/records/ScriptedBattlePrototype.h"
#include "tests/engine/Fixtures.h"
#include "tools/simulate/Simulator.h"

namespace {

// Checks the progress that the content is designed for. tools/days prints it as a table. How often one player
// wins is partly luck, so two of them are added up.
TEST(OrdinaryPlayerTest, ComesThroughTheStoryInAWeekOrTwo) {
  const BattleContent battles;
  int32_t evenings = 0, lost = 0, fought = 0, threats = 0;
  for (const uint32_t seed : {2u, 3u}) {
    SCOPED_TRACE("Player " + std::to_string(seed));
    OrdinaryPlayer player(battles, seed);

    const OrdinaryPlayer::Day first = player.PlayDay();
    EXPECT_TRUE(player.HasWon("battle_1_8")) << "the first sitting ends at " << player.LastBattle();
    EXPECT_EQ(std::lround(first.waited), 0) << "he ran out of energy";
    lost += first.lost;
    fought += first.won + first.lost;

    int32_t days = 1;
    for (; days < 12 && !player.HasFinishedTheStory(); ++days) {
      const OrdinaryPlayer::Day day = player.PlayDay();
      lost += day.lost;
      fought += day.won + day.lost;
      threats += day.threats;
      if (day.number != 7) continue;
      EXPECT_TRUE(player.ClosedRooms().empty()) << player.ClosedRooms().front() << " is still closed";
      EXPECT_TRUE(player.IsInAnAlliance());
    }
    EXPECT_TRUE(player.HasFinishedTheStory())
        << "after " << days << " days he stands at " << player.LastBattle();
    EXPECT_GE(days, 4) << "it is over too soon";
    evenings += days - 1;
  }
  EXPECT_GT(lost, 4) << "they hardly ever lose";
  EXPECT_LT(lost * 4, fought) << "they lose too often";
  // Each evening ends at the long table, with four heroes against its eight threats.
  EXPECT_GT(threats, 4 * evenings) << "they are too strong for them";
  EXPECT_LT(threats, 8 * evenings) << "nothing is at stake there";
}

class FirstEveningTest : public testing::Test {
 protected:
  std::vector<const char*> team{"brannoch", "ashka", "selwyn", "pell"};  // the heroes of a new player

  // All heroes have the same level.
  Tally Fight(const std::string& id, int32_t level, bool byHand) const {
    const DesignData& design = _content.Design();
    const Json::Value heroes = Json::Value::Array();
    for (const char* hero : team) {
      const Json::Value gear = Json::Value::Object();
      for (const auto& piece : *design.progression.CharacterGearData().GetCharacterGear(hero))
        gear.SetItem(piece, 1);
      heroes.Append(Json::Value::Object(
          {{"ID", hero}, {"ProtoID", hero}, {"Rank", 1}, {"Level", level}, {"Gear", gear}}));
    }
    const auto battle = BattleInstance::CreateFakeBattleFromScriptedBattle(
        heroes, CharacterControllerType::PlayerAICharacterController,
        CharacterControllerType::AICharacterControllerV2, id, design);
    const int32_t wanted = design.protoDB.GetPrototype<ScriptedBattlePrototype>(id)->RecommendedPowerScore;
    EXPECT_EQ(battle->GetAttackersPower() < wanted, level == 1);
    return Simulator(_content, battle->Save(), byHand).FightOnAllCores(1, 200);
  }

 private:
  const BattleContent _content;
};

// Players who ignore the warning on the team's screen often lose on Auto, and come back with better heroes.
// Those who have read a little win anyway, but to bring all heroes home, they should fight by hand.
TEST_F(FirstEveningTest, TheFourthBattlePaysWhoeverReadsAndPlays) {
  EXPECT_LT(Fight("battle_1_4", 1, false).conquered, 160);
  const Tally watched = Fight("battle_1_4", 4, false), played = Fight("battle_1_4", 4, true);
  EXPECT_GT(watched.conquered, 180);
  EXPECT_GT(2 * played.stars[3], 3 * watched.stars[3]);
}

// Auto also attacks enemies who cannot be hurt. A player who looks at the screen does not.
TEST_F(FirstEveningTest, TheFifthBattleIsLostByWatchingAndWonByLooking) {
  EXPECT_LT(Fight("battle_1_5", 5, false).conquered, 70);
  EXPECT_GT(Fight("battle_1_5", 5, true).conquered, 170);
  team = {"pell", "ivorin", "runa", "garrick"};
  EXPECT_LT(Fight("battle_1_5", 30, false).mostTurns, 120) << "who heals well would strike at them for ever";
}

}  // namespace
