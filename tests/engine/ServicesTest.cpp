#include "engine/services/Engagement.h"
#include "engine/services/GamesPlatform.h"
#include "engine/services/Outside.h"
#include "tests/engine/Fixtures.h"

namespace {

class ServicesTest : public WorldTest {
 protected:
  ServicesTest() { Outside::ForgetCalls(); }
};

TEST_F(ServicesTest, ThePlatformAnswersInALaterFrame) {
  std::vector<bool> answers;
  const auto answered = [&](bool success) { answers.push_back(success); };
  GamesPlatform::Authenticate(answered);
  EXPECT_TRUE(answers.empty());
  Frames(1);
  EXPECT_EQ(answers, std::vector<bool>{true});
  EXPECT_NE(GamesPlatform::UserId(), "");

  GamesPlatform::SignOut();
  GamesPlatform::SetAccepting(false);
  {
    struct Screen : Tracked {
      void OnSignedIn(bool) { ADD_FAILURE() << "called after it was closed"; }
    } closed;
    GamesPlatform::Authenticate({&closed, &Screen::OnSignedIn});
  }
  GamesPlatform::Authenticate(answered);
  Frames(1);
  GamesPlatform::SetAccepting(true);
  EXPECT_EQ(answers, (std::vector<bool>{true, false}));
  EXPECT_EQ(GamesPlatform::UserId(), "");
  EXPECT_EQ(Outside::Calls().size(), 4u);
}

TEST_F(ServicesTest, EngagementMessagesReachTheirListeners) {
  struct Listener : Tracked, IEngagementMessageListener, IEngagementButtonListener {
    void OnShow(const std::string& format) override { heard += "show " + format + ";"; }
    void OnShowing(const std::string&) override {}
    void OnDismiss(const std::string& format) override { heard += "dismiss " + format; }
    void OnAction(const std::string& action) override { heard += action + ";"; }
    std::string heard;
  };
  auto listener = std::make_unique<Listener>();
  Engagement::SetMessageListener(listener.get());
  Engagement::SetButtonListener(listener.get());
  Engagement::ShowMessage("news");
  Engagement::PressButton("ui://show");
  Engagement::DismissMessage("news");
  Frames(1);
  EXPECT_EQ(listener->heard, "show news;ui://show;dismiss news");
  Engagement::DismissMessage("news");
  listener.reset();
  Frames(1);
  EXPECT_TRUE(problems.empty());
}

}  // namespace
