#include "engine/toolkit/ScrollView.h"
#include "game/cellar/ServerTime.h"
#include "tests/game/alliance/Fixtures.h"

namespace {

class AllianceChatTest : public AlliancesTest {
 protected:
  static std::string Channel(const std::string& id) { return R"("channelId": ")" + id + "\""; }
  Json::Value Hear(const Session& who, const std::string& channel) {
    return Do(who, "ChatController/Poll",
              Channel(channel) + R"(, "lastSeenIndex": 0, "numToReturn": 100)")["result"];
  }
};

TEST_F(AllianceChatTest, WhatIsTypedArrivesAsItWasTyped) {
  const Session bo = Other("[FF0000]Bo");
  const std::string room = "Global_English_0";
  Tap("Chat");
  EXPECT_TRUE(Reads("Nobody has said anything yet"));
  Look("chat-empty");
  const std::string typed = "a\\b \"c\" [url=x]d[/url] \xE4\xBD\xA0\xE5\xA5\xBD";
  Type("View/Input", typed);
  Tap("Send");
  EXPECT_EQ(Hear(bo, room)["messages"][0]["msg"].Text(), typed);
  EXPECT_TRUE(Reads("a\\b \"c\" d"));
  Tap("Send");
  EXPECT_EQ(Hear(bo, room)["messages"].Size(), 1) << "nothing is no message";

  Do(bo, "ChatController/Subscribe", Channel(room));
  Do(bo, "ChatController/Send", Channel(room) + R"(, "message": "Hello Ada", "lastSeenIndex": 0)");
  Do(bo, "ChatController/Send", Channel(room) + R"(, "message": "שלום, Ada", "lastSeenIndex": 0)");
  Pass(6);
  EXPECT_TRUE(Settle() && Reads("Bo: Hello Ada"));
  const Ref<Label> line = Screen::Named("ChatLineUI/Text").back()->Get<Label>();
  const auto x = [&](const char* part) { return line->PlaceOf(line->Text().find(part)).x; };
  EXPECT_TRUE(x("Bo") > x("שלום") && x("שלום") > x("Ada")) << "read from the right, whoever has said it";
  std::string story;
  while (story.size() < 480) story += "長";
  Do(bo, "ChatController/Send", Channel(room) + R"(, "message": ")" + story + R"(", "lastSeenIndex": 0)");
  Pass(6);
  EXPECT_TRUE(Settle());
  const Ref<Label> whole = Screen::Named("ChatLineUI/Text").back()->Get<Label>();
  EXPECT_EQ(whole->ShownFontSize(), line->ShownFontSize()) << "as large as any other";
  EXPECT_EQ(std::ranges::count(whole->WrappedText(), '\n'), 3);
  EXPECT_GE(whole->Owner().Parent()->Get<Widget>()->Height(), whole->Height());
  server.RestartAt(ServerTime::Now + 20);
  EXPECT_TRUE(Says("Less than 1 min ago"));
  Look("chat");
  CoverAndComeBack();
  Pass(6);
  EXPECT_TRUE(Settle());
  EXPECT_EQ(std::ranges::count(Screen::Texts(), "Bo: Hello Ada"), 1);

  Type("Room/Number", "51");
  Screen::Named("Room/Number").at(0)->Get<TextInput>()->Submit();
  EXPECT_TRUE(Says("There is no such room"));
  Back();
  Type("Room/Number", "7");
  Screen::Named("Room/Number").at(0)->Get<TextInput>()->Submit();
  Tap("Language");
  Tap("Languages/Language");
  EXPECT_TRUE(Settle() && Reads("Room 7") && Reads("Nobody has said anything yet"));
  Tap("Tabs/Alliance");
  EXPECT_TRUE(Reads("This is where alliances talk"));
  GoHome();
}

TEST_F(AllianceChatTest, WhoOpensItSeesTheNewestLineFirst) {
  const Session bo = Other("Bo");
  Do(bo, "ChatController/Subscribe", Channel("Global_English_0"));
  for (const char* line : {"1", "2", "3", "4", "5", "6", "7", "8", "9", "Ten"}) {
    Do(bo, "ChatController/Send",
       Channel("Global_English_0") + R"(, "lastSeenIndex": 0, "message": ")" + line + "\"");
  }
  for (const bool isKnownByNow : {false, true}) {
    Tap("Chat");
    ASSERT_TRUE(Until([] { return Reads("Bo: Ten"); }) && Settle());
    EXPECT_EQ(Screen::Obstacle(*Screen::Named("ChatLineUI").back()), "") << isKnownByNow;
    GoHome();
  }

  Tap("Chat");
  Tap("ChatLineUI");
  EXPECT_TRUE(Reads("Ten")) << "a card asks first";
  Look("chat-card");
  Tap("Player/Inspect");
  EXPECT_TRUE(Reads("Bo") && !Reads("Ten"));
  GoHome();
}

