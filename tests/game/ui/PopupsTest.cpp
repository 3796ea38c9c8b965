#include "engine/input/Input.h"
#include "engine/objects/Layout.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextureWidget.h"
#include "game/cellar/EventManager.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/UILabelURLHandler.h"
#include "game/ui/framework/popups/BusyConnectionPopup.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/popups/InfoPopupHub.h"
#include "game/ui/kit/popups/TachyraAmountPopupHub.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "json/Parser.h"
#include "tests/game/app/AppTest.h"
#include "tests/game/ui/Screen.h"

namespace {

namespace fs = std::filesystem;

// A small application with the real layouts. Checks what the player sees, and what the buttons do.
class PopupsTest : public AppTest, protected Screen {
 protected:
  PopupsTest() {
    const fs::path built = fs::read_symlink("/proc/self/exe").parent_path() / "package/Resources";
    const fs::path resources = folder.Path() + "/package/Resources";
    fs::remove_all(resources / "Prefabs");
    fs::copy_file(built / "Data/UIPrefabPaths.json", resources / "Data/UIPrefabPaths.json",
                  fs::copy_options::overwrite_existing);
    for (const fs::directory_entry& entry : fs::directory_iterator(built)) {
      const fs::path here = resources / entry.path().filename();
      if (!fs::exists(here)) fs::create_symlink(entry.path(), here);
    }
    Start();
  }

