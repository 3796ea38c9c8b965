// The player closes the game during a fight. The result is the same for every kind: a fight that had not
// begun costs nothing, one that had begun is lost, and after the last blow the player has won.
#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/arena/PvPMatchManager.h"
#include "game/cellar/Listening.h"
#include "game/profile/EscrowManager.h"
#include "game/profile/MapStateManager.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct EndedTest : FightTest {
  explicit EndedTest(const std::string& changes = "{}") : FightTest("rich", changes) {}

  static std::string Memory() { return Device::DataFolder() + "/preferences"; }
  // If given, restores what the device had stored at an earlier moment.
  void CloseAndStart(const std::optional<std::string>& memory = {}) {
    if (memory) WriteFile(Memory(), *memory);
    World::Reset();
    SystemPopups::Clear();
    Preferences::Reload();
    Boot();
    Settle();
    EscrowManager& escrow = App().GetEscrowManager();
    while (escrow.NumRefundables() > 0)
      escrow.ClaimRefund(escrow.FindNextRefundableEntryId(false), {}, true), Settle();
  }

  void StrikeTheLastBlow() {
    AwaitBattle();
    bool isOver = false;
    App().GetEventManager().OnNextEvent(ArenaManager::SimArenaFinishEvent.name,
                                        Action<>([&] { isOver = true; }), this);
    Win([&] { return isOver; });
  }

  // What the player has at first, and after the game was closed at four moments: after the last blow, after
  // the server has the result, on the way into the arena, and during the fight. Only the last one counts as a
  // defeat, and the player is told about it at home.
  std::vector<std::string> EndItEverywhere(const std::function<void()>& start,
                                           const std::function<std::string()>& have,
                                           const std::string& told) {
    std::vector<std::string> ends = {have()};
    start();
    StrikeTheLastBlow();
    CloseAndStart();
    ends.push_back(have());
    start();
    StrikeTheLastBlow();
    const std::string memory = ReadFile(Memory()).value();
    AwaitEnd();
    CloseAndStart(memory);
    ends.push_back(have());
    start();
    Await("the way to the arena", [] { return State().empty(); });
    CloseAndStart();
    ends.push_back(have());
    EXPECT_FALSE(Reads("They fought on without you"));
    const int32_t begun = server.Answered("StartEncounter");
    start();
    AwaitBattle();
    Await("the server to know of it", [&] { return server.Answered("StartEncounter") > begun; });
    CloseAndStart();
    EXPECT_TRUE(Says("They fought on without you") && Reads(told));
    KeepPicture("left-" + told.substr(0, 4));
    ends.push_back(have());
    CloseAndStart();
    EXPECT_FALSE(Reads("They fought on without you")) << "once";
    return ends;
  }
};

TEST_F(EndedTest, OnTheRoad) {
  const auto have = [this] {
    int32_t fought = -1;
    Listening heard;
    const Action<const OutpostManager::CoolDownData&> count(
        [&](const auto& today) { fought = today.DailyBattleFought; });
    heard.On(App().GetEventManager(), OutpostManager::CoolDownDataEventName, count);
    Outposts().GetCoolDownData("battle_1_1");
    Await("the counters", [&] { return fought >= 0; });
    Profile& player = App().GetProfile();
    return "energy " + std::to_string(player.GetCurrency(Currency::Energy)) + ", fought " +
           std::to_string(fought) + ", won " +
           std::to_string(player.MapStateManager().GetNumBattlesCompleted("battle_1_1"));
  };
  EXPECT_EQ(EndItEverywhere([this] { StartBattle("battle_1_1"); }, have, "What you paid for it is gone."),
            (std::vector<std::string>{"energy 60, fought 0, won 0", "energy 54, fought 1, won 1",
                                      "energy 48, fought 2, won 2", "energy 48, fought 2, won 2",
                                      "energy 42, fought 3, won 2"}));
}

