#include "game/devtools/choreography/ChoreographyToolManager.h"

#include "engine/device/Preferences.h"
#include "engine/drawing/Animator.h"
#include "game/assets/AssetManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/combat/view/choreography/PerformancePlayerView.h"
#include "game/devtools/choreography/ChoreographyToolState.h"
#include "game/net/session/NetworkManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

using Tool = ChoreographyToolManager;

struct ChoreographyToolTest : FightTest {
  Tool& Open() {
    App().SwitchToState(ChoreographyToolState::StateKey);
    return AwaitStage();
  }
  Tool& AwaitStage() {
    Await("the tool", [] { return State() == ChoreographyToolState::StateKey && World::FindFirst<Tool>(); });
    const Ref<Tool> tool = World::FindFirst<Tool>();
    Await("the figures", [&] { return !tool->IsReloading(); });
    Settle();
    return *tool;
  }
  Ref<PerformancePlayerView> Player(const Tool& tool, int32_t index) {
    return tool.Performer(index)->Owner().Get<PerformancePlayerView>();
  }
};

TEST_F(ChoreographyToolTest, AMoveIsChosenPlayedPausedAndSteppedThrough) {
  Tool& tool = Open();
  Look("choreography");
  EXPECT_TRUE(App().GetNetworkManager().OfflineMode());
  const Ref<PerformancePlayerView> player = Player(tool, 0);
  Tap("First through");
  Await("the move", [&] { return player->IsPlaying(); });
  EXPECT_TRUE(tool.ChoreographyIsActive());
  Tap("Foot/Buttons/Play");
  const float stands = player->Ticker();
  Pass(1);
  EXPECT_EQ(player->Ticker(), stands) << "it is paused";
  KeepPicture("choreography-paused");
  Tap("Foot/Buttons/Step");
  EXPECT_GT(player->Ticker(), stands);
  EXPECT_LT(player->Ticker(), stands + 0.1f);
  const float stepped = player->Ticker();
  Tap("Foot/Buttons/Back");
  EXPECT_LT(player->Ticker(), stepped);
  Tap("Foot/Frames");
  EXPECT_NEAR(player->Ticker(), 25 / 30.0f, 0.1f) << "the middle of fifty frames";
  KeepPicture("choreography-middle");
  Tap("Foot/Buttons/Play");
  Await("the end", [&] { return !tool.ChoreographyIsActive(); });
  Tap("Foot/Buttons/Step");
  Await("the beginning", [&] { return player->IsPlaying(); });
  Pass(1);
  EXPECT_LT(player->Ticker(), 0.1f) << "one frame of it, from the beginning";
  Tap("Foot/Buttons/Play");
  Await("the end", [&] { return !tool.ChoreographyIsActive(); });

  Tap("Follow me");
  Await("the flight", [&] { return player->Ticker() > 1; });
  KeepPicture("choreography-cinematic");
  player->ForceUpdateToFrame(60);
  EXPECT_NEAR(player->Owner().GetInTree<Animator>()->Current().normalizedTime, 0.75f, 0.01f) << "60 of 80";
  Await("its end", [&] { return !tool.ChoreographyIsActive(); });
  KeepPicture("choreography-after");

  Tap("Tabs/Figures");
  KeepPicture("choreography-figures");
  Tap("Defenders/2/Card");
  Tap("Side/Figures/mire");
  AwaitStage();
  Tap("Defenders/2/Target");
  EXPECT_TRUE(tool.Performer(5));
  Tap("Tabs/Moves");
  Tap("Entrance");
  Await("the entrance", [&] { return Player(tool, 5)->IsPlaying(); });
  Tap("Tabs/Places");
  KeepPicture("choreography-places");
  Tap("Lanterns");
  Tool& there = AwaitStage();
  EXPECT_EQ(Scene::OpenName(), "ArenaLanterns");
  EXPECT_TRUE(there.Performer(5)) << "the device remembers who stands there";
  KeepPicture("choreography-lanterns");

  Tap("Tabs/Places");
  Tap("Locks");
  AwaitStage();
  KeepPicture("choreography-locks");

  Back();
  Await("the hub", [] { return Hub() != nullptr; });
  EXPECT_FALSE(App().GetNetworkManager().OfflineMode());
  EXPECT_FALSE(App().GetMusicManager().MusicEnabled());
  EXPECT_FALSE(World::FindFirst<Tool>());
  EXPECT_TRUE(Until(IsInHub));
}

