#include "game/system/account/AccountConflictController.h"

#include "engine/toolkit/ProgressBar.h"
#include "game/system/account/AccountConflictProfileElement.h"
#include "json/Parser.h"
#include "tests/game/app/BootFixture.h"

namespace {

// A player with one game on this device, without signing in, and another one with the games platform.
class AccountConflictTest : public ServedBootTest {
 protected:
  void MakeTwoGames() {
    GamesPlatform::Authenticate({});
    Until(&GamesPlatform::Authenticated);
    const std::string device = Device::Identifier(), player = GamesPlatform::UserId();
    GamesPlatform::SignOut();
    local = LogIn(R"({"type": "anonymous", "UUID": ")" + device + R"("})");
    remote = LogIn(R"({"type": "googlePlay", "UUID": "the tablet", "socialId": ")" + player + R"("})");
    ASSERT_NE(local, remote);
    Scene::Load("StartScene");
    ASSERT_TRUE(Until([] { return Screen() != nullptr; }));
  }
  std::string LogIn(const std::string& body) {
    WebRequest request(server.Url() + "/");
    request.SetHeader("Content-Type", "application/json");
    request.SetBody(body);
    request.Send();
    Until([&] { return request.Done(); });
    return Json::Parser::Parse(request.Body())["account_id"].Text();
  }
  // The player must get this account, both now and after the next start, without being asked again.
  void ExpectToPlayAs(const std::string& account) {
    for (int start = 0; start < 2; ++start) {
      ASSERT_TRUE(Until(IsBooted)) << start;
      EXPECT_EQ(App().GetNetworkManager().AccountID(), account);
      App().Relaunch();
      Step(0.02f);
    }
    EXPECT_EQ(problems, std::vector<std::string>());
  }
  static Ref<AccountConflictController> Screen() { return World::FindFirst<AccountConflictController>(); }

  std::string local, remote;
};

TEST_F(AccountConflictTest, ThePlayerKeepsTheGameOfThisDevice) {
  MakeTwoGames();
  EXPECT_EQ(Screen()->localProfileInfo->userLevel->Text(), "1");
  Look("account-conflict");
  Input::Press(Key::Escape);
  App().OnNetworkBlockingConnectionsChanged(1);
  App().OnNetworkBlockingConnectionsChanged(0);
  EXPECT_FALSE(Until(IsBooted)) << "nothing but a choice leads on";
  TapWhatSays("Keep this one");
  ExpectToPlayAs(local);
}

TEST_F(AccountConflictTest, ThePlayerTakesTheOtherGame) {
  MakeTwoGames();
  TapWhatSays("Load from Ostrel Games");
  ExpectToPlayAs(remote);
}

TEST_F(AccountConflictTest, BothSidesAreSummedUpAndOneIsChosenOnce) {
  Boot();
  const Json::Value known = Json::Parser::Parse(R"({"ProfileData": {"Name": "Runa", "Level": 1, "XP": 1000000,
                                                    "Currencies": {"HeroPoints": 1234567, "Tempus": 12}}})");
  const Json::Value unknown = Json::Parser::Parse(R"({"ProfileData": {"Level": 9999}})");
  int chosen = 0;
  AccountConflictController::ShowPopup("Pigeon", known, unknown, {}, [&] { ++chosen; });
  const Ref<AccountConflictController> screen = Screen();
  EXPECT_EQ(screen->localProfileInfo->username->Text(), "Runa");
  EXPECT_EQ(screen->localProfileInfo->userEssence->Text(), "1,234,567");
  EXPECT_EQ(screen->localProfileInfo->userLevelProgress->Value(), 1);
  EXPECT_EQ(screen->remoteProfileInfo->userLevelProgress->Value(), 0);

  AccountConflictController& tappedTwice = *screen;
  tappedTwice.OnRemoteProfileButtonClick();
  tappedTwice.OnRemoteProfileButtonClick();
  EXPECT_EQ(chosen, 1);
  EXPECT_FALSE(screen);

  App().GetNetworkManager().HandleMultiDeviceAccountConflict(Json::Value::Array());
  EXPECT_FALSE(Screen());
  EXPECT_TRUE(App().AppNeedsRestart()) << "in the middle of the game, the next start settles it";
}

}  // namespace
