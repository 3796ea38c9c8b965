#include "engine/input/Input.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/Helpers.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/BusyConnectionPopup.h"
#include "game/ui/framework/popups/TachyraAmountPopupHub.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UIHighlightController.h"
#include "json/Parser.h"
#include "tests/game/app/AppTest.h"

namespace {

namespace fs = std::filesystem;

// A small application with the real layouts: what the player sees, and what the buttons do.
class PopupsTest : public AppTest {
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

  static Ref<Object> Root() { return App().GetUIManager().GetOrCreateUIRootNode(); }
  static Ref<UIButton> ButtonThatSays(const std::string& text) {
    for (const Ref<Label>& label : Root()->GetAllInTree<Label>()) {
      const Ref<UIButton> button = label->Owner().GetInParents<UIButton>();
      if (label->Text() == text && button) return button;
    }
    return nullptr;
  }
  static bool Shows(const std::string& text) {
    return std::ranges::any_of(Root()->GetAllInTree<Label>(),
                               [&](const Ref<Label>& label) { return label->Text() == text; });
  }
  static void Click(const std::string& text) {
    const Ref<UIButton> button = ButtonThatSays(text);
    ASSERT_TRUE(button) << "there is no button " << text;
    button->OnClick();
    Frames(3);
  }
};

TEST_F(PopupsTest, EveryListedLayoutLoads) {
  const std::string table = ReadFile(folder.Path() + "/package/Resources/Data/UIPrefabPaths.json").value();
  for (const auto [key, path] : Json::Parser::Parse(table).Members()) {
    EXPECT_TRUE(App().GetUIManager().InstantiateUIElement(std::string(key), Root())) << key;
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

  // One that goes without an answer still lets whoever waits go on.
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
  Helpers::QueueConfirmPopup("Sure?", "", ok, "Yes", {}, "No");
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
  const Ref<TachyraAmountPopupHub> popup = Root()->GetInTree<TachyraAmountPopupHub>();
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
  const std::vector<Ref<BusyConnectionPopup>> popups = Root()->GetAllInTree<BusyConnectionPopup>();
  ASSERT_EQ(popups.size(), 1u);
  const Ref<Widget> scrim = popups[0]->Owner().FindChild("Scrim")->Get<Widget>();
  EXPECT_EQ(scrim->Alpha(), 0);
  Frames(6);
  EXPECT_GT(scrim->Alpha(), 0.5f);
  App().OnNetworkBlockingConnectionsChanged(0);
  Frames(1);
  EXPECT_FALSE(scrim);
}

// The tutorial's way of saying "here": everything is dark but one button.
TEST_F(PopupsTest, ATapThroughTheHoleReachesTheTargetOnce) {
  int clicks = 0, callbacks = 0;
  App().GetUIManager().Show("importantftuepopup", std::string("Look here"));
  Frames(3);
  Helpers::QueueConfirmPopup(
      "Sure?", "", [&](PopupBehaviour&) { ++clicks; }, "Yes");
  Frames(3);
  const auto params = std::make_shared<UIHighlightControllerParams>();
  params->eventManager = &App().GetEventManager();
  params->highlight = &ButtonThatSays("Yes")->Owner().Add<UIHighlight>();
  params->clickCallback = [&] { ++callbacks; };
  App().GetUIManager().MakeHighlightCurrent(UILayerEnums::FTUEHighlightLayer,
                                            std::string(UIHighlightController::UIKey), params);
  Frames(8);
  EXPECT_EQ(App().GetUIManager().GetHighlighted(), params->highlight);
  const Ref<UIHighlightController> overlay = Root()->GetInTree<UIHighlightController>();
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
  EXPECT_FALSE(App().GetUIManager().GetHighlighted());
}

TEST_F(PopupsTest, AButtonForOneClick) {
  Helpers::QueueConfirmPopup("Sure?", "", {}, "Yes");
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
