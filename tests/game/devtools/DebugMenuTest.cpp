// Uses the debug menu like a developer: by taps, with a server that was started with --debug.
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/menu/DebugScreenController.h"
#include "game/profile/MapStateManager.h"
#include "game/system/messages/MessageManager.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct DebugMenuTest : FightTest {
  explicit DebugMenuTest(bool isForTesters = true) {
    if (isForTesters) server.RestartWithDebugController();
  }

  static void Open() { Json::Create<DeveloperTool>("DebugMenu")->Start(App()); }
  static const auto& Heroes() { return App().GetProfile().CharacterManager().OwnedCharacters(); }
  static int64_t Sum(int32_t (CharacterInstance::*value)() const) {
    int64_t sum = 0;
    for (const auto& hero : Heroes()) sum += (hero.get()->*value)();
    return sum;
  }
};

TEST_F(DebugMenuTest, EveryPageCanBeRead) {
  Open();
  for (const char* page : {"Purse", "Company", "Battle", "Story", "Tools", "Displays", "System", "Facts"}) {
    Tap(std::string(page) + "Tab");
    Look(std::string("debug-") + page);
  }
  Back();
  EXPECT_FALSE(DebugScreenController::IsOpen());
  Look("debug-handle");
  Tap("DebugMenu");
  EXPECT_TRUE(DebugScreenController::IsOpen());
}

TEST_F(DebugMenuTest, EveryPresentArrives) {
  const auto has = [](const char* currency) {
    return [=] { return App().GetProfile().GetCurrency(currency); };
  };
  const auto wins = []() -> int64_t {
    const MapStateManager& maps = App().GetProfile().MapStateManager();
    return maps.GetNumBattlesCompleted("battle_1_8") + maps.GetNumBattlesCompleted("battle_lanternfair_1");
  };
  struct Present {
    const char *page, *button;
    std::function<int64_t()> amount;
  };
  const Present presents[] = {
      {"Purse", "GiveEssence", has("Matter")},
      {"Purse", "GiveTempus", has("Tempus")},
      {"Purse", "GivePveEnergy", has("Energy")},
      {"Purse", "GivePvpStamina", has("Stamina")},
      {"Purse", "GivePvpEssence", has("PvP")},
      {"Purse", "GiveAscensionPoints", has("AscensionPoints")},
      {"Purse", "GiveTachyra", has("Tachyra")},
      {"Purse", "GiveCurrency", has("HeroPoints")},
      {"Company", "UnlockCharacters", [] { return std::ssize(Heroes()); }},
      {"Company", "MaxCharactersRank", [] { return Sum(&CharacterInstance::Rank); }},
      {"Company", "MaxCharactersLevel", [] { return Sum(&CharacterInstance::Level); }},
      {"Company", "MaxCharactersGear", [] { return Sum(&CharacterInstance::GearLevel); }},
      {"Company", "MaxLevelCap", [] { return int64_t{App().GetProfile().ProfileData().Level}; }},
      {"Company", "UnlockOutposts", wins},
      {"Company", "AllBattlesComplete", wins},
  };
  Open();
  for (const Present& present : presents) {
    Tap(std::string(present.page) + "Tab");
    const int64_t before = present.amount();
    Tap(present.button);
    EXPECT_GT(present.amount(), before) << present.button;
  }
  Tap("LockOutposts");
  EXPECT_EQ(wins(), 0);
}

TEST_F(DebugMenuTest, FromEveryButtonTheWayLeadsHome) {
  const auto buttons = [] {
    std::set<std::string> names;
    for (const Ref<UIButton>& button :
         World::FindFirst<DebugScreenController>()->Owner().GetAllInTree<UIButton>())
      names.insert(button->Owner().Name());
    std::erase_if(names,
                  [](const std::string& name) { return name.ends_with("Tab") || name == "Exception"; });
    return names;
  };
  for (const char* page : {"Company", "Battle", "Displays", "System"}) {
    const std::string tab = std::string(page) + "Tab";
    Open();
    Tap(tab);
    for (const std::string& name : buttons()) {
      SCOPED_TRACE(tab + "/" + name);
      if (!DebugScreenController::IsOpen()) Open();
      Tap(tab);
      Tap(name);
      ASSERT_TRUE(Until(IsBooted) && Settle());
      ASSERT_EQ(problems, std::vector<std::string>());
    }
    GoHome();
  }
}

