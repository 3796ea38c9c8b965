#include "game/ui/kit/currency/CurrencyButton.h"

#include "engine/toolkit/Sprite.h"
#include "game/cellar/Listening.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyAnimationController.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"
#include "game/ui/kit/popups/TachyraAmountPopupHub.h"
#include "json/Parser.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

using Costs = std::vector<Currency>;

// The button of the pop-up that asks before a purchase, for a player with 50 skystones and nothing else.
class CurrencyButtonTest : public PlayerUITest, protected Screen {
 protected:
  void SetUp() override {
    PlayerUITest::SetUp();
    SetHeld(Currency::Tempus, 50);
    SetHeld(Currency::HeroPoints, 0);
    UI().Show("importantftuepopup", std::string());
    Wait(0.1f);
    GenericPurchaseController::ShowPopup({.title = "Buy?",
                                          .body = "",
                                          .onOk = [this](PopupBehaviour&) { answers += "ok "; },
                                          .onCancel = [this](PopupBehaviour&) { answers += "cancel "; },
                                          .cost = {{Currency::Tempus, 50}}});
    Wait(0.5f);
    button = Root().GetInTree<CurrencyButton>();
    ASSERT_TRUE(button);
  }
  std::string Tap() {
    TapOn(button->Owner());
    Wait(0.2f);
    return std::exchange(answers, "");
  }

  Ref<CurrencyButton> button;
  std::string answers;
};

TEST_F(CurrencyButtonTest, OnlyWhoCanPayGetsThrough) {
  EXPECT_TRUE(Shows("Buy") && Shows("50") && Shows("Cancel"));
  EXPECT_EQ(Tap(), "ok ");
  const struct {
    std::optional<Costs> costs;
    CurrencyButtonOptions options;
    const char* price;
    bool on, pays;
  } cases[] = {
      {Costs{{"Tempus", 1500}}, {}, "1.5K", false, false},
      {Costs{{"Tempus", 5}, {"HeroPoints", 1}}, {}, "5", false, false},
      {Costs{}, {}, "", true, true},
      {std::nullopt, {}, "", false, false},
      {Costs{{"Tempus", 0}}, {}, "Free", true, true},
      {Costs{{"Tempus", 0}}, {.allowFreeText = false}, "0", true, true},
      {Costs{{"Tempus", 90}}, {.overrideAmountToUse = 90}, "90", true, true},
      {Costs{{"Tempus", 9}}, {.overrideAmountToUse = 8}, "9", false, false},
      {Costs{{"Unknown", 9}}, {}, "9", false, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    button->UpdateCurrency(c.costs, "Go", "", "", c.options);
    EXPECT_EQ(button->cost->Text(), c.price);
    EXPECT_EQ(button->IsEnableState(), c.on);
    EXPECT_EQ(Tap(), c.pays ? "ok " : "");
  }

  button->UpdateCurrency(Costs{{"Tempus", 40}}, "Go", "", "",
                         {.oldCurrency = {{"Tempus", 1200}}, .preOnClick = [&] { answers += "before "; }});
  EXPECT_TRUE(Shows("1,200") && Shows("40") && button->cost->Alpha() == 0);
  EXPECT_EQ(Tap(), "before ok ");
  button->UpdatePremiumCurrency("0.99", "Go");
  EXPECT_TRUE(!Shows("1,200") && Shows("0.99") && button->cost->Alpha() == 1);

  App().GetEventManager().TriggerEvent(ObjectEvent("StorePurchasedSuccessful"));
  EXPECT_EQ(answers, "cancel ");
}

TEST_F(CurrencyButtonTest, EachTapSoundsAsItWent) {
  std::string heard;
  Listening listening;
  listening.On(App().GetEventManager(), UISoundManager::PlayUISoundEventName,
               Action<const std::string&>([&](const std::string& sound) { heard += sound + " "; }));
  button->UpdateCurrency(Costs{{"Tempus", 60}}, "Go", "", "",
                         {.showInvalidClickMessage = false, .currencyPrompt = true});
  for (const int32_t held : {50, 60, 50}) {
    SetHeld(Currency::Tempus, held);
    Tap();
  }
  EXPECT_EQ(heard, "OutOfEnergy ConfirmPurchase OutOfEnergy ");
}

TEST_F(CurrencyButtonTest, AShortfallIsExplained) {
  const auto explanation = [&](const Currency& price, const CurrencyButtonOptions& options,
                               const char* text) {
    button->UpdateCurrency(Costs{{"Tempus", 1}, price}, "Go", "", "", options);
    EXPECT_EQ(Tap(), "");
    // It comes after the question, because both are equally important.
    Root().GetInTree<GenericPurchaseController>()->Close();
    Wait(0.2f);
    EXPECT_TRUE(Shows(text)) << text;
    Root().GetInTree<PopupBehaviour>()->Close();
    GenericPurchaseController::ShowPopup({.title = "", .body = ""});
    Wait(0.5f);
    button = Root().GetInTree<CurrencyButton>();
  };
  explanation({"HeroPoints", 2000}, {.currencyPrompt = true}, "This takes 2,000 gold.");
  explanation({"PvP", 3}, {.showInvalidClickMessage = false, .currencyPrompt = true},
              "Not enough arena tokens");
  explanation({"Alliance", 3}, {.showInvalidClickMessage = false, .currencyPrompt = true},
              "This takes 3 alliance seals. They are earned with an alliance, from level 6 on.");
  explanation({"Alliance", 1}, {.showInvalidClickMessage = false, .currencyPrompt = true},
              "This takes 1 alliance seal. They are earned with an alliance, from level 6 on.");
}

TEST_F(CurrencyButtonTest, PricesFollowTheAmount) {
  const auto data = std::make_shared<TachyraAmountPopupData>();
  data->maxAmount = 12;
  data->costs = {{"Tempus", 6}, {"Energy", 3}, {"HeroPoints", 70}};
  App().GetPopupManager().QueuePopup(TachyraAmountPopupHub::UIKey, data, 151, PopupImportance::Action);
  Wait(0.5f);
  const Ref<TachyraAmountPopupHub> popup = Root().GetInTree<TachyraAmountPopupHub>();
  const Ref<CurrencyButton> first = popup->Owner().GetInTree<CurrencyButton>();
  EXPECT_TRUE(Shows("72") && Shows("36") && !Shows("840") && !first->IsEnableState());
  TapOn(*popup->Owner().FindChild("Frame/DoublePrev"));
  Wait(0.2f);
  EXPECT_TRUE(Shows("42") && Shows("21") && first->IsEnableState());
}

using CurrencyAnimationTest = WorldTest;

TEST_F(CurrencyAnimationTest, CountsUpToWhatItsLabelSaid) {
  const Template layout(Layout::Read(
      Json::Parser::Parse(
          R"({"components": ["Label", {"class": "CurrencyAnimationController", "Text": ":Label"}]})"),
      "Amount"));
  for (const std::string text : {"123,456,789", "x2"}) {
    const Ref<Object> amount = Object::Copy(layout.Root());
    const Ref<Label> label = amount->Get<Label>();
    label->SetText(text);
    Frames(1);
    amount->Get<CurrencyAnimationController>()->SetVisible(true);
    EXPECT_EQ(label->Text(), text == "x2" ? text : "1");
    EXPECT_EQ(label->Alpha(), 0);
    Frames(15);
    EXPECT_EQ(label->Text(), text);
    EXPECT_EQ(label->Alpha(), 1);
  }
}

}  // namespace
