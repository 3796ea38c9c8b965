#include "engine/services/Community.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/sim/BattleModel.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/system/messages/GenericServerMessageHandler.h"
#include "game/system/messages/MessageTemplateManager.h"
#include "game/system/messages/ServerMessageManager.h"
#include "game/system/services/AchievementsHub.h"
#include "game/system/services/AndroidAchievementManager.h"
#include "game/system/services/KTPlayManager.h"
#include "tests/game/data/Fixtures.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct DeviceServicesTest : HubTest {
  TestFiles files;
};

TEST_F(DeviceServicesTest, AnAchievementIsEarnedKeptAndShown) {
  ASSERT_TRUE(GamesPlatform::Authenticated());
  App().GetEventManager().TriggerEvent(BattleModel::OnBattleFinishedEventName, "battle_1_8");
  Tap("Inbox");
  Tap("Tabs/Forums");
  Tap("Sign4/Go");
  EXPECT_TRUE(Says("1 of 8 earned, 20 points"));
  Look("achievements");
  GoHome();
  App().GetAndroidAchievementManager().ReloadData(App().GetDataManager().TextLoader());
  Settle();
  AchievementsHub::Show();
  EXPECT_TRUE(Says("1 of 8 earned, 20 points")) << "the device remembers it";
}

TEST_F(DeviceServicesTest, AnnouncementsAreReadOnceInTheHub) {
  App().GetServerMessageManager().HandleMessages(Json::Parser::Parse(
      R"([{"Id": "1", "Type": "Maintenance", "ExtraData": {"Title": "tf_inbox", "Message": "tf_okay"}}])"));
  App().GetGenericServerMessageHandler().QueueMessagePopups();
  App().GetGenericServerMessageHandler().QueueMessagePopups();
  EXPECT_TRUE(Settle());
  EXPECT_EQ(GoHome(), 1);
}

TEST_F(DeviceServicesTest, TheCommunityOpensForMembersOnly) {
  KTPlayManager& community = App().GetKTPlayManager();
  EXPECT_FALSE(community.KTPlayAvailable()) << "there are no keys";
  files["KTPlayConfig"] =
      R"({"KTPlayEnabled_Android": true, "DeepLinkMappings": {"wt": "vorsk://skyholm?room={0}"},
    "LanguageToAppMappings": {"en-US": {"AndroidAppKey": "key", "AndroidAppSecret": "secret"}}})";
  KTPlayManager fresh;
  fresh.Setup();
  fresh.ReloadData(files.Loader());
  Community::SetEnabled(true);
  fresh.Login("somebody", "Marlow");
  EXPECT_TRUE(Until([&] { return fresh.KTPlayAvailable(); }));
  fresh.ShowKTPlayWindow("hud_button");
  Community::Listening().onActivity(true);
  EXPECT_EQ(fresh.GetKTPlayMessageCount(), 1);
  Community::Listening().onDeepLink("s:featured");  // of an unknown kind
  Community::Listening().onDeepLink("wt");          // without a destination
  Pass(0.1f);
  EXPECT_EQ(fresh.GetKTPlayMessageCount(), 0);
  Community::SetEnabled(false);
  EXPECT_FALSE(fresh.KTPlayAvailable());
}

TEST_F(DeviceServicesTest, AMessageThatDoesNotFitSaysNothing) {
  files["MessageTemplates"] = R"({"OutpostConqueredMessage": {"fields": {
    "Name": {"type": "string", "required": true}, "Count": {"type": "int"},
    "More": {"type": "object", "fields": {"Deep": {"type": "boolean", "required": true}}}}}})";
  MessageTemplateManager templates;
  templates.ReloadData(files.Loader());
  const std::pair<const char*, bool> cases[] = {{R"({"Name": "Pell", "land": "the mill"})", true},
                                                {R"({"land": "the mill"})", false},
                                                {R"({"Name": 5})", false},
                                                {R"({"Name": "Pell", "Count": null})", true},
                                                {R"({"Name": "Pell", "Count": "5"})", false},
                                                {R"({"Name": "Pell", "More": {"Deep": true}})", true},
                                                {R"({"Name": "Pell", "More": {}})", false}};
  for (const auto& [text, isValid] : cases) {
    EXPECT_EQ(templates.ValidateMessageType("OutpostConqueredMessage", Json::Parser::Parse(text)), isValid)
        << text;
  }
  EXPECT_FALSE(templates.ValidateMessageType("Unknown", Json::Parser::Parse("{}")));
  problems.clear();
  const auto message = templates.GenereateMessage(Json::Parser::Parse(
      R"({"type": "OutpostConqueredMessage", "Name": "Pell", "name": "Runa", "Land": "The mill"})"));
  EXPECT_EQ(message->ToBody(App().GetLocalizationManager(), App().GetProtoDB()), "Runa holds The mill now.");
}

}  // namespace