TEST_F(EndedTest, InTheArena) {
  PvPMatchManager* arena = nullptr;
  int64_t trophies = 0;
  const auto ask = [&] {
    arena = &App().GetProfile().PvPMatchManager();
    arena->SetEventId("proto_pvpeventdata_default_weekly_tournament");
    arena->GetMatchData();
    Await("the opponents", [&] {
      return arena->MatchData() && !arena->MatchData()->matchList.empty() && !App().IsBusyConnecting();
    });
  };
  const auto start = [&] {
    ask();
    const auto open =
        std::ranges::find(arena->MatchData()->matchList, false, [](const auto& one) { return one->cleared; });
    if (!arena->StartMatchBattle(0, (*open)->battleInstance->ID)) throw std::runtime_error("no fight");
  };
  const auto have = [&] {
    ask();
    Profile& player = App().GetProfile();
    const int64_t now = player.ProfileData().GetCurrencyRaw(Currency::VictoryPoints),
                  before = std::exchange(trophies, now);
    return "stamina " + std::to_string(player.GetCurrency(Currency::Stamina)) +
           (now > before   ? ", more"
            : now < before ? ", fewer"
                           : ", as many") +
           " trophies, streak " + std::to_string(arena->MatchData()->streak);
  };
  EXPECT_EQ(EndItEverywhere(start, have, "Trophies lost: 5"),
            (std::vector<std::string>{
                "stamina 10, as many trophies, streak 0", "stamina 7, more trophies, streak 1",
                "stamina 4, more trophies, streak 2", "stamina 4, as many trophies, streak 2",
                "stamina 1, fewer trophies, streak 0"}));
}

TEST_F(EndedTest, AtTheLongTable) {
  SurvivalModeManager* run = nullptr;
  const auto have = [&] {
    run = &App().GetSurvivalModeManager();
    bool isThere = false;
    run->RefetchData([&] { isThere = true; });
    Await("the day", [&] { return isThere; });
    const auto hasFallen = [](const auto& hero) { return hero.second.IsDead(); };
    return "cleared " + std::to_string(run->NumNodesCleared) + ", fallen " +
           std::to_string(std::ranges::count_if(run->PlayerData.playersCharacterStatusData, hasFallen));
  };
  const auto start = [&] {
    for (const char* hero : {"brannoch", "ashka", "pell", "selwyn"})
      run->PlayerData.AddCharacterToTeamLocally(
          App().GetProfile().CharacterManager().GetCharacterByProtoId(hero)->ID(), -1);
    run->FlushTeam();
    run->StartBattle(run->NumNodesCleared, {});
  };
  EXPECT_EQ(EndItEverywhere(start, have, "These have fallen"),
            (std::vector<std::string>{"cleared 0, fallen 0", "cleared 1, fallen 0", "cleared 2, fallen 0",
                                      "cleared 2, fallen 0", "cleared 2, fallen 4"}));
}

struct EndedOverANewLevelTest : EndedTest {
  EndedOverANewLevelTest() : EndedTest(R"({"Level": 1, "Rewards": [{"Type": "XP", "Amount": 55}]})") {}
};

TEST_F(EndedOverANewLevelTest, ItIsCelebratedAtHome) {
  StartBattle("battle_1_1");
  StrikeTheLastBlow();
  CloseAndStart();
  Press(SystemPopups::Answer::Ok);  // the message that the victory has been counted
  EXPECT_TRUE(Says("A new level"));
  GoHome();
  CloseAndStart();
  EXPECT_FALSE(App().GetProfile().LevelUp) << "once";
}

struct EndedAfterTheStoryTest : EndedTest {
  EndedAfterTheStoryTest()
      : EndedTest(R"({"Won": 23, "Rank": 5, "HeroLevel": 40, "Level": 1,
                      "Rewards": [{"Type": "XP", "Amount": 55}]})") {}
};

TEST_F(EndedAfterTheStoryTest, TheSceneAtHomeComesBetweenTheNewsAndTheNewLevel) {
  const auto isOn = [] { return App().GetCutsceneManager().CurrentCutscene() != nullptr; };
  StartBattle("battle_3_8");
  StrikeTheLastBlow();
  CloseAndStart();
  EXPECT_FALSE(isOn());
  Press(SystemPopups::Answer::Ok);
  ASSERT_TRUE(Until(isOn));
  EXPECT_FALSE(Reads("A new level"));
  for (; isOn(); Pass(0.1f)) Input::Tap({640, 120});
  EXPECT_TRUE(Says("A new level"));
}

}  // namespace
