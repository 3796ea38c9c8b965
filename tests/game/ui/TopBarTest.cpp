#include "engine/toolkit/Grid.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/currency/CurrencyContainerController.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "game/ui/kit/widgets/NativeShareController.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

class TopBarTest : public PlayerUITest {
 protected:
  void Show(UITopBarHub::UITopBarParams params) {
    if (!screen) screen = &Object::Create("Screen")->Add<UIElement>();
    bar = UITopBarHub::Show(*screen, std::move(params));
    Wait(0.1f);
  }
  Ref<Label> LabelOf(const char* currency, const char* name = "Amount") const {
    return bar->TryGetCurrencyTransform(currency)->FindChild(name)->Get<Label>();
  }
  int32_t WidthOf(const char* currency) const {
    return bar->TryGetCurrencyTransform(currency)->Get<Widget>()->Width();
  }

  Ref<UIElement> screen;
  Ref<UITopBarHub> bar;
};

TEST_F(TopBarTest, CountersFollowThePurse) {
  SetHeld(Currency::HeroPoints, 2000);
  Show({.name = "Market", .currencies = {Currency::HeroPoints, Currency::Energy}});
  EXPECT_TRUE(Screen::Shows("Market"));
  EXPECT_EQ(LabelOf(Currency::HeroPoints)->Text(), "2,000");
  EXPECT_EQ(LabelOf(Currency::Energy)->Text(), "60/60");
  EXPECT_FALSE(LabelOf(Currency::Energy, "Timer")->Owner().Active());

  SetHeld(Currency::HeroPoints, 123456789);  // more digits than a float can store
  ASSERT_TRUE(App().GetProfile().TryDeductCurrency(Currency::Energy, 30));
  std::set<std::string> steps;
  int32_t contradictions = 0;
  for (int32_t frame = 0; frame < 50; ++frame) {
    Wait(0.05f);
    steps.insert(LabelOf(Currency::HeroPoints)->Text());
    contradictions +=
        LabelOf(Currency::Energy)->Text() == "60/60" && LabelOf(Currency::Energy, "Timer")->Owner().Active();
  }
  EXPECT_LE(contradictions, 1) << "nothing is due while the counter is full";
  EXPECT_GT(steps.size(), 10u) << "it counts";
  EXPECT_EQ(LabelOf(Currency::HeroPoints)->Text(), "123,456,789");
  EXPECT_EQ(LabelOf(Currency::Energy)->Text(), "30/60");
  EXPECT_TRUE(LabelOf(Currency::Energy, "Timer")->Owner().Active());

  bar->TryGetCurrencyTransform(Currency::Energy)->Get<LongTouchTooltipInitiator>()->InitiateNow();
  Wait(0.1f);
  EXPECT_TRUE(Screen::Shows("Energy"));

  const int32_t widest = WidthOf(Currency::HeroPoints);
  SetHeld(Currency::HeroPoints, 5);
  bar->ForceUpdateCurrencyViews(Currency::HeroPoints);
  EXPECT_EQ(LabelOf(Currency::HeroPoints)->Text(), "5");
  Wait(0.1f);
  EXPECT_EQ(WidthOf(Currency::HeroPoints), widest);
  for (const char* inOneLanguage : {"1,234,567", "1.234.567", "1\u00A0234\u00A0567", "1\u202F234\u202F567"})
    EXPECT_EQ(CurrencyContainerController::calcWidth(inOneLanguage), 106) << inOneLanguage;
}

TEST_F(TopBarTest, AHerosTalentPointsAreNotThePlayers) {
  CharacterManager& heroes = App().GetProfile().CharacterManager();
  const std::string hero = heroes.OwnedCharacters().at(0)->ProtoID();
  const Json::Value record = Json::Value::Object(
      {{"ID", "1"}, {"ProtoID", hero}, {"Rank", 1}, {"Level", 1}, {"AscendedTalentPoints", 7}});
  heroes.Load(Json::Value::Object({{"OwnedCharacters", Json::Value::Array({record})}}));
  Show({.currencies = {Currency::TalentPoints}, .characterProtoId = hero});
  SetHeld(Currency::TalentPoints, 99);
  Wait(2.5f);
  EXPECT_EQ(LabelOf(Currency::TalentPoints)->Text(), "7");
  Show({.currencies = {Currency::TalentPoints}});
  EXPECT_EQ(LabelOf(Currency::TalentPoints)->Text(), "99");
}

TEST_F(TopBarTest, ThereIsOneBarWithWhatWasAskedForLast) {
  Show({.name = "First"});
  Show({.name = "Second", .includeNativeShare = true, .currencies = {Currency::Tempus, Currency::PvP}});
  EXPECT_FALSE(Screen::Shows("First"));
  EXPECT_EQ(bar->TryGetCurrencyTransform("nativeShare")->Get<NativeShareController>()->Name(), "Second");

  App().GetGlobalConfig().enableNativeShare = false;
  bar->RebuildCurrencies(App(), {.currencies = {Currency::PvP}});
  const Ref<Object> table = bar->TryGetCurrencyTransform(Currency::PvP)->Parent();
  EXPECT_EQ(table->ChildCount(), 1);
  EXPECT_FALSE(bar->TryGetCurrencyTransform(Currency::Tempus));
  EXPECT_TRUE(Screen::Shows("Second"));

  const Ref<Object> home = bar->Owner().FindChild("Edge/Bar/HomeButton");
  const Vec3 tablePlace = table->Position(), homePlace = home->Position();
  bar->tweenInFromTop(0.5f);
  Wait(0.1f);
  EXPECT_GT(home->Position().y, homePlace.y);
  Wait(0.6f);
  EXPECT_EQ(table->Position(), tablePlace);
  EXPECT_EQ(home->Position(), homePlace);

  bool warned = false;
  bar->OnHomePreFunction = [&] { warned = true; };
  Screen::TapOn(*home);
  EXPECT_TRUE(Until([] { return IsIn("SkyholmState"); }));
  EXPECT_TRUE(warned);
}

TEST_F(TopBarTest, ItGoesWithItsScreen) {
  Show({.name = "Market"});
  Object::Destroy(&screen->Owner());
  EXPECT_FALSE(bar);
}

}  // namespace
