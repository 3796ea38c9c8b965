#include "game/ui/framework/tendrils/PopupManager.h"
#include "tests/game/ui/UIFixture.h"

namespace {

// Pop-ups that are named by single letters.
class PopupQueueTest : public UITest, public IEventListener {
 protected:
  PopupQueueTest() {
    ui.Show("test.a");
    Update();
  }

  void Queue(char name, int32_t importance = 10, const std::string& group = "", bool global = false,
             const char* key = "test.popup") {
    ids[name] = Popups().QueuePopup(
        key, nullptr, 151, PopupImportance{importance}, [=, this] { closed += name; }, false, group, global);
  }
  PopupManager& Popups() { return ui.GetPopupManager(); }
  PopupsTendril& Usual() {
    return ui.GetTendrilManager().Current()->GetTendril<PopupsTendril>(
        std::string(PopupManager::DefaultTendrilId));
  }
  // Runs some frames, and returns the names of the visible pop-ups.
  std::string Shown() {
    Update();
    std::string names;
    for (const Ref<PopupBehaviour>& popup : ui.GetLayer(151).GetElementsByType<PopupBehaviour>()) {
      for (const auto& [name, id] : ids) {
        if (id == popup->Guid) names += name;
      }
    }
    return names;
  }
  std::string CloseAll() {
    std::string order;
    for (std::string shown; !(shown = Shown()).empty() && order.size() < 20; PressBack()) order += shown;
    return order;
  }
  bool HandleEvent(const IEvent& event) override {
    const auto* status = event.Read(PopupsTendril::DISPLAY_STATUS_CHANGED_EVENT);
    events += status                                           ? (status->displaying ? "on " : "off ")
              : event.Is(PopupManager::FirstPopupShownMessage) ? "first "
                                                               : "last ";
    return false;
  }
  void TearDown() override { ui.GetTendrilManager().PopTendrilCollections(9); }

