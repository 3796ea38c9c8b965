#include "engine/drawing/Renderer.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/profile/RemoteProfile.h"
#include "game/teams/SuperteamDragDropHero.h"
#include "game/teams/SuperteamHeroNameController.h"
#include "game/teams/SuperteamUI2Controller.h"
#include "game/teams/room/SuperteamLayout.h"
#include "game/teams/room/SuperteamSkyholmRoom.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/Parser.h"
#include "tests/game/teams/Fixtures.h"

namespace {

// Nine heroes. Brannoch, Ashka, Selwyn and Pell are the first team.
class AssemblyTest : public TeamsTest {
 protected:
  AssemblyTest() : TeamsTest("rich", R"({"Heroes": 9, "Rank": 3, "HeroLevel": 20, "Won": 16})") {}

  void Open() {
    Tap("Teams");
    ASSERT_TRUE(World::FindFirst<SuperteamUI2Controller>());
    ASSERT_TRUE(Until([] { return !World::FindFirst<CharacterSpawner>()->IsLoading(); }));
  }
  static Ref<SuperteamSkyholmRoom> Room() {
    return As<SuperteamSkyholmRoom>(Hub()->GetRoom(SuperteamSkyholmRoom::RoomName));
  }
  // The heroes who are seen in the room, by place.
  Names Standing() {
    EXPECT_TRUE(Until([] { return !World::FindFirst<CharacterSpawner>()->IsLoading(); }));
    Names names;
    for (int32_t place = 0; place < SuperteamLayoutPositions::NumPositions; ++place) {
      const auto node = Room()->ActivePositions()->GetNode(place);
      const auto isThere = [&](const auto& hero) {
        return World::FindFirst<CharacterSpawner>()->NodeHasSpecificCharacter(node, hero->ProtoID()) &&
               node->Owner().GetInTree<SkinnedRenderer>()->Enabled();
      };
      const auto& heroes = Player().CharacterManager().OwnedCharacters();
      const auto hero = std::ranges::find_if(heroes, isThere);
      names.push_back(hero == heroes.end() ? "" : (*hero)->ProtoID());
    }
    return names;
  }
  void Carry(const std::string& card, const std::string& to) {
    const Vec2 from = Reach(card), target = Reach(to);
    constexpr int steps = 10;
    Input::Add({InputEvent::Kind::FingerDown, 0, from});
    for (int step = 1; step <= steps; ++step) {
      Pass(0.02f);
      Input::Add(
          {InputEvent::Kind::FingerMove, 0, from + (target - from) * (static_cast<float>(step) / steps)});
    }
    Pass(0.02f);
    KeepPicture("teams-carried-" + to);
    Input::Add({InputEvent::Kind::FingerUp, 0, target});
    EXPECT_TRUE(Settle());
  }
};

TEST_F(AssemblyTest, ATeamIsPutTogetherByTapsAndStandsInItsRoom) {
  Open();
  EXPECT_EQ(Standing(), Team());
  EXPECT_EQ(Room()->ActivePositions()->LayoutHash(), 0x1112) << "Brannoch is large";
  Look("teams");

  Tap("Place1");
  Tap("Place2");
  EXPECT_EQ(Team(), (Names{"", "", "selwyn", "pell"}));
  Tap("Heroes/odrun");
  Tap("Heroes/brannoch");
  Tap("Heroes/runa");  // one hero too many
  EXPECT_TRUE(Until([] { return Reads("The team is full"); }));
  EXPECT_EQ(Team(), (Names{"odrun", "brannoch", "selwyn", "pell"}));
  EXPECT_EQ(Standing(), Team());
  EXPECT_EQ(Room()->ActivePositions()->LayoutHash(), 0x1122);
  Look("teams-large");

  Tap("Previous");
  EXPECT_TRUE(Reads("Team 6"));
  EXPECT_EQ(Standing(), (Names{"", "", "", ""}));
  Tap("Stats");
  Look("teams-empty");
  Tap("Tabs/team3");
  Tap("Heroes/pell");
  Back();
  EXPECT_TRUE(Until(IsInHub));
  EXPECT_EQ(TeamOnTheServer(0), (Names{"odrun", "brannoch", "selwyn", "pell"}));
  EXPECT_EQ(TeamOnTheServer(2), (Names{"pell", "", "", ""}));
}

TEST_F(AssemblyTest, WhoWasTakenOutStaysOutHoweverTheGameIsLeft) {
  int32_t place = 0;
  Names left;
  Cross({.open = [&] { Open(); },
         .change =
             [&] {
               Tap("Place" + std::to_string(++place));
               left = Team();
             },
         .kept = [&] { EXPECT_EQ(TeamOnTheServer(), left); }});
  Open();
  Tap("Place3");
  ComeTo(ServerTime::Now + 5);
  EXPECT_TRUE(Settle());
  World::Reset();  // the game is killed
  SystemPopups::Clear();
  Boot();
  ASSERT_TRUE(Settle());
  EXPECT_EQ(TeamOnTheServer(), (Names{"", "", "", "pell"}));

  Open();
  const Vec2 last = Reach("Place4");
  PutAway(180);
  server.SetSilent(true);
  Input::Tap(last);
  Pass(0.3f);
  server.SetSilent(false);
  EXPECT_TRUE(Until([] { return !IsBooted(); }) && Until(IsInHub));
  EXPECT_EQ(TeamOnTheServer(), (Names{"", "", "", ""})) << "the restart after a long pause came first";
}

TEST_F(AssemblyTest, HeroesAreCarriedToTheirPlaces) {
  Open();
  Carry("Heroes/runa", "Place2");
  EXPECT_EQ(Team(), (Names{"brannoch", "runa", "selwyn", "pell"}));
  EXPECT_EQ(std::ranges::count(Offered(), "ashka"), 1);
  Carry("Heroes/ashka", "Bonds");
  EXPECT_EQ(Team().at(1), "runa");
  EXPECT_EQ(std::ranges::count(Offered(), "ashka"), 1);
  EXPECT_FALSE(World::FindFirst<SuperteamDragDropHero>()->IsDragging());

  // A hero of the team can change places, or leave.
  const auto screen = World::FindFirst<SuperteamUI2Controller>();
  const std::string runa = Player().CharacterManager().GetCharacterByProtoId("runa")->ID();
  screen->OnDropHeroOn(runa, Screen::Named("Place1").at(0));
  EXPECT_EQ(Team(), (Names{"runa", "brannoch", "selwyn", "pell"}));
  screen->OnDropHeroOn(runa, nullptr);
  EXPECT_EQ(Team(), (Names{"", "brannoch", "selwyn", "pell"}));
}

TEST_F(AssemblyTest, AnUprightWindowShowsTheWholeTeam) {
  const auto isWhole = [] {
    const auto isInReach = [](int32_t place) {
      return Screen::Obstacle(*Screen::Named("Place" + std::to_string(place)).at(0)).empty();
    };
    return isInReach(1) && isInReach(2) && isInReach(3) && isInReach(4);
  };
  Graphics::SetSize(720, 1280);
  Open();
  EXPECT_TRUE(isWhole());
  Graphics::SetSize(1280, 720);
  Pass(0.5f);
  EXPECT_TRUE(isWhole());
  Graphics::SetSize(405, 720);
  Pass(0.5f);
  EXPECT_TRUE(isWhole()) << "made narrow while it is open";
}

TEST_F(AssemblyTest, ATeamIsNamed) {
  Open();
  Tap("Anchor (Center)/Name");
  Input::Add({.kind = InputEvent::Kind::Text, .text = "The Company of the Gate"});
  Pass(0.2f);
  KeepPicture("teams-rename");
  Input::Press(Key::Enter);
  EXPECT_TRUE(Settle());
  EXPECT_TRUE(Reads("The Company of t") && !Reads("The Company of th"));
  Tap("Anchor (Center)/Name");
  Input::Add({.kind = InputEvent::Kind::Text, .text = "Nonsense"});
  Pass(0.2f);
  Back();
  EXPECT_TRUE(Settle() && Reads("The Company of t")) << "the back key ends the typing";
  Tap("Anchor (Center)/Name");
  Input::Add({.kind = InputEvent::Kind::Text, .text = "The Wilds"});
  Pass(0.2f);
  Tap("Tabs/team2");
  EXPECT_TRUE(Reads("Team 2"));
  for (const auto& [typed, shown] : {std::pair(" \u3164", "Team 2"), {"Room {2}", "Room {2}"}}) {
    Tap("Anchor (Center)/Name");
    Input::Type(typed);
    Pass(0.2f);
    Input::Press(Key::Enter);
    EXPECT_TRUE(Settle() && Reads(shown));
  }
  GoHome();
  Player().SuperteamManager().Reset();
  LoadThePlayerAnew();
  Player().SuperteamManager().UpdateLocalCopy();
  EXPECT_EQ(TeamScreens::NameOf(Player(), 0), "The Wilds") << "typed until another team was chosen";
}

TEST_F(AssemblyTest, WhatWasRefusedOnceOrHalfTypedIsKeptToo) {
  const auto type = [&](const char* name) {
    Tap("Anchor (Center)/Name");
    Input::Add({.kind = InputEvent::Kind::Text, .text = name});
    Pass(0.2f);
  };
  const Names left = {"", "ashka", "selwyn", "pell"};
  Open();
  Tap("Place1");
  server.Refuse("UpdateSuperteams");
  ComeTo(ServerTime::Now + 5);
  EXPECT_TRUE(Settle());
  server.Refuse("");
  type("The Wilds");
  CloseAndStartAgain();
  EXPECT_EQ(TeamOnTheServer(), left);
  EXPECT_EQ(TeamScreens::NameOf(Player(), 0), "The Wilds");

  Open();
  type("Nonsense");
  App().Relaunch();  // as after an error, when the typed name is not saved
  EXPECT_TRUE(Until(IsInHub));
  GoHome();
  Open();
  EXPECT_EQ(Team(), left);
}

TEST_F(AssemblyTest, WhatJoinsThemIsTold) {
  Cross({.open = [&] { Open(); }, .button = "Bond3"});
  Open();
  Tap("Bond3");
  EXPECT_TRUE(Reads("Second helpings"));
  Look("teams-bond");
  Tap("BondPopup/Next");
  Tap("Tab1");
  EXPECT_TRUE(Reads("Nothing joins them"));
  Look("teams-no-bond");
  Back();
  Tap("Synergy");
  Look("teams-synergy");
}

TEST_F(AssemblyTest, SomebodyElsesTeamIsOnlyLookedAt) {
  const Json::Value record = Json::Parser::Parse(R"({
    "ID": "b1", "IsPVP": true, "ScriptedBattle": "battle_arena", "DefenderUserName": "Marlow",
    "DefenderCharacterData": [{"ID": "d1", "ProtoID": "ashka", "Rank": 4, "Level": 40},
                              {"ID": "d2", "ProtoID": "vesh", "Rank": 6, "Level": 60}],
    "DefenderSuperteam": {"Heroes": ["d1", "d2"]}})");
  const auto ai = CharacterControllerType::AICharacterController;
  const auto marlow = std::make_shared<RemoteProfile>(App().GetEventManager(), Player().Services().design);
  marlow->Load(BattleInstance(record, Player().Services().design, ai, ai), 1200, 0, "marlow");
  App().GetHeroLibraryUIController().SetProfileToInspect(marlow);
  SuperteamUI2Controller::Show();
  EXPECT_TRUE(Says("Marlow") && Settle());
  EXPECT_TRUE(Reads("Ashka") && Reads("Vesh") && Reads("1,200"));
  Look("teams-inspected");
  Tap("Synergy");
  Back();
  Tap("Place2");
  EXPECT_TRUE(World::FindFirst<UIHeroProfileHub>());
  Back();
  EXPECT_TRUE(Settle() && Reads("Marlow"));
  EXPECT_EQ(Standing().at(0), "ashka") << "although she also sits by the fire at home";
  Back();
  EXPECT_TRUE(Until(IsInHub));
  EXPECT_TRUE(App().GetHeroLibraryUIController().IsMyProfileInspecting());
  EXPECT_EQ(TeamOnTheServer(), (Names{"brannoch", "ashka", "selwyn", "pell"}));
}

}  // namespace