  static UIManager& UI() { return App().GetUIManager(); }
  static void Drag(Vec2 from, Vec2 to) {
    using Kind = InputEvent::Kind;
    constexpr int32_t steps = 20;
    for (int32_t i = 0; i <= steps; ++i) {
      const Kind kind = i == 0 ? Kind::FingerDown : i == steps ? Kind::FingerUp : Kind::FingerMove;
      Input::Add({kind, 0, from + (to - from) * (static_cast<float>(i) / steps), 0, ""});
      Frames(1);
    }
  }
  static void Click(const std::string& text) {
    const Ref<UIButton> button = ButtonThatSays(text);
    ASSERT_TRUE(button) << "there is no button " << text;
    TapOn(button->Owner());
    Frames(4);
  }
};

TEST_F(PopupsTest, EveryListedLayoutLoads) {
  const std::string table = ReadFile(folder.Path() + "/package/Resources/Data/UIPrefabPaths.json").value();
  for (const auto [key, path] : Json::Parser::Parse(table).Members()) {
    EXPECT_TRUE(UI().InstantiateUIElement(std::string(key), &Root())) << key;
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(PopupsTest, WhatTheApplicationSaysHasItsWayOut) {
  std::string answers;
  const auto ask = [&](const std::string& cancel) {
    SystemPopups::Queue({.title = "Lost",
                         .body = "No way",
                         .okButton = "Again",
                         .cancelButton = cancel,
                         .onOk = [&] { answers += "ok "; },
                         .onCancel = [&] { answers += "cancel "; },
                         .onClosed = [&] { answers += "closed "; }});
    Frames(3);
    EXPECT_TRUE(Shows("Lost") && Shows("No way"));
  };
  ask("Later");
  Click("Again");
  EXPECT_EQ(std::exchange(answers, ""), "ok closed ");
  EXPECT_FALSE(Shows("Lost"));

  ask("Later");
  Click("Later");
  EXPECT_EQ(std::exchange(answers, ""), "cancel closed ");

  ask("");
  EXPECT_FALSE(ButtonThatSays("Later"));
  Input::Press(Key::Escape);
  Frames(4);
  EXPECT_EQ(std::exchange(answers, ""), "closed ") << "the back key";
  EXPECT_FALSE(Shows("Lost"));

  // If a pop-up closes without an answer, the code that waits for it can still go on.
  ask("");
  App().GetPopupManager().CancelPopup(SystemPopups::Open().back().guid);
  Frames(3);
  EXPECT_EQ(answers, "closed ");
  EXPECT_TRUE(SystemPopups::Open().empty());
}

TEST_F(PopupsTest, ACancelButtonWithoutAnActionOfItsOwnDoesWhatOkDoes) {
  int oks = 0;
  const auto ok = [&](PopupBehaviour& popup) {
    ++oks;
    popup.Close();
  };
  Helpers::QueueConfirmPopup(
      {.title = "Sure?", .body = "", .okButton = "Yes", .onOk = ok, .cancelButton = "No"});
  Frames(3);
  Click("No");
  EXPECT_EQ(oks, 1);
  EXPECT_FALSE(Shows("Sure?"));
}

TEST_F(PopupsTest, ActionsTakeTheirTurn) {
  std::string order;
  Helpers::QueueBasicPopup(
      "First", "", "Fine", [&] { order += "closed "; }, true, PopupImportance::Important);
  Helpers::QueueActionPopup([&](PopupBehaviour& popup) {
    order += "action ";
    popup.Close();
  });
  Frames(5);
  EXPECT_EQ(order, "");
  Click("Fine");
  Frames(3);
  EXPECT_EQ(order, "closed action ");
  EXPECT_FALSE(App().GetPopupManager().IsShowingGlobalPopup());
}

TEST_F(PopupsTest, AnAmountStaysWithinItsBounds) {
  int32_t chosen = -1;
  const auto data = std::make_shared<TachyraAmountPopupData>();
  data->maxAmount = 12;
  data->amountUpdateFnc = [&](int32_t amount) { chosen = amount; };
  App().GetPopupManager().QueuePopup(TachyraAmountPopupHub::UIKey, data, UILayerEnums::ConfirmationLayer);
  Frames(3);
  const Ref<TachyraAmountPopupHub> popup = Root().GetInTree<TachyraAmountPopupHub>();
  ASSERT_TRUE(popup);
  EXPECT_TRUE(Shows("12"));
  EXPECT_FALSE(popup->Owner().FindChild("Frame/Next")->Get<UIButton>()->IsEnabled());
  for (const char* amount : {"7", "2", "1"}) {
    popup->DoublePrev();
    EXPECT_TRUE(Shows(amount)) << amount;
  }
  popup->Tachyra();
  Frames(3);
  EXPECT_EQ(chosen, 1);
  EXPECT_FALSE(popup);
}

TEST_F(PopupsTest, TheBusyOverlayShowsNothingInItsFirstSecond) {
  App().OnNetworkBlockingConnectionsChanged(1);
  App().OnNetworkBlockingConnectionsChanged(2);
  Frames(9);
  const std::vector<Ref<BusyConnectionPopup>> popups = Root().GetAllInTree<BusyConnectionPopup>();
  ASSERT_EQ(popups.size(), 1u);
  const Ref<Widget> scrim = popups[0]->Owner().FindChild("Scrim")->Get<Widget>();
  EXPECT_EQ(scrim->Alpha(), 0);
  Frames(6);
  EXPECT_GT(scrim->Alpha(), 0.5f);
  const Ref<TextureWidget> card = popups[0]->Owner().GetInTree<TextureWidget>();
  std::vector<Ref<Texture>> faces;
  for (int32_t frame = 0; frame < 225; ++frame) {
    Frames(1, 0.02f);
    if (faces.empty() || faces.back() != card->MainTexture()) faces.push_back(card->MainTexture());
  }
  EXPECT_TRUE(faces.size() >= 3 && faces.size() <= 6)
      << "at most one new face a second, but " << faces.size();
  App().OnNetworkBlockingConnectionsChanged(0);
  Frames(1);
  EXPECT_FALSE(scrim);
}

TEST_F(PopupsTest, ALongTextBeginsAtTheTopAndAShortOneStandsInTheMiddle) {
  for (const bool isLong : {false, true}) {
    Helpers::QueueBasicPopup("Title", isLong ? std::string(40, '\n') + "End" : "Short");
    Frames(3);
    const Ref<ScrollView> view = Root().GetInTree<ScrollView>();
    const auto text = view->Owner().GetInTree<Label>()->WorldCorners(),
               window = view->Owner().Get<Area>()->WorldCorners();
    const auto height = [&](const std::array<Vec3, 4>& corners) {
      return isLong ? corners[1].y : (corners[0].y + corners[1].y) / 2;
    };
    EXPECT_NEAR(height(text), height(window), 0.03f) << isLong;
    Drag({640, 320}, {640, 420});
    EXPECT_EQ(view->Owner().GetInTree<Label>()->WorldCorners()[1].y > text[1].y + 0.1f, isLong);
    Input::Press(Key::Escape);
    Frames(3);
  }
}

TEST_F(PopupsTest, TabsAndPagesOfAnInformationFollowEachOther) {
  const Ref<InfoPopupHub> info = Layout::Show("Prefabs/Gallery/Info")->Get<InfoPopupHub>();
  UI().AppendToLayer(60, *info);
  Frames(10);
  const auto sprite = [&](const char* tab) {
    return info->Owner().FindChild(tab)->Get<Sprite>()->SpriteName();
  };
  const Ref<Object> lastPage = info->Owner().FindChild("Frame/View/Pages/2");
  EXPECT_EQ(sprite("Frame/First"), "tab_selected");
  TapOn(*info->Owner().FindChild("Frame/Third"));
  Frames(20);
  EXPECT_NEAR(lastPage->Position().x, 0, 0.01f);
  EXPECT_EQ(sprite("Frame/First"), "tab");

  Drag({400, 290}, {880, 290});
  Frames(40);
  EXPECT_EQ(info->CurrentTabIndex(), 1);
  EXPECT_EQ(sprite("Frame/Second"), "tab_selected");
}

TEST_F(PopupsTest, TheTutorialsMessageStandsWhereItIsToldUntilItsEvent) {
  const auto top = ImportantFTUEUIController::Show("Up", PivotPoint::TopRight, 180, false);
  const auto bottom = ImportantFTUEUIController::Show("Down", PivotPoint::Bottom, 151, true);
  Frames(2);
  EXPECT_GT(top->Owner().GetInTree<Label>()->Owner().Position().y, 0.3f);
  EXPECT_LT(bottom->Owner().GetInTree<Label>()->Owner().Position().y, -0.3f);
  EXPECT_FALSE(top->Owner().GetInTree<TextureWidget>());
  EXPECT_TRUE(bottom->Owner().GetInTree<TextureWidget>());
  App().GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
  EXPECT_TRUE(!top && bottom) << "each event closes one";
}

TEST_F(PopupsTest, ATapOnALinkGoesToTheRouter) {
  std::string url;
  App().GetURLHandler().AddURLConfig(
      "game", "go", [&](const std::string& its, const URLHandler::Arguments&, bool&) { url = its; });
  Helpers::QueueConfirmPopup({.title = "", .body = "[url=game://go?a=1]WWWWWWW[/url]"});
  Frames(3);
  Object& text = *Root().GetInTree<PopupBehaviour>()->Owner().FindChild("Frame/Text");
  text.Add<BoxCollider>();
  text.Get<Widget>()->SetFitsCollider(true);
  text.Add<UILabelURLHandler>();
  TapOn(text);
  Frames(3);
  EXPECT_EQ(url, "game://go?a=1");
}

// --- things above the screens

TEST_F(PopupsTest, ATapReachesOnlyWhatLiesHighest) {
  std::string clicks;
  const auto ask = [&](const char* name, LayerIndex layer) {
    Helpers::QueueConfirmPopup({.title = "",
                                .body = "",
                                .okButton = "Yes",
                                .onOk = [&clicks, name](PopupBehaviour&) { clicks += name; },
                                .layer = layer,
                                .importance = PopupImportance::Normal,
                                .uiGroup = name});
  };
  UI().Show("importantftuepopup", std::string());
  Frames(2);
  ask("high ", 151);
  ask("low ", 143);
  Frames(3);
  Click("Yes");
  InputBlocker::PushBlock();
  InputBlocker::PushBlock();
  InputBlocker::PopBlock();
  Frames(1);
  Click("Yes");
  EXPECT_EQ(clicks, "high ");
  InputBlocker::PopBlock();
  InputBlocker::PopBlock();
  Click("Yes");
  EXPECT_EQ(clicks, "high high ");

  InputBlocker::PushBlock();
  App().Relaunch();
  Frames(10);
  EXPECT_EQ(InputBlocker::Count(), 0) << "who held it is gone with the restart";
}

TEST_F(PopupsTest, AFadeHidesTheSwitchAndHoldsEverythingElse) {
  const auto show = [](const char* key, const char* text, SingleUseCallback<> done) {
    UI().Show(key, std::string(text), 0, 60, UITransitionManager::FadeOutInViaBlack(), std::move(done));
  };
  const Ref<Widget> black = App().GetFullscreenFadeToColor()->FadeOverlay;
  bool done = false;
  show("importantftuepopup", "First", [&] { done = true; });
  show("importantftuepopup", "Second", {});
  float time = 0, alphaAtSwitch = -1;
  for (; !done && time < 2; time += 0.01f) {
    Input::Press(Key::Escape);
    Frames(1, 0.01f);
    if (alphaAtSwitch < 0 && Shows("First")) alphaAtSwitch = black->Alpha();
    EXPECT_FALSE(Shows("Second"));
    if (time > 0.2f) break;
  }
  EXPECT_TRUE(InputBlocker::Active());
  for (; !done && time < 2; time += 0.01f) Frames(1, 0.01f);
  EXPECT_TRUE(time >= 0.27f && time < 0.4f) << time;
  EXPECT_EQ(alphaAtSwitch, 1);
  EXPECT_TRUE(Shows("First")) << "the back key was dead";

  show("unlisted", "", {});
  Frames(20);
  EXPECT_TRUE(Shows("Second"));
  EXPECT_FALSE(black->Owner().Active() || InputBlocker::Active()) << "also after a screen that is not there";
}

TEST_F(PopupsTest, AFadeThatIsOvertakenKeepsNobodyWaiting) {
  const Ref<FadeToColorController> fade = App().GetFadeToColor();
  std::string order;
  fade->FadeOut({}, 1, [&] { order += "out "; });
  Frames(2);
  fade->AddCallbackOnFadeComplete([&] { order += "too "; });
  fade->FadeIn({}, 0.3f, [&] { order += "in "; });
  EXPECT_EQ(order, "out too ");
  EXPECT_EQ(fade->FadeOverlay->Alpha(), 1);
  fade->FadeOut({}, 0.3f, {});
  EXPECT_EQ(fade->FadeOverlay->Alpha(), 1) << "what it had hidden flashes up";
  fade->FadeIn({}, 0.3f, {});
  Frames(5);
  fade->FadeOut({}, 0, [&] { order += "now "; });
  EXPECT_EQ(fade->FadeOverlay->Alpha(), 1);
  fade->FadeOut({}, 1, [&] { order += "again "; });
  EXPECT_EQ(order, "out too in now again ");
  EXPECT_TRUE(fade->IsFadedOut() && fade->FadeOverlay->Alpha() == 0);
}

// The tutorial points at a button by darkening everything else.
TEST_F(PopupsTest, ATapThroughTheHoleReachesTheTargetOnce) {
  int clicks = 0, callbacks = 0;
  UI().Show("importantftuepopup", std::string("Look here"));
  Frames(3);
  const Ref<Object> target = Layout::Show("Prefabs/Pieces/Button");
  target->SetParent(UI().GetOrCreateUIRootNode());
  target->Get<UIButton>()->onClick.Set([&] { ++clicks; });
  const auto params = std::make_shared<UIHighlightControllerParams>();
  params->eventManager = &App().GetEventManager();
  params->highlight = &target->Add<UIHighlight>();
  params->clickCallback = [&] { ++callbacks; };
  UI().MakeHighlightCurrent(UILayerEnums::FTUEHighlightLayer, std::string(UIHighlightController::UIKey),
                            params);
  Frames(8);
  EXPECT_EQ(UI().GetHighlighted(), params->highlight);
  const Ref<UIHighlightController> overlay = Root().GetInTree<UIHighlightController>();
  ASSERT_TRUE(overlay);
  const Ref<UIButton> hole = overlay->Owner().FindChild("Tap")->Get<UIButton>();
  hole->OnClick();
  hole->OnClick();
  Frames(1);
  EXPECT_EQ(clicks, 0) << "it fades first";
  Frames(5);
  EXPECT_EQ(clicks, 1);
  EXPECT_EQ(callbacks, 1);
  EXPECT_FALSE(overlay);
  EXPECT_FALSE(UI().GetHighlighted());
}

TEST_F(PopupsTest, AButtonForOneClick) {
  Helpers::QueueConfirmPopup({.title = "Sure?", .body = "", .okButton = "Yes"});
  Frames(3);
  const Ref<UIButton> button = ButtonThatSays("Yes");
  ASSERT_TRUE(button);
  int clicks = 0;
  button->singleUse = true;
  button->onClick.Set([&] { ++clicks; });
  button->OnClick();
  button->OnClick();
  EXPECT_EQ(clicks, 1);
}

}  // namespace
