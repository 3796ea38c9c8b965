#include "game/ui/framework/UIManager.h"

#include "engine/drawing/Camera.h"
#include "engine/toolkit/Panel.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/framework/tendrils/UIScreenTendril.h"
#include "tests/game/ui/UIFixture.h"

namespace {

class UIManagerTest : public UITest {
 protected:
  // What is open, the first in priority first.
  std::string Open() {
    std::string keys;
    for (int32_t i = 0; const auto element = ui.GetTendrilManager().PriorityPeekAtCurrentTendril(i); ++i) {
      keys += element->Shadow().PanelId + " ";
    }
    return keys;
  }
};

TEST_F(UIManagerTest, LayersKeepTheirPanelsInTheirBand) {
  const Ref<Object> object = ui.AppendToLayer(60, "test.panels");
  std::vector<int32_t> depths;
  for (const Ref<Panel>& panel : object->GetAllInTree<Panel>(true)) depths.push_back(panel->Depth());
  EXPECT_EQ(depths, std::vector<int32_t>({150000, 150003, 152498}));
  EXPECT_FALSE(ui.RemoveFromLayer(61, object));
  EXPECT_TRUE(ui.RemoveFromLayer(60, object));
  EXPECT_FALSE(object);
  EXPECT_EQ(Said("test.panels"), "enter entered exit ");
}

TEST_F(UIManagerTest, AFullScreenElementHidesTheScene) {
  const Ref<Object> object = Object::Create("Main");
  object->SetTag("MainCamera");
  Camera& camera = object->Add<Camera>();
  camera.farPlane = 300;
  const Ref<Object> screen = ui.AppendToLayer(60, "test.full");
  EXPECT_EQ(camera.farPlane, 2);
  ui.RemoveFromLayer(60, screen);
  EXPECT_EQ(camera.farPlane, 300);
}

TEST_F(UIManagerTest, ScreensSleepUnderOthersAndWakeAsTheyWere) {
  ui.Show("test.a", std::string("first"));
  ui.Show("test.b");
  Update();
  EXPECT_EQ(Open(), "test.b ");
  EXPECT_EQ(Said("test.a"), "enter(first) entered exit ");
  ui.GoBackBy(1);
  Update();
  EXPECT_EQ(Open(), "test.a ");
  EXPECT_EQ(Said("test.a"), "enter(first) entered ");

  ui.Show("test.b", {}, 1);
  Update();
  EXPECT_EQ(Said("test.a"), "") << "under an overlay it stays awake";
  PressBack();
  EXPECT_EQ(Open(), "test.a ");
}

TEST_F(UIManagerTest, GoesBackToAScreenOrMakesIt) {
  for (const char* key : {"test.a", "test.b", "test.c"}) ui.Show(key);
  Update();
  bool done = false;
  ui.GoBackToUI("test.x", 0, true, nullptr, [&] { done = true; });
  Update();
  EXPECT_TRUE(done);
  EXPECT_EQ(Open(), "test.c ");
  ui.GoBackToUIWithNewData("test.a", std::string("new"), true);
  Update();
  EXPECT_EQ(Open(), "test.a ");
  EXPECT_NE(Said("test.a").find("enter(new)"), std::string::npos);
  ui.GoBackToUIWithNewDataOrCreate("test.b", {}, 0, 60, true);
  Update();
  EXPECT_EQ(Open(), "test.b ");
}

TEST_F(UIManagerTest, AScreenThatCannotBeMadeHoldsNobodyUp) {
  int done = 0;
  ui.Show("test.missing", {}, 0, 60, nullptr, [&] { ++done; });
  ui.Show("test.a", {}, 0, 60, nullptr, [&] { ++done; });
  Update();
  EXPECT_EQ(done, 2);
  EXPECT_EQ(Open(), "test.a ");
  EXPECT_EQ(problems.size(), 2u);
}

TEST_F(UIManagerTest, BackKeyObeysTheFlags) {
  ui.Show("test.a");
  ui.Show("test.b", {}, 1, 70, nullptr, {}, static_cast<int32_t>(TendrilFlag::NoBackKey));
  Update();
  PressBack();
  EXPECT_EQ(Open(), "test.b ") << "it passes over the first to the second";
  ui.Show("test.c", {}, 1, 80, nullptr, {}, static_cast<int32_t>(TendrilFlag::NeuterBackKey));
  Update();
  PressBack();
  EXPECT_EQ(Open(), "test.c test.b ");
}

TEST_F(UIManagerTest, TransitoryOverlaysDoNotComeBack) {
  ui.Show("test.a");
  Update();
  bool closed = false;
  ui.GetTendrilManager().Current()->GetTendril<UIScreenTendril>("Extra").OpenOverlay(
      "test.b", {}, 70, [&] { closed = true; }, static_cast<int32_t>(TendrilFlag::Transitory));
  EXPECT_EQ(Open(), "test.b test.a ");
  ui.Show("test.c");
  Update();
  EXPECT_TRUE(closed);
  ui.GoBackBy(1);
  Update();
  EXPECT_EQ(Open(), "test.a ");
}

TEST_F(UIManagerTest, UrisShowScreensAndGoBack) {
  EXPECT_TRUE(urls.HandleURL(
      "UI://show?uikey=test.a&tabType=News&uilayer=StorePopupLayer&uiflags=Overlay+NoBackKey"));
  Update();
  EXPECT_EQ(Said("test.a"), "enter({\"tabType\":\"News\"}) entered ");
  EXPECT_EQ(ui.GetLayer(70).Count(), 1);
  EXPECT_EQ(ui.GetTendrilManager().PriorityPeekAtCurrentTendril(0)->Shadow().Flags, 4);

  urls.HandleURL("ui://show?uikey=test.b");
  Update();
  urls.HandleURL("ui://gobackpast?uikey=test.b");
  Update();
  EXPECT_EQ(Open(), "test.a ");

  int done = 0;
  EXPECT_FALSE(ui.HandleUiUrl("ui://run?cmd=x", [&] { ++done; }));
  EXPECT_TRUE(ui.HandleUiUrl("ui://show?layer=1", [&] { ++done; }));
  EXPECT_EQ(done, 2);
  EXPECT_EQ(problems, std::vector<std::string>{"UI URI has no UI key: ui://show?layer=1"});
}

TEST_F(UIManagerTest, ThePumpWaitsForEveryToken) {
  const std::string first = ui.BlockPump(), second = ui.BlockPump();
  ui.Show("test.a");
  EXPECT_EQ(ui.UnblockPump(first), "");
  EXPECT_EQ(ui.UnblockPump(first), first);
  Update();
  EXPECT_EQ(Open(), "");
  ui.UnblockPump(second);
  Update();
  EXPECT_EQ(Open(), "test.a ");
}

// --- chains

TEST_F(UIManagerTest, ChainsRunOneAtATimeByPriority) {
  FlowManager& flow = ui.GetFlowManager();
  std::string order;
  std::vector<SingleUseCallback<>> open;
  const auto commit = [&](const char* name, ChainPriority priority) {
    const std::shared_ptr<Chain> chain = flow.CreateChain(name, priority);
    const Action<SingleUseCallback<>> step([&, name](SingleUseCallback<> onComplete) {
      order += name;
      open.push_back(onComplete);
    });
    chain->ThenRunFunctions(std::vector{step, step});
    chain->ThenRunFunctions(std::vector<Action<>>{[&] { order += "."; }});
    chain->Commit().Commit();
    return chain;
  };
  commit("first", ChainPriority::Low);
  commit("A", ChainPriority::NormalUIFlow);
  commit("B", ChainPriority::NormalUIFlow);
  commit("C", ChainPriority::NormalUIFlow);
  commit("back", ChainPriority::BackKey);
  const std::shared_ptr<Chain> cancelled = commit("x", ChainPriority::ProcessingWait);
  cancelled->CancelIfPending();
  for (size_t i = 0; i < open.size(); ++i) open[i].Invoke();
  EXPECT_EQ(order, "firstfirst.backback.BB.CC.AA.")
      << "equal ones follow the heap, not the order of committing";
  EXPECT_EQ(cancelled->CurrentState(), Chain::State::Abandoned);
}

}  // namespace