struct PlayersServerTest : DebugMenuTest {
  PlayersServerTest() : DebugMenuTest(false) {}
};

TEST_F(PlayersServerTest, GivesNothingAndTheMenuSaysWhy) {
  Open();
  Tap("PurseTab");
  Tap("GiveEssence");
  EXPECT_TRUE(
      Says("GiveSpecificCurrency: There is no controller \"DebugController\". Was the server started with "
           "--debug?"));
}

TEST_F(DebugMenuTest, TheTutorialEndsAndTheSystemAnswers) {
  Open();
  Tap("StoryTab");
  Tap("SkipFTUE");
  EXPECT_TRUE(Says("The tutorial is over"));
  EXPECT_TRUE(App().GetProfile().ProfileData().HasSeen("PrestigeFirstTime"));
  Tap("SeenFlags");
  Tap("SystemTab");
  const auto messages = [] { return std::ssize(App().GetProfile().MessageManager().Messages()); };
  const auto before = messages();
  Tap("TestMessage");
  EXPECT_EQ(messages(), before + 1);
  App().GetProfile().MessageManager().DeleteMessage(App().GetProfile().MessageManager().Messages()[0]->ID);
  Tap("TestMessage");
  EXPECT_EQ(messages(), before + 1) << "the server has forgotten the first one too";

  Tap("Exception");
  ASSERT_TRUE(Until([&] { return !problems.empty(); }));
  EXPECT_NE(problems.front().find("OMG EXCEPTION OH NOES"), std::string::npos);
  problems.clear();
  GoHome();

  Open();
  Tap("PushNotification");
  EXPECT_FALSE(DebugScreenController::IsOpen());
  EXPECT_FALSE(Screen::Named("Store").empty()) << "the notification leads there";
}

TEST_F(DebugMenuTest, TheLogTellsWhatThePlaceCosts) {
  Open();
  Tap("DisplaysTab");
  std::vector<std::string> told;
  const Action<const std::string&, const std::string&, LogKind> hear(
      [&](const std::string& text, const std::string&, LogKind) { told.push_back(text); });
  Log::Listen(hear);
  Tap("ProfileEnvironment");
  Tap("CharacterTextures");
  Log::Unlisten(hear);
  const auto isTold = [&](const std::string& start) {
    return std::ranges::any_of(told, [&](const std::string& text) { return text.starts_with(start); });
  };
  EXPECT_TRUE(isTold("Level Profile: Triangles: ") && isTold("Level Profile: Meshes (Draw Calls): "));
  EXPECT_TRUE(isTold("Character Profile: "));

  Tap("LocLabels");
  EXPECT_TRUE(LabelThatSays("hub_events_button") && !LabelThatSays("Events"));
  Tap("LocLabels");
  EXPECT_TRUE(LabelThatSays("Events"));
}

TEST_F(DebugMenuTest, ABattleFallsToTheMenu) {
  EnterBattle("battle_1_1");
  Open();
  Tap("BattleTab");
  for (const char* part : {"DamageUI", "SpeedBar", "TurnPointer", "PlayerView"}) Tap(part);
  Tap("ReplayIntroCam");
  Pass(1);
  Look("debug-battle-bare");
  Open();
  for (const char* part : {"DamageUI", "SpeedBar", "TurnPointer", "PlayerView"}) Tap(part);
  Tap("NukeCombatants");
  AwaitEnd();
  EXPECT_TRUE(Model().BattleResults()->Conquered);
}

TEST_F(DebugMenuTest, ASceneIsPlayedAndTheMenuComesBack) {
  Open();
  Tap("StoryTab");
  Tap("scene_setting_out");
  ASSERT_TRUE(Until([] { return App().GetCutsceneManager().CurrentCutscene() != nullptr; }));
  App().GetEventManager().QueueEvent(CutsceneManager::DismissCutsceneEventName);
  EXPECT_TRUE(Until([] { return DebugScreenController::IsOpen(); }));
}

}  // namespace
