#include "game/ui/framework/UIManager.h"

#include "engine/drawing/Camera.h"
#include "engine/toolkit/Panel.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/framework/tendrils/UIScreenTendril.h"
#include "tests/game/assets/AssetFixture.h"
#include "tests/game/ui/UIFixture.h"

namespace {

using UIManagerTest = UITest;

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

TEST_F(UIManagerTest, AScreenThatCannotBeMadeLeavesThePlayerWhereHeWas) {
  ui.Show("test.a");
  const std::pair<const char*, std::string> broken[] = {{"test.missing", ""}, {"unlisted", ""},
                                                        {"../UIRoot", ""},    {"test.bare", ""},
                                                        {"test.popup", ""},   {"test.b", "throw"}};
  for (const auto& [key, data] : broken) {
    int done = 0;
    problems.clear();
    ui.Show(key, data, 0, 60, nullptr, [&] { ++done; });
    Update();
    EXPECT_EQ(done, 1) << key;
    EXPECT_EQ(Open(), "test.a ") << key;
    EXPECT_EQ(ui.GetOrCreateUIRootNode()->ChildCount(), 1) << key;
    EXPECT_FALSE(ui.QueueIsBusy() || ui.IsTransitioning) << key;
    ASSERT_FALSE(problems.empty()) << key;
    EXPECT_EQ(problems.back(), "Failed to instantiate '" + std::string(key) + "'");
  }
}

TEST_F(UIManagerTest, ScreensThatLeaveAtOnceOrThrowAsTheyLeaveHoldNobodyUp) {
  ui.Show("test.a", std::string("cling"));
  ui.Show("test.b", std::string("leave"), 1);
  ui.Show("test.c", {}, 0, 60, nullptr, [] { throw std::runtime_error("done"); });
  ui.Show("test.b");
  Update();
  EXPECT_EQ(Open(), "test.b ");
  EXPECT_EQ(ui.GetLayer(60).Count(), 1);
  EXPECT_EQ(problems.size(), 2u);
}

TEST_F(UIManagerTest, GoingBackCountsScreensButNeitherOverlaysNorCollections) {
  const auto open = [&] {
    ui.GetTendrilManager().PopTendrilCollections(9);
    for (const char* key : {"test.full", "test.a"}) ui.Show(key);
    ui.Show("test.b", {}, 1, 61);
    ui.Show("test.c");
    ui.Show("test.panels", {}, 1, 70, nullptr, {}, static_cast<int32_t>(TendrilFlag::NoNavigation));
    Update();
  };
  const std::pair<const char*, const char*> cases[] = {
      {"gobackby?n=-1", "test.panels test.c "},
      {"gobackby?n=1", "test.b test.a "},
      {"gobackby?n=2", "test.a "},
      {"gobackby?n=2&tcbound=false", "test.a "},
      {"gobackby?n=2&tcbound=0", "test.b test.a "},
      {"gobackby?n=2147483647", ""},
      {"gobackto?uikey=test.a#test.b", "test.a "},
      {"gobackto?uikey=test.x", "test.panels test.c "},
      {"gobackto?uikey=test.x&uirollback=destructive", ""},
      {"gobackpast?uikey=test.b&n=0", "test.a "},
      {"gobackpast?uikey=test.b&n=2", "test.full "},
      {"show?uikey=test.a&uirollback=safe", "test.a "},
      {"show?uikey=test.a&uiflags=Overlay&uilayer=Nowhere", "test.panels test.c test.a "},
      {"show?uikey=test.a&uiflags=Overlay&uilayer=2000000000", "test.a test.panels test.c "},
  };
  for (const auto& [command, left] : cases) {
    open();
    urls.HandleURL(std::string("ui://") + command);
    Update();
    EXPECT_EQ(Open(), left) << command;
    EXPECT_EQ(InputBlocker::Count(), 0) << command;
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(UIManagerTest, AWokenScreenIsAsItWasLeft) {
  std::string life;
  bool woken = false;
  TendrilManager& stack = ui.GetTendrilManager();
  UIScreenTendril& screens = stack.PushTendrilCollection("below").GetTendril<UIScreenTendril>("Main");
  screens.Open("test.a", {}, 60, {}, 0, [&](UIScreenTendril::LifecycleStatus status, int32_t count) {
    life += (status == UIScreenTendril::LifecycleStatus::Instantiated ? "+" : "-") + std::to_string(count);
  });
  ui.GetLayer(60).GetTopElement()->SetActive(false);
  stack.PushTendrilCollection("above");
  screens.Open("test.missing", {}, 61);
  screens.Open("test.b", {}, 61);
  EXPECT_EQ(Said("test.b"), "") << "nothing is made for those who sleep";
  stack.PopTendrilCollections(1, [&] { woken = ui.GetLayer(61).Count() == 1; });
  EXPECT_TRUE(woken) << "after the last that can be made";
  EXPECT_EQ(life, "+0-0+1");
  EXPECT_FALSE(ui.GetLayer(60).GetTopElement()->ActiveSelf());
}

TEST_F(UIManagerTest, TheBackKeyGoesOnceToTheHighestReceiverWhenItsTurnComes) {
  struct Receiver : Tracked, IInputReceiver {
    explicit Receiver(int32_t priority) : priority(priority) {}
    int32_t InputReceiverPriority() const override { return priority; }
    void OnProcessInput(InputType) override { ++keys; }
    int32_t priority, keys = 0;
  } low(0), high(200), middle(50), alsoMiddle(50);
  InputDispatcher& input = ui.GetInputDispatcher();
  for (Receiver* receiver : {&low, &high, &middle, &alsoMiddle}) input.RegisterReceiver(receiver);
  PressBack();
  input.PushBlock();
  PressBack();
  input.PopBlock();
  EXPECT_EQ(high.keys, 1);

  SingleUseCallback<> finish;
  const Action<SingleUseCallback<>> wait([&](SingleUseCallback<> onComplete) { finish = onComplete; });
  ui.GetFlowManager().CreateChain("busy")->ThenRunFunctions(std::vector{wait}).Commit();
  PressBack();
  PressBack();
  input.UnregisterReceiver(&high);
  finish.Invoke();
  EXPECT_EQ(std::vector({low.keys, high.keys, middle.keys, alsoMiddle.keys}), std::vector({0, 1, 1, 0}));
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

TEST_F(UIManagerTest, QueuedLayerChangesWaitForTheBus) {
  ui.QueueAppendToLayer(60, "test.a");
  ui.QueueReplaceLayer(61, "test.b");
  ui.QueueReplaceLayer(61, "test.c");
  EXPECT_TRUE(ui.IsLayerEmpty(60));
  Update();
  EXPECT_EQ(ui.GetLayer(61).Count(), 1);
  ui.QueueRemoveFromLayer(60, ui.GetLayer(60).GetTopElement());
  ui.QueueDismissAllFromLayer(61);
  Update();
  EXPECT_EQ(ui.DismissEverything(), 0);
}

// --- layouts from bundles

class BundledScreensTest : public UITestOn<AssetFixture> {
 protected:
  BundledScreensTest() {
    const std::string screen =
        R"({"components": ["TestScreen", "Panel"], "children": [{"name": "Bundled"}]})";
    AddBundle("far", {{"far.layout.json", screen}});
    AddBundle("near", {{"near.layout.json", screen}});
    AddBundle("broken", {{"broken.layout.json", "{"}});
    SetupAssets();
    app.GetAssetManager().Setup(manifest, runner, server.Address(), true, 1);
    Write("Data/UIPrefabPaths.json", R"({"near": "Screen", "test.a": "Screen"})");
    ui.Teardown();
    ui.Setup(app, urls);
    ui.Show("test.a");
    Update();
  }
  ~BundledScreensTest() override { app.GetAssetManager().Teardown(); }

  void Load() {
    Update(1);
    Until([this] {
      app.GetAssetManager().Update();
      Update(1);
      return InputBlocker::Count() == 0 && !ui.QueueIsBusy();
    });
  }
  bool ShowsBundled() { return ui.GetLayer(60).GetTopElement()->FindChild("Bundled") != nullptr; }
};

TEST_F(BundledScreensTest, ABundleServesWhatIsNotBuiltInOrPrefersIt) {
  ui.Show("far");
  Update(1);
  EXPECT_TRUE(ui.QueueIsBusy());
  EXPECT_EQ(InputBlocker::Count(), 1);
  Load();
  EXPECT_EQ(Said("far"), "enter entered ");
  ui.Show("near");
  Load();
  EXPECT_FALSE(ShowsBundled());
  ui.Show("near", {}, 0, 60, nullptr, {}, static_cast<int32_t>(TendrilFlag::PreferBundled));
  Load();
  EXPECT_TRUE(ShowsBundled());
  ui.GoBackToUI("far", 0, true);
  Load();
  EXPECT_EQ(Said("far"), "exit enter entered ");
  EXPECT_EQ(problems, std::vector<std::string>());
}

TEST_F(BundledScreensTest, WhatArrivesBrokenOrTooLateIsNotShown) {
  ui.Show("broken");
  Load();
  EXPECT_EQ(Open(), "test.a ");

  ui.Show("far");
  Update(1);
  ui.GetTendrilManager().PopTendrilCollections(1);
  Load();
  EXPECT_EQ(Said("far"), "");
  EXPECT_EQ(Open(), "test.a ");
  EXPECT_EQ(ui.GetOrCreateUIRootNode()->ChildCount(), 1);
}

// --- the router

TEST_F(UIManagerTest, TheRouterSplitsAndDecodesNothing) {
  std::string heard;
  urls.AddURLConfig("Game", "go", [&](const std::string&, const URLHandler::Arguments& arguments, bool&) {
    heard = "go";
    for (const auto& [key, value] : arguments) heard += " " + key + ":" + value.value_or("-");
  });
  const std::pair<const char*, const char*> cases[] = {
      {"GAME://go", "go"},           {"game://go?a=1&b=%20+&a=3", "go a:1 b:%20+ a:3"},
      {"game://go?a=b=c", "go a:b"}, {"game://go?flag", "go flag:-"},
      {"game://go?", "go :-"},       {"game://go?a=1?b=2", "go a:1"},
      {"game://Go", "unheard"},      {"game:togo", "go"},
      {"game://", "malformed"},      {"game://?a=1", "malformed"},
      {"://go", "malformed"},        {"game", "malformed"},
      {"game:/", "malformed"},
  };
  for (const auto& [url, expected] : cases) {
    problems.clear();
    if (!urls.HandleURL(url)) heard = problems.empty() ? "unheard" : "malformed";
    EXPECT_EQ(heard, expected) << url;
  }
}

TEST_F(UIManagerTest, RoutesAreAskedInOrderUntilOneSwallows) {
  std::string heard;
  const auto add = [&](std::string_view resource, const char* name, bool swallows) {
    return urls.AddURLConfig("game", resource,
                             [=, &heard](const std::string&, const URLHandler::Arguments&, bool& swallow) {
                               heard += name;
                               swallow = swallows;
                             });
  };
  add(URLHandler::ALL_RESOURCES, "a", false);
  URLHandler::URLConfigHandle second = add("go", "b", true);
  add("go", "c", false);
  urls.HandleURL("game://go");
  urls.RemoveURLConfig(second);
  urls.RemoveURLConfig(second);
  urls.HandleURL("game://go");
  urls.HandleURL("game://elsewhere");
  EXPECT_EQ(heard, "abaca");
}

// --- chains

TEST_F(UIManagerTest, AUriMeantForAScreenThatHasGoneIsDropped) {
  ui.Show("test.a");
  Update();
  urls.HandleURL("ui://show?uikey=test.b");
  urls.HandleURL("ui://show?uikey=test.c");
  Update(6);
  EXPECT_EQ(Open(), "test.b ");
  EXPECT_EQ(InputBlocker::Count(), 0);
}

TEST_F(UIManagerTest, AnAbandonedChainRunsNothingWhateverItsListenersStart) {
  FlowManager& flow = ui.GetFlowManager();
  std::string ran;
  flow.CreateChain("refused")
      ->AddExecutionConditions({&ConditionHelpers::Disallow})
      .ThenRunFunctions(std::vector<Action<>>{[&] { ran += "refused "; }})
      .AddStateChangedCallback([&](Chain&, Chain::State) {
        flow.CreateChain("instead")
            ->ThenRunFunctions(std::vector<Action<>>{[&] { ran += "instead "; }})
            .Commit();
      })
      .Commit();
  EXPECT_EQ(ran, "instead ");
}

TEST_F(UIManagerTest, WorkThatCannotReportAnyMoreHoldsUpNothing) {
  using Report = SingleUseCallback<>;
  auto screen = std::make_unique<Tracked>();
  Report withTheScreen, withTheServer;
  std::string ran;
  const std::vector<Action<Report>> steps = {{screen.get(), [&](Report done) { withTheScreen = done; }},
                                             [&](Report done) { withTheServer = done; },
                                             [](Report) { throw std::runtime_error("no"); }};
  const std::shared_ptr<Chain> chain = ui.GetFlowManager().CreateChain("paid");
  for (const Action<Report>& step : steps)
    chain->ThenRunFunctions(std::vector{step}).ThenRunFunctions(std::vector<Action<>>{[&] { ran += "."; }});
  chain->Commit();
  ui.QueueUIAction({screen.get(), [](Action<>) {}});
  ui.QueueUIAction([](Action<>) { throw std::runtime_error("no"); });
  ui.Show("test.a");
  Update();
  EXPECT_EQ(ran + Open(), "");

  screen = nullptr;
  Update();
  withTheScreen.Invoke();
  EXPECT_EQ(ran + Open(), ".test.a ") << "a late report ends no other step";
  withTheServer = {};
  Update();
  EXPECT_EQ(ran, "...");
  EXPECT_FALSE(ui.GetFlowManager().Executing());
  EXPECT_EQ(problems.size(), 2u);
}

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
