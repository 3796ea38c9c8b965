#include "engine/device/Preferences.h"
#include "game/assets/audio/MusicManager.h"
#include "game/assets/audio/SoundManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/system/options/CustomerServiceController.h"
#include "game/system/rating/RateMeUIController.h"
#include "game/system/rating/RateMeUIHub.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct OptionsTest : HubTest {
  void Write(const std::string& field, const std::string& text) {
    Tap(field);
    Input::Type(text);
    Pass(0.1f);
  }
};

TEST_F(OptionsTest, EachChangeLasts) {
  Tap("AnchorTopRight");
  Look("options");
  Tap("Frame/Music");
  EXPECT_FALSE(App().GetMusicManager().MusicEnabled());
  const auto isHeard = [] { return App().GetSoundManager().GetNumChannelsSoundPlayingOn("sound_tap") > 0; };
  Tap("Frame/Sound");
  EXPECT_FALSE(isHeard());
  Input::Tap(Reach("Frame/Sound"));
  EXPECT_TRUE(Until(isHeard)) << "there is sound again";
  const QualitySettingsManager& quality = App().GetQualitySettingsManager();
  const std::string before = quality.QualitySettingsLevel();
  Tap("Buttons/Quality");
  EXPECT_NE(quality.QualitySettingsLevel(), before);
  Write("Frame/Name", "Nobody");
  Back();  // the first press only cancels the typing
  EXPECT_TRUE(Says(App().GetProfile().ProfileData().Name));
  Write("Frame/Name", "Marlow of the very long and winding road to the mill");
  Input::Press(Key::Enter);
  Settle();
  const std::string kept = App().GetProfile().ProfileData().Name;
  EXPECT_EQ(static_cast<int32_t>(kept.size()), App().GetGlobalConfig().maxProfileNameLength);
  EXPECT_TRUE(kept.starts_with("Marlow of"));
  EXPECT_TRUE(Says(kept));

  const std::string chosen = quality.QualitySettingsLevel();
  EXPECT_EQ(GoHome(), 1);
  App().Relaunch();
  ASSERT_TRUE(Until([] { return !IsBooted(); }) && Until([] { return IsBooted() && IsInHub(); }));
  EXPECT_EQ(App().GetProfile().ProfileData().Name, kept);
  EXPECT_EQ(App().GetQualitySettingsManager().QualitySettingsLevel(), chosen);
  EXPECT_FALSE(App().GetMusicManager().MusicEnabled());
}

TEST_F(OptionsTest, ANameThatIsRefusedIsNotShown) {
  Tap("AnchorTopRight");
  server.Refuse("RenameUser");
  Write("Frame/Name", "Nobody");
  Input::Press(Key::Enter);
  Settle();
  server.Refuse("");
  EXPECT_TRUE(Reads("the old one stays"));
  Back();
  EXPECT_TRUE(Says(App().GetProfile().ProfileData().Name) && !Reads("Nobody"));
}

TEST_F(OptionsTest, ANameIsTypedWithAGamepadInHand) {
  const auto push = [&](PadButton button) {
    Input::Add({InputEvent::Kind::PadDown, static_cast<int32_t>(button)});
    Input::Add({InputEvent::Kind::PadUp, static_cast<int32_t>(button)});
    Pass(0.3f);
  };
  const auto type = [&](const std::string& name, PadButton end) {
    for (int32_t row = 0; row < 4; ++row) push(PadButton::Up);
    push(PadButton::A);
    Input::Type(name);
    Pass(0.2f);
    EXPECT_TRUE(Reads(name));
    push(end);
    Settle();
  };
  Tap("AnchorTopRight");
  type("Nobody", PadButton::B);
  EXPECT_FALSE(Reads("Nobody"));
  type("Marlow", PadButton::Down);
  EXPECT_EQ(App().GetProfile().ProfileData().Name, "Marlow");
}

TEST_F(OptionsTest, TheWaysToOthersLeadBack) {
  Tap("AnchorTopRight");
  Tap("Buttons/Credits");
  EXPECT_TRUE(Says("FreeType"));
  Look("credits");
  Back();
  Tap("Buttons/Account");
  Look("sign-out");
  Back();
  Tap("Buttons/Language");
  Input::Tap(Screen::PixelOf(*Screen::Named("Languages/Language").back()));
  Settle();
  EXPECT_TRUE(Reads("Chat: ") && !Reads("Chat: English")) << "the last of them has been chosen";
  EXPECT_EQ(GoHome(), 1);
  App().GetUIManager().AppendToLayer(UILayerEnums::DefaultPopupLayer, "gatewaypopup");
  Look("upgrade");
  Tap("Okay");
  EXPECT_EQ(GoHome(), 0);
}

TEST_F(OptionsTest, ALetterForHelpIsCheckedAndSent) {
  const auto fill = [this] {
    Tap("AnchorTopRight");
    Tap("Buttons/Support");
    Write("Frame/Email", "marlow@ostrel.example");
    Write("Frame/Issue", "The goose has eaten my boots.");
  };
  Tap("AnchorTopRight");
  Tap("Buttons/Support");
  Look("support-empty");
  Tap("Frame/Submit");
  EXPECT_TRUE(Says("Please check the email address."));
  Back();
  Write("Frame/Email", "marlow@ostrel.example");
  Tap("Frame/Submit");
  EXPECT_TRUE(Says("Please write a few words about what happened."));
  Back();
  const auto form = World::FindFirst<CustomerServiceController>();
  EXPECT_EQ(form->GetQuestionTypeParatureID(), "632");
  Tap("Frame/Question");
  Look("support-questions");
  Back();
  ASSERT_TRUE(form) << "only the list has closed";
  Tap("Frame/Question");
  Tap("Something is broken");
  EXPECT_EQ(form->GetQuestionTypeParatureID(), "635");
  GoHome();
  Cross({.open = fill, .button = "Frame/Submit", .action = "CustomerService"});
}

TEST_F(OptionsTest, WhoLikesTheGameIsAskedOnceInAWhile) {
  RateMeUIHub::flagForShow("showRateMeRankUp", "characterRankUp", "vesh2");
  EXPECT_FALSE(RateMeUIHub::Show()) << "there is no page to rate the game on";
  App().GetGlobalConfig().androidStoreReviewURL = "https://ostrel.example/rate";
  ASSERT_TRUE(RateMeUIHub::Show());
  Settle();
  Look("rate-me");
  Tap("Texts/No");
  EXPECT_TRUE(Says("What is missing?"));
  Pass(0.6f);
  Look("rate-me-no");
  Tap("Texts/Yes");
  EXPECT_TRUE(World::FindFirst<CustomerServiceController>());
  EXPECT_EQ(GoHome(), 1);
  RateMeUIHub::flagForShow("showRateMeRankUp", "characterRankUp", "vesh3");
  EXPECT_FALSE(RateMeUIHub::Show()) << "once in a run is enough";
}

}  // namespace
