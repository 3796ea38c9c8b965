#include "engine/toolkit/Toggle.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/profile/Profile.h"
#include "game/system/account/GDPRAcceptPopupController.h"
#include "game/system/account/GDPROptionsUIController.h"
#include "tests/game/app/BootFixture.h"

namespace {

class ConsentTest : public ServedBootTest {
 protected:
  // Pretends that according to the server, the law of this device's country requires consent.
  void BootUnderTheLaw(const std::string& terms, const std::string& privacy) {
    ASSERT_TRUE(Until([] {
      const Ref<Phase> phase = OstrelApp::Instance() ? App().GetActivePhase() : nullptr;
      return phase && Json::ClassName(typeid(*phase)) == "PhaseTrackingInit";
    }));
    App().GetRuntimeVarsManager().LoadData(
        Json::Value::Object({{"GDPR_COUNTRIES", "[\"" + Device::Country() + "\"]"},
                             {"GDPR_TERMS_OF_USE_URL", terms},
                             {"GDPR_PRIVACY_POLICY_URL", privacy}}));
  }
  bool Shows(const std::string& part) {
    const auto says = [&](const Ref<Label>& label) { return label->Text().find(part) != std::string::npos; };
    return Until([&] { return std::ranges::any_of(World::FindAll<Label>(), says); });
  }
  Ref<GDPROptionsUIController> OpenOptions() {
    EXPECT_TRUE(
        Until([] { return !Options() && !App().IsBusyConnecting() && !App().GetUIManager().QueueIsBusy(); }));
    GDPROptionsUIController::Show();
    EXPECT_TRUE(Until([] { return Options() != nullptr; }));
    return Options();
  }
  static Ref<GDPROptionsUIController> Options() { return World::FindFirst<GDPROptionsUIController>(); }
};

TEST_F(ConsentTest, TheStartWaitsUntilTheServerHasNotedTheTerms) {
  std::string opened;
  Device::SetBrowser({this, [&](const std::string& url) { opened = url; }});
  Scene::Load("StartScene");
  BootUnderTheLaw("https://law.example/terms", "https://law.example/privacy");
  EXPECT_TRUE(Shows("https://law.example/terms"));
  Look("consent");
  TapWhatSays("Privacy");
  EXPECT_EQ(opened, "https://law.example/privacy");
  Device::SetBrowser({});
  Input::Press(Key::Escape);
  EXPECT_FALSE(Until(IsBooted));
  TapWhatSays("I agree");
  EXPECT_TRUE(Until(IsBooted));
  EXPECT_FALSE(World::FindFirst<GDPRAcceptPopupController>());

  App().Relaunch();
  BootUnderTheLaw("", "");
  EXPECT_TRUE(Until(IsBooted)) << "who has agreed is never asked again";
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(ConsentTest, OneBadAddressBringsBothUsualOnesAndAFailureAnotherTry) {
  Scene::Load("StartScene");
  BootUnderTheLaw("https://law.example/terms", "https://");
  EXPECT_TRUE(Shows("https://ostrel.example/terms"));
  App().GetNetworkManager().SetOfflineMode(true);
  App().GetNetworkManager().SetFailConnectionPercent(100);
  TapWhatSays("I agree");
  EXPECT_TRUE(Shows("could not be noted"));
  TapWhatSays("Not now");
  TapWhatSays("I agree");
  EXPECT_FALSE(Until(IsBooted));
  App().GetNetworkManager().SetOfflineMode(false);
  TapWhatSays("Try again");
  EXPECT_TRUE(Until(IsBooted));
  EXPECT_FALSE(World::FindFirst<GDPRAcceptPopupController>());
}

TEST_F(ConsentTest, ConsentsChangeOnlyByTheServer) {
  Boot();
  App().GetProfile().ProfileData().GdprData["1a"] = "y";
  EXPECT_FALSE(OpenOptions()->Consent1aToggle->Value());
  EXPECT_TRUE(Shows("Player " + App().GetNetworkManager().AccountID()));
  Look("consent-options");
  TapWhatSays("Use data about how I play to improve the game");
  TapWhatSays("Continue");

  EXPECT_TRUE(OpenOptions()->Consent1bToggle->Value());
  EXPECT_FALSE(Options()->Consent1aToggle->Value());
  TapWhatSays("Use data about how I play to improve the game");
  TapWhatSays("Cancel");
  EXPECT_TRUE(OpenOptions()->Consent1bToggle->Value());
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
