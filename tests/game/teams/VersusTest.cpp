#include "game/arena/PvPMatchManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/teams/VersusUIController.h"
#include "game/teams/VersusUIHub.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "json/Parser.h"
#include "tests/game/teams/Fixtures.h"

namespace {

// Nine heroes. Brannoch, Ashka, Selwyn and Pell are the first team. The other three can be unlocked.
class VersusTest : public TeamsTest {
 protected:
  explicit VersusTest(const std::string& player = "rich",
                      const std::string& changes = R"({"Heroes": 9, "Rank": 3, "HeroLevel": 20, "Won": 16})")
      : TeamsTest(player, changes) {}

  void Open(const std::string& battle = "battle_1_4") {
    VersusScreenParams::GenerateParams(battle).Show();
    ASSERT_TRUE(Settle());
  }
  static bool LooksReady() { return World::FindFirst<CurrencyButton>()->IsEnableState(); }
  static std::string MarkOf(const std::string& card) {
    const auto marks = Screen::Named(card + "/Modifier");
    return marks.empty() ? "" : marks[0]->Get<Sprite>()->SpriteName();
  }
};

TEST_F(VersusTest, ATeamIsPutTogetherByTapsAndToldAbout) {
  Open();
  EXPECT_TRUE(Reads("Nobody relieved him") && Reads("better guarded"));
  Look("versus");
  Tap("Information");
  EXPECT_TRUE(Says("Who beats whom"));
  Back();
  for (const std::string panel : {"Leader", "Bonds", "Synergy"}) {
    Tap(panel + "Button");
    EXPECT_FALSE(Reads("Recommended"));
    Look("versus-" + panel);
  }
  EXPECT_TRUE(Reads("No synergy"));

  Tap("Slot3/selwyn");
  Tap("Slot2/ashka");
  EXPECT_EQ(Screen::Named("Slot2/Next").size(), 1);
  EXPECT_EQ(Screen::Named("Next").size(), 1) << "only the first free slot shines";
  Tap("Filter/Strikers");
  EXPECT_EQ(Offered(), (Names{"vesh", "ivorin", "runa", "ashka"}));
  Tap("Heroes/runa");
  Tap("Heroes/ashka");
  Tap("Heroes/ivorin");  // one hero too many
  EXPECT_TRUE(Until([] { return Reads("The team is full"); }));
  EXPECT_EQ(Team(), (Names{"brannoch", "runa", "ashka", "pell"}));
  EXPECT_TRUE(Reads("The Gate") && !Reads("No synergy"));
  Look("versus-gate");
  Tap("Filter/Strikers");
  EXPECT_EQ(Offered().size(), 8);
  Tap("SynergyButton");
  EXPECT_TRUE(Reads("Recommended"));

  Tap("team3");
  EXPECT_EQ(Offered().size(), 12);
  Tap("BondsButton");
  Look("versus-empty");
  Tap("Heroes/odrun");
  Tap("Bar/BackButton");
  Open();
  EXPECT_TRUE(Reads("Team 3")) << "it opens on the team that was used last";
  GoHome();
  EXPECT_EQ(TeamOnTheServer(0), (Names{"brannoch", "runa", "ashka", "pell"}));
  EXPECT_EQ(TeamOnTheServer(2), (Names{"odrun", "", "", ""}));
}

TEST_F(VersusTest, RulesShutHeroesOutAndStagesMarkThem) {
  Open("battle_2_3");  // this battle excludes plate armor
  EXPECT_EQ(MarkOf("Slot1/brannoch"), "icon_stop_versus");
  EXPECT_EQ(std::ranges::count(Offered(), "ysolde"), 0);
  EXPECT_FALSE(LooksReady());
  Look("versus-rules");
  LoadThePlayerAnew();
  EXPECT_FALSE(LooksReady()) << "also with a new purse";
  Tap("Costbutton");
  EXPECT_TRUE(Says("Not with this team") && Reads("This battle has its rules:\n\nNo plate armor"));
  Back();
  Tap("Slot1/brannoch");
  EXPECT_TRUE(LooksReady());
  EXPECT_EQ(std::ranges::count(Offered(), "brannoch"), 0);
  GoHome();
  EXPECT_EQ(TeamOnTheServer().at(0), "") << "a change after the tap on the fight is sent too";

  Open("battle_2_2");  // three heroes; good for bruisers, bad for strikers
  EXPECT_EQ(Offered(), (Names{"ysolde", "maelis", "vesh", "odrun", "brannoch", "garrick", "thessaly",
                              "ivorin", "runa"}));
  EXPECT_EQ(MarkOf("Heroes/odrun"), "icon_positive_versus");
  EXPECT_EQ(MarkOf("Slot2/ashka"), "icon_negative_versus");
  EXPECT_EQ(MarkOf("Slot4/pell"), "");
  Look("versus-stage");
  Tap("Heroes/odrun");
  Tap("ModifiersButton");
  EXPECT_TRUE(Reads("Your strikers are 15% slower") && Reads("Your bruisers have 20% more guard"));
  Look("versus-effects");
  GoHome();

  Open("battle_1_5");  // its stage helps the enemies
  EXPECT_TRUE(Reads("steals every blow"));
  Look("versus-enemies");
  EXPECT_EQ(server.Answered("StartPvEBattle"), 0);
}

TEST_F(VersusTest, TypesAreSetAgainstWhomTheyBeat) {
  using enum BattleWords::DamageType;
  VersusUIController::Types enemies = {DamageTypeC, DamageTypeA, Unset, DamageTypeB};
  std::vector<int32_t> points;
  for (const auto hero : {DamageTypeA, DamageTypeA, DamageTypeB, DamageTypeC})
    points.push_back(VersusUIController::GetPoint(enemies, hero));
  EXPECT_EQ(points, (std::vector{1, 0, 0, 0}));
  EXPECT_TRUE(enemies.empty());

  const auto& heroes = Player().CharacterManager().OwnedCharacters();
  const auto of = [&heroes](BattleWords::DamageType type) {
    return *std::ranges::find(heroes, type, &CharacterInstance::GetDamageType);
  };
  const VersusUIController::Characters team(4, of(DamageTypeC)), wave = {of(DamageTypeA), of(DamageTypeB)};
  EXPECT_EQ(VersusUIController::GetAffinityMatch(team, wave), 0) << "1, 0, 0 and -1";
}

TEST_F(VersusTest, AFightThatDoesNotComeAboutLeavesTheScreenUsable) {
  Open();
  Tap("team2");
  Tap("Costbutton");
  EXPECT_TRUE(Says("Nobody is going"));
  EXPECT_EQ(server.Answered("UpdateSuperteams"), 1);
  Back();

  server.Refuse("StartPvEBattle");
  Tap("Heroes/pell");
  Tap("Costbutton");
  EXPECT_EQ(server.Answered("StartPvEBattle"), 1);
  Back();
  Tap("Heroes/ashka");
  Tap("Bar/BackButton");
  EXPECT_TRUE(Until(IsInHub));
  EXPECT_EQ(TeamOnTheServer(1), (Names{"pell", "ashka", "", ""}));
}

TEST_F(VersusTest, AHeroIsUnlockedInTheListAndJoins) {
  Cross({.open = [&] { Open(); },
         .button = "Heroes/vesh/Unlock",
         .action = "RankUp",
         .refused =
             [&] {
               Back();  // closes the message that it has failed
               Reach("vesh/Unlock");
             },
         .done =
             [&] {
               MeetWhoArrives();
               ASSERT_TRUE(Until([] { return World::FindFirst<UIHeroProfileHub>() != nullptr; }));
               EXPECT_TRUE(Says("Vesh") && Settle()) << "whoever joins is greeted";
               KeepPicture("versus-unlock");
               Back();
               Tap("Slot4/pell");
               Tap("Heroes/vesh");
               EXPECT_EQ(Team().at(3), "vesh");
             }});
}

TEST_F(VersusTest, AnOpponentOfTheArenaIsShown) {
  const Json::Value record = Json::Parser::Parse(R"({"matches": [{"opponentTrophies": 340, "rewards": [
    {"ID": "proto_currency_victorypoints", "Type": "Currency", "Amount": 20},
    {"ID": "proto_currency_pvp", "Type": "Currency", "Amount": 5}], "battleInstance": {
    "ID": "b&1", "IsPVP": true, "ScriptedBattle": "battle_arena", "DefenderUserName": "Marlow",
    "DefenderCharacterData": [{"ID": "d1", "ProtoID": "runa", "Rank": 4, "Level": 40},
                              {"ID": "d2", "ProtoID": "vesh", "Rank": 6, "Level": 60},
                              {"ID": "d3", "ProtoID": "odrun", "Rank": 6, "Level": 60}],
    "DefenderSuperteam": {"Heroes": ["d1", "d2", "d3"]}}}]})");
  Player().PvPMatchManager().Load(record);
  VersusScreenParams{.isBattle = true,
                     .pvpBattleInstanceID = "b&1",
                     .scriptedBattleID = "proto_pvpeventdata_default_weekly_tournament",
                     .campaignType = CampaignType::PvP}
      .Show();
  EXPECT_TRUE(Says("Marlow") && Settle());
  EXPECT_TRUE(Reads("340") && Reads("+20") && Reads("+5"));
  EXPECT_TRUE(Screen::Named("Team/Power").at(0)->Get<Label>()->Text().find("[FF0000]") != std::string::npos);
  Look("versus-arena");
  Tap("Pvp/Enemy1");
  EXPECT_TRUE(Reads("ready sooner") && !Reads("Marlow"));
  Look("versus-arena-leader");
  Tap("Pvp/Close");
  EXPECT_TRUE(Reads("Marlow"));
}

struct NewcomersVersusTest : VersusTest {
  NewcomersVersusTest() : VersusTest("new", R"({"SeenFlags": ["FTUEEnd"]})") {}
};

TEST_F(NewcomersVersusTest, TheTutorialPointsAtHeroesUntilThreeAreInTheTeam) {
  Player().SuperteamManager().SetLastUsedSuperteamIndex(1);
  App().GetGlobalConfig().enableFTUE = true;
  Open("battle_1_1");
  EXPECT_TRUE(Reads("bring them along"));
  Look("versus-tutorial");
  for (int32_t heroes = 0; heroes < 3; ++heroes) {
    ASSERT_TRUE(World::FindFirst<UIHighlightController>());
    Input::Tap(Screen::PixelOf(*Screen::Named("Heroes/" + Offered().at(0)).at(0)));
    Pass(1.5f);
  }
  EXPECT_EQ(std::ranges::count(Team(1), ""), 1);
  EXPECT_FALSE(World::FindFirst<UIHighlightController>());
  EXPECT_TRUE(Player().ProfileData().HasSeen("FTUE_ClickAttackButtonFirstBattle"));
}

}  // namespace