  std::map<char, std::string> ids;
  std::string closed, events;
};

TEST_F(PopupQueueTest, TheMoreImportantOnePushesTheOtherAside) {
  EventManager& bus = app.GetEventManager();
  bus.AddListener(this, PopupManager::FirstPopupShownMessage);
  bus.AddListener(this, PopupManager::LastPopupPoppedMessage);
  bus.AddListener(this, PopupsTendril::DISPLAY_STATUS_CHANGED_EVENT);
  Queue('n');
  EXPECT_EQ(Shown(), "n");
  Queue('i', std::numeric_limits<int32_t>::max());
  Queue('u', -5);
  EXPECT_EQ(Shown(), "i");
  EXPECT_EQ(closed, "");
  EXPECT_EQ(CloseAll(), "inu");
  EXPECT_EQ(closed, "inu");
  EXPECT_EQ(events, "first on last off ");
  EXPECT_EQ(Open(), "test.a ");

  for (const char name : {'0', 'A', 'B', 'C'}) Queue(name);
  EXPECT_EQ(CloseAll(), "0ACB") << "equal ones follow the heap";
}

TEST_F(PopupQueueTest, AFullQueueDropsTheLeastImportantAndUsesCancelledPlacesAgain) {
  Usual().SetMaximumQueuedPopups(2);
  Queue('s', 100);
  Queue('a', 50);
  Queue('b', 50);
  Queue('l', 10);
  Queue('m', 60);
  EXPECT_EQ(Shown(), "s");
  EXPECT_EQ(closed, "la");
  Popups().CancelPopup(ids['m']);
  Update();
  EXPECT_EQ(Usual().Count(), 2);
  Queue('z', 0);
  EXPECT_EQ(CloseAll(), "sbz");
  EXPECT_EQ(closed, "lamsbz");
}

TEST_F(PopupQueueTest, ABlockHoldsThemAndPrecreatedOnesWaitForTheirCall) {
  ids['p'] = Popups().PrecreatePopup("test.popup", nullptr, 151);
  Queue('a');
  EXPECT_EQ(Shown(), "a");
  const std::string token = Usual().Block(true);
  Queue('b');
  EXPECT_EQ(Shown(), "");
  EXPECT_EQ(Usual().Unblock("other"), "other");
  EXPECT_EQ(Usual().Unblock(token), "");
  EXPECT_EQ(CloseAll(), "ab");
  EXPECT_TRUE(Popups().QueuePrecreatedPopup(ids['p']));
  EXPECT_FALSE(Popups().QueuePrecreatedPopup(ids['p']));
  EXPECT_EQ(Shown(), "p");
}

TEST_F(PopupQueueTest, TheySleepAndGoWithTheirScreenButGlobalOnesStay) {
  Queue('a');
  Queue('b', 10, "group");
  EXPECT_EQ(Shown(), "ba");
  const auto open = ui.GetLayer(151).GetElementsByType<PopupBehaviour>();
  EXPECT_GT(open.at(0)->Depth(), open.at(1)->Depth()) << "one must not show through the other";
  app.GetEventManager().TriggerEvent(PopupManager::DISMISS_CURRENT_POPUP_EVENT, "group");
  Queue('g', 10, "", true);
  EXPECT_EQ(Shown(), "ga");
  ui.Show("test.b");
  EXPECT_EQ(Shown(), "g");
  EXPECT_FALSE(Popups().IsDisplayingPopup());
  Popups().CancelPopup(ids['a']);
  PressBack();
  EXPECT_EQ(Open(), "test.b ") << "the global one took the key";

  Queue('c');
  Queue('d');
  Update();
  ui.GetTendrilManager().PopTendrilCollections(1);
  EXPECT_EQ(closed, "bgcd");
  EXPECT_EQ(Shown(), "a");
}

TEST_F(PopupQueueTest, WhatWasToldAsShownIsToldAsClosed) {
  app.GetEventManager().AddListener(this, PopupManager::FirstPopupShownMessage);
  app.GetEventManager().AddListener(this, PopupManager::LastPopupPoppedMessage);
  Queue('x', 10, "", false, "test.missing");
  Update();
  EXPECT_EQ(std::exchange(events, ""), "last ");
  Queue('a');
  Queue('b');
  Popups().CancelPopup(ids['b']);
  EXPECT_EQ(CloseAll(), "a");
  EXPECT_EQ(events, "first last ");
}

TEST_F(PopupQueueTest, EveryCloseActionRunsWhenTheirScreenGoes) {
  const Action<> throwing([] { throw std::runtime_error("no"); });
  ui.Show("test.b", {}, 0, 60, nullptr, {}, 0, throwing);
  Update();
  Popups().QueuePopup("test.popup", nullptr, 151, PopupImportance::Normal, throwing);
  Update();
  Queue('a');
  ui.GetTendrilManager().PopTendrilCollections(1);
  EXPECT_EQ(closed, "a") << "it had not been shown yet";
  EXPECT_EQ(problems.size(), 2u);
  EXPECT_EQ(ui.PeekAtStackPanel(0), "test.a");
  EXPECT_EQ(ui.GetLayer(60).Count() + ui.GetLayer(151).Count(), 1);
}

TEST_F(PopupQueueTest, ScreensThatHaveGoneLeaveNoDeadEnd) {
  TendrilManager& screens = ui.GetTendrilManager();
  const auto closeTop = [&] {
    screens.PriorityPeekAtCurrentTendril(0)->Element()->Close();
    Update();
  };
  ui.Show("test.b");
  Update();
  ui.GoBackBy(1);
  Queue('w');
  EXPECT_EQ(Shown(), "w") << "it says why";
  closeTop();
  EXPECT_EQ(Open(), "test.a ");

  ui.Show("test.b");
  Update();
  closeTop();
  PressBack();
  EXPECT_EQ(Open(), "test.a ");

  screens.PushTendrilCollection("battle");
  Queue('p');
  Update();
  closeTop();
  PressBack();
  EXPECT_EQ(screens.CurrentTendrilCollectionId(), "battle") << "it never was a screen's";
}

TEST_F(PopupQueueTest, OneThatCannotBeMadeIsClosed) {
  Queue('a');
  Queue('x', 50, "", false, "test.missing");
  Queue('y', 50, "", false, "test.bare");
  EXPECT_EQ(Shown(), "a");
  EXPECT_EQ(closed, "xy");
  EXPECT_EQ(ui.GetLayer(151).Count(), 1);
}

}  // namespace
