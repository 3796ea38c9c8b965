#include "game/alliance/chat/ChatController.h"
#include "tests/game/battle/Fixtures.h"
#include "tests/server/ServerTalk.h"

namespace {

class CombatChatTest : public FightTest, protected ServerTalk {
 protected:
  CombatChatTest() : FightTest("rich", R"({"Won": 2})") {}
  std::string ServerUrl() const override { return "http://127.0.0.1:" + std::to_string(server.Port()); }

  void SetUp() override {
    FightTest::SetUp();
    const Session bo = LogIn("device of Bo");
    const std::string channel = R"("channelId": "Global_English_0")";
    Do(bo, "UserController/RenameUser", R"("name": "Bo")");
    Do(bo, "ChatController/Subscribe", channel);
    Do(bo, "ChatController/Send",
       channel + R"(, "message": "Who knows the way to the lighthouse?", "lastSeenIndex": 0)");
  }
  static bool IsHeard() {
    return std::ranges::any_of(
        Screen::Texts(), [](const std::string& text) { return text.starts_with("Bo: Who knows the way"); });
  }
};

TEST_F(CombatChatTest, PassesByAboveABattle) {
  EnterBattle("battle_1_3");
  Await("what Bo says", IsHeard);
  Pass(1);
  Look("battle-chat");
  Tap("Corner/Chat");
  EXPECT_TRUE(Says("The chat goes on"));
  Back();
  FightOnAuto();
  EXPECT_FALSE(IsHeard());
}

TEST_F(CombatChatTest, IsQuietWhereTheChatIsOff) {
  App().GetChatController().SetEnableChat(false);
  EnterBattle("battle_1_3");
  Pass(1);
  EXPECT_FALSE(IsHeard());
  Tap("Corner/Chat");
  EXPECT_TRUE(Says("Chat is off"));
}

}  // namespace