TEST_F(ChoreographyToolTest, OnlyWhoStandsThereCanPlay) {
  Tool& tool = Open();
  EXPECT_EQ(tool.GetCombatantIDByIndex(4), "1.0-husk");
  EXPECT_EQ(tool.GetCombatantID(2, 1), "2.1");
  tool.SetAttackerID(1, "nobody_knows");
  tool.AttackerIsLegendary()[0] = true;
  tool.ReloadCharacters();
  AwaitStage();
  EXPECT_FALSE(tool.Performer(1));
  problems.clear();  // about the unknown character
  tool.SetAttackerID(1, "");

  ChoreographyTimeline wave;
  wave.characterAnimation.emplace_back().frames = 30;
  const auto plays = [&](int32_t actor, int32_t target) {
    tool.ActiveTargetIDs().fill(false);
    tool.ActiveTargetIDs()[target] = true;
    tool.SetActiveAttackerID(actor);
    tool.PlayChoreography(wave);
    return tool.ChoreographyIsActive();
  };
  EXPECT_FALSE(plays(1, 4));
  EXPECT_FALSE(plays(0, 5));
  EXPECT_TRUE(plays(4, 0));
  Pass(0.2f);
  EXPECT_TRUE(plays(0, 4)) << "one that is cut off does not end the next";
  Pass(0.2f);
  EXPECT_TRUE(tool.ChoreographyIsActive());
  Await("its end", [&] { return !tool.ChoreographyIsActive(); });
}

TEST_F(ChoreographyToolTest, AScenesPathIsRememberedByItsName) {
  ChoreographyToolState state;
  EXPECT_EQ(state.SceneID(), "ArenaTerrace");
  state.SetSceneID("Assets/Scenes/ArenaLocks.scene");
  EXPECT_EQ(state.SceneID(), "ArenaLocks");
  Preferences::SetString("choreoTool_attacker_scene", "Plain.scene");
  EXPECT_EQ(state.SceneID(), "Plain.scene");
}

TEST_F(ChoreographyToolTest, TheBotShowsFiguresInPlaces) {
  struct Program final : ISmokeStrategy {
    void ProgramTool(SmokeTool& bot) override {
      bot.BeginCommanding(SmokeTool::ExecutionType::SingleShot, SmokeTool::ErrorHandlingMode::Halt);
      bot.WaitForSkyholmLoad();
      bot.GoToChoreographyTool();
      bot.LoadScene("ArenaLocks", "Left");
      bot.LoadCharacter("odrun", true);
      bot.ProfileMove(0);
      bot.EndAndExecute();
    }
  } program;
  const Ref<SmokeTool> bot =
      &SmokeTool::AddSmokeToolToObjectUsingStrategy(App().CoroutineRunner().Owner(), program);
  Await("the bot", [&] { return bot->Result().has_value(); });
  EXPECT_EQ(*bot->Result(), SmokeTool::SmokeResult::Success);
  const Tool& tool = AwaitStage();
  EXPECT_EQ(Scene::OpenName(), "ArenaLocks");
  EXPECT_EQ(Stage().SelectedLayout()->Name(), "Left");
  EXPECT_EQ(tool.GetCombatantIDByIndex(4), "1.0-odrun");
  EXPECT_EQ(Model().GetCombatantInstance("0.0-odrun")->Rank(), 6);
  KeepPicture("choreography-bot");
}

}  // namespace