TEST_F(AllianceChatTest, WhoReadsOlderLinesIsLeftToThem) {
  const Session bo = Other("Bo");
  const auto say = [&](const std::string& line) {
    Do(bo, "ChatController/Send",
       Channel("Global_English_0") + R"(, "lastSeenIndex": 0, "message": ")" + line + "\"");
  };
  const auto line = [](const std::string& text) {
    for (const Ref<Object>& each : Screen::Named("ChatLineUI/Text"))
      if (TextBlock::StripMarkup(each->Get<Label>()->Text()) == text) return each;
    return Ref<Object>();
  };
  Do(bo, "ChatController/Subscribe", Channel("Global_English_0"));
  for (int32_t i = 1; i <= 20; ++i) say(std::to_string(i));
  Tap("Chat");
  ASSERT_TRUE(Until([&] { return line("Bo: 20"); }) && Settle());
  ScrollView& log = *Screen::Named("Log/View").at(0)->Get<ScrollView>();
  log.MoveRelative({0, 60, 0});
  say("21");
  ASSERT_TRUE(Until([&] { return line("Bo: 21"); }) && Settle());
  EXPECT_EQ(Screen::Obstacle(*line("Bo: 21")->Parent()), "") << "a step of the wheel is no reading";
  log.SetDragAmount(0, 1, true);
  const float place = line("Bo: 3")->Position().y;
  say("News");
  ASSERT_TRUE(Until([&] { return line("Bo: News"); }));
  EXPECT_NEAR(line("Bo: 3")->Position().y, place, 0.01f);
  for (const char* typed : {"Oh!", "\r", "Me too", "\r"}) Input::Type(typed);  // in one frame, without a tap
  ASSERT_TRUE(Until([&] { return line("Ada: Oh!") && line("Ada: Me too"); }) && Settle());
  EXPECT_EQ(Screen::Obstacle(*line("Ada: Me too")->Parent()), "") << "in sight";
  GoHome();
}

TEST_F(AllianceChatTest, AfterALineThatWasLostForLongTheChatIsAskedForOnce) {
  Found("Kettle");
  GoHome();
  for (const bool isOpen : {false, true}) {  // first without the chat: the home screen shows its last lines
    if (isOpen) Tap("Chat");
    server.Kill();
    for (int32_t seconds = 0; seconds < 600; ++seconds) Step(1);
    server.Restart();
    TapWhatSays("Try again");
    EXPECT_TRUE(Until([&] { return server.Answered("Poll") > 0; }) && Settle());
    EXPECT_LE(server.Answered("Poll"), 2) << "the one that was lost, and the next";
  }
  GoHome();
}

TEST_F(AllianceChatTest, WhoWritesFasterThanTheServerHearsIsHeardAllTheSame) {
  Tap("Chat");
  const auto write = [&](std::vector<std::string> lines) {  // and press Enter after all but the last one
    server.SetSilent(true);
    for (const std::string& line : lines) {
      Input::Tap(Reach("View/Input"));
      Pass(0.1f);
      Input::Type(line);
      if (&line != &lines.back()) Input::Press(Key::Enter);
      Pass(0.1f);
    }
    server.SetSilent(false);
  };
  write({"One", "Two", "And"});
  EXPECT_TRUE(Until([] { return Reads("Ada: One"); }) && Settle());
  Input::Type(" three");
  Input::Press(Key::Enter);
  EXPECT_TRUE(Until([] { return Reads("three"); }) && Settle());
  for (const char* line : {"Ada: One", "Ada: Two", "Ada: And three"})
    EXPECT_EQ(std::ranges::count(Screen::Texts(), line), 1) << line;
  server.Refuse("Send");
  write({"Four", "and more"});
  const Ref<TextInput> input = Screen::Named("View/Input").at(0)->Get<TextInput>();
  EXPECT_TRUE(Until([&] { return input->Value() == "Four and more"; })) << "what nobody has heard comes back";
  GoHome();
  Tap("Chat");
  EXPECT_EQ(Screen::Named("View/Input").at(0)->Get<TextInput>()->Value(), "Four and more");
  GoHome();
  App().Relaunch();
  Step(1);
  ASSERT_TRUE(Until(IsInHub) && Settle());
  Tap("Chat");
  EXPECT_EQ(Screen::Named("View/Input").at(0)->Get<TextInput>()->Value(), "")
      << "another player may have begun";
  GoHome();
}

TEST_F(AllianceChatTest, AMessageIsNeitherLostNorSaidTwice) {
  Cross({.open =
             [&] {
               Tap("Chat");
               Type("View/Input", "Once");
             },
         .button = "View/Send",
         .action = "Send",
         .woken = [&] { EXPECT_EQ(Screen::Named("View/Input").at(0)->Get<TextInput>()->Value(), "Once"); },
         .refused = [&] { EXPECT_EQ(Screen::Named("View/Input").at(0)->Get<TextInput>()->Value(), "Once"); },
         .done = [&] { EXPECT_TRUE(Reads("Ada: Once")); }});
  Tap("Chat");
  Tap("Language");
  Input::Type("For nobody");
  Look("chat-language");
  EXPECT_EQ(Screen::Named("View/Input").at(0)->Get<TextInput>()->Value(), "");
  Tap("Languages/Language");
  GoHome();
}

struct OldNameTest : AlliancesTest, testing::WithParamInterface<std::pair<const char*, const char*>> {
  OldNameTest() : AlliancesTest(std::string(R"({"Name": ")") + GetParam().first + "\"}") {}
};

TEST_P(OldNameTest, TellsWhoItIsFromTheNextStartOn) {
  const std::string name = App().GetProfile().ProfileData().Name;
  EXPECT_TRUE(name.starts_with(GetParam().second)) << name;
}

INSTANTIATE_TEST_SUITE_P(Old, OldNameTest,
                         testing::Values(std::pair("A\\nda", "A da"), std::pair("\u2800", "Player "),
                                         std::pair("Player", "Player ")));

}  // namespace
