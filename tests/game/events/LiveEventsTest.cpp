#include "game/campaign/CampaignManager.h"
#include "game/events/EventSelectionMenuUIController.h"
#include "game/events/EventServerMessageHandler.h"
#include "game/profile/Profile.h"
#include "game/system/messages/ServerMessageManager.h"
#include "tests/game/battle/Fixtures.h"

namespace {

constexpr int64_t secondsPerDay = 86400;
constexpr int64_t evening = 1781114400;  // a Wednesday, 18:00 UTC

class LiveEventsTest : public HubTest {
 protected:
  explicit LiveEventsTest(int64_t time = evening)
      : HubTest("rich", R"({"Level": 20, "Heroes": 9, "Rank": 3, "HeroLevel": 20})") {
    server.RestartAt(time);
    ServeAt(server.Port());
  }
  static EventScheduleManager& Schedules() { return App().GetCampaignManager().ScheduleManager(); }
};

TEST_F(LiveEventsTest, EachRoomLeadsToItsEventsAndTheyToTheirMaps) {
  KeepPicture("events-hub");
  const struct {
    std::function<void()> open;
    const char *picture, *event, *battle;
  } rooms[] = {{[&] { Tap("Events"); }, "roads", "The Crooked Toll", "Exact change only"},
               {[&] { Tap("Hall"); }, "legends", "The Last Evening", "The cloakroom"},
               {[&] {
                  Drag({1200, 560}, -1100);
                  Tap("Fair");
                },
                "fair", "The Lantern Fair", "First lantern"}};
  for (const auto& [open, picture, event, battle] : rooms) {
    open();
    Look(std::string("events-") + picture);
    Tap("Card-00000/Info Icon");
    Look(std::string("events-rules-") + picture);
    Tap("Card-00000/Regular Button");
    EXPECT_TRUE(Says(battle));
    EXPECT_TRUE(Reads(event));
    Look(std::string("events-map-") + picture);
    Input::AddLink("vorsk://skyholm?room=campaign");
    EXPECT_TRUE(Says("The open road"));
    Back();
    EXPECT_TRUE(Until([&] { return !Screen::Named("Card-00000").empty(); }))
        << "the way back leads to the menu";
    GoHome();
  }
}

TEST_F(LiveEventsTest, AtAnyDateThereIsAnEventOfEachKind) {
  for (int64_t time = evening; time < evening + 60 * secondsPerDay; time += secondsPerDay / 8) {
    for (const auto kind :
         {CampaignSubType::None, CampaignSubType::CharacterEvent, CampaignSubType::LegendaryEvent})
      EXPECT_FALSE(Schedules().GetScheduledEvents(time, CampaignType::LiveEvent, kind).empty())
          << Json::NameOf(kind) << " " << time;
  }
}

TEST_F(LiveEventsTest, AnnouncementsAreKeptInTheirOrder) {
  App().GetServerMessageManager().HandleMessages(Json::Parser::Parse(R"([
      {"Id": "1", "Type": "EventStart", "ExtraData": {"Title": "Open", "Time": 5000000000}},
      {"Id": "2", "Type": "EventTeaser"}, {"Id": "3", "Type": "EventEnd", "ExtraData": {"Link": "vorsk://skyholm"}}])"));
  const std::vector<EventMessage>& messages = App().GetEventServerMessageHandler().GetMessageList();
  ASSERT_EQ(messages.size(), 3u);
  EXPECT_EQ(messages[0].title, "Open");
  EXPECT_EQ(messages[0].endTime, 5000000000);
  EXPECT_EQ(messages[1].type, "EventTeaser");
  EXPECT_EQ(messages[2].link, "vorsk://skyholm");
}

TEST_F(LiveEventsTest, TheMenuSurvivesCrossings) {
  Cross({.open = [&] { Tap("Events"); }, .button = "Card-00000/Regular Button"});
}

struct MorningTest : LiveEventsTest {
  MorningTest() : LiveEventsTest(evening - 10 * 3600 - 1800) {}
};

TEST_F(MorningTest, WhoComesToTheFairTooEarlyIsToldWhenItOpens) {
  Input::AddLink("vorsk://focuson?zone=map&id=proto_map_lanternfair");
  EXPECT_TRUE(Says("Closed for now"));
  EXPECT_TRUE(Reads("It opens in 8 h "));
  Tap("Buttons/Action");
  EXPECT_TRUE(Until(IsInHub));

  Input::AddLink("vorsk://focuson?zone=map&id=proto_map_lanternfair");
  EXPECT_TRUE(Says("Closed for now"));
  HearThatItIs(evening + 1);
  Tap("Buttons/Action");
  EXPECT_FALSE(IsInHub()) << "who has waited may stay";
  EXPECT_TRUE(Says("First lantern"));
}

// Starts one minute before the fair closes.
class ClosingTimeTest : public FightTest {
 protected:
  ClosingTimeTest() : FightTest("rich", R"({"Level": 20, "Heroes": 9, "Rank": 3, "HeroLevel": 20})") {
    server.RestartAt(closing - 60);
    ServeAt(server.Port());
  }
  void GoToTheFair() {
    EventSelectionMenuUIController::Show(CampaignType::LiveEvent, CampaignSubType::CharacterEvent);
    Settle();
    Tap("Card-00000/Regular Button");
    EXPECT_TRUE(Says("First lantern"));
  }
  void CloseTheFair() { HearThatItIs(closing + 5); }
  void ExpectToBeLedAway() {
    EXPECT_TRUE(Says("Closed for now"));
    Tap("Buttons/Action");
    EXPECT_FALSE(LabelThatSays("First lantern"));
  }

  static constexpr int64_t closing = evening + 6 * 3600;
};

TEST_F(ClosingTimeTest, WhoIsOnTheMapIsToldAndLedAway) {
  GoToTheFair();
  CloseTheFair();
  Look("events-over");
  ExpectToBeLedAway();
}

TEST_F(ClosingTimeTest, WhoIsAboutToFightIsToldSo) {
  GoToTheFair();
  Tap("FightButton");
  CloseTheFair();
  Tap("Costbutton");
  EXPECT_TRUE(Says("This battle cannot be fought at the moment."));
  Back();
  Back();
  ExpectToBeLedAway();
}

TEST_F(ClosingTimeTest, WhoIsFightingKeepsTheVictory) {
  GoToTheFair();
  Tap("FightButton");
  Tap("Costbutton");
  AwaitBattle();
  CloseTheFair();
  Win();
  EXPECT_TRUE(Model().BattleResults()->Conquered);
  EXPECT_FALSE(Model().BattleResults()->Rewards.empty());
  Settle();
  Look("events-won-late");
  Tap("Map");
  EXPECT_TRUE(Says("Welcome home")) << "the map is closed, and a new day has begun";
}

}  // namespace
