#include "game/cellar/ServerTime.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/inbox/letters/InboxManager.h"
#include "game/profile/InboxMessage.h"
#include "game/profile/Profile.h"
#include "tests/game/hub/Fixtures.h"

namespace {

// Letters come at levels 1, 2, 4 and so on. The welcome letter contains 500 gold.
class InboxTest : public HubTest {
 protected:
  InboxTest() : HubTest("new", R"({"Level": 6})") {}

  static int64_t Gold() { return App().GetProfile().GetCurrency("HeroPoints"); }
  static int32_t Unread() {
    using Category = InboxSettings::ItemCategory;
    return App().GetInboxManager().GetUnreadMessagesCount(
        ServerTime::Now,
        App().GetGlobalConfig().inboxSettings.GetMessageTypesForCategories({Category::Mail, Category::News}));
  }
};

TEST_F(InboxTest, ALetterIsReadAndItsGiftTaken) {
  int64_t gold = 0;
  Cross({.open =
             [&] {
               gold = Gold();
               Tap("Inbox");
               Tap("welcome");
             },
         .button = "Detail/Go",
         .action = "ClaimMessage",
         .refused = [&] { EXPECT_EQ(Gold(), gold); },
         .done =
             [&] {
               EXPECT_EQ(Gold(), gold + 500);
               Look("inbox-gift");
               Tap("CollectButton");
               EXPECT_TRUE(Screen::Named("welcome").empty());
             }});
  Tap("Inbox");
  EXPECT_TRUE(Screen::Named("welcome").empty());
}

TEST_F(InboxTest, AClaimedLetterStaysAwayThoughTheListHasComeAnew) {
  Tap("Inbox");
  Tap("welcome");
  App().GetInboxManager().LoadMessages(true, ServerTime::Now, {});
  ASSERT_TRUE(Settle());
  Tap("Detail/Go");
  Tap("CollectButton");
  EXPECT_TRUE(Screen::Named("welcome").empty());
}

TEST_F(InboxTest, EveryTabHasSomethingToShow) {
  Tap("Inbox");
  Look("inbox");
  Tap("larder");
  Tap("Tabs/News");
  Look("inbox-news");
  Tap("afternoon");
  Pass(2);
  Look("inbox-newsletter");
  Tap("Tabs/Bonuses");
  Look("inbox-bonuses");
  Tap("Tabs/Forums");
  Look("inbox-signposts");
  Tap("Tabs/Mail");
  const int32_t unread = Unread();
  GoHome();
  EXPECT_EQ(Unread(), unread) << "the server has been told what was read";
  Tap("Inbox");
}

TEST_F(InboxTest, WhatWasReadStaysReadWhenTheGameIsClosedOverIt) {
  Tap("Inbox");
  Tap("larder");
  Tap("welcome");
  const int32_t unread = Unread();
  CloseAndStartAgain();
  GoHome();
  EXPECT_EQ(Unread(), unread);
}

TEST_F(InboxTest, ALetterThatIsGoneLeavesTheList) {
  Tap("Inbox");
  Tap("welcome");
  App().GetProfile().SendProfileTransaction("InboxController", "ClaimMessage",
                                            Json::Value::Object({{"messageId", "welcome"}}), {},
                                            WhenRefused::Note());
  Tap("Detail/Go");
  EXPECT_TRUE(Says("This letter is no longer there."));
  Back();
  EXPECT_TRUE(Settle() && Screen::Named("welcome").empty());
}

}  // namespace
