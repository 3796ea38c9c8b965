#include "game/cellar/EventManager.h"

#include "engine/base/Clock.h"
#include "game/cellar/Listening.h"
#include "tests/engine/Fixtures.h"

namespace {

constexpr EventName<int> numberEvent{"Number"};
constexpr EventName<> plainEvent{"Plain"};

class Listener : public Tracked, public IEventListener {
 public:
  Listener(std::string& said, std::string name, bool handles = false)
      : _said(said), _name(name), _handles(handles) {}
  bool HandleEvent(const IEvent& event) override {
    _said += _name;
    if (const int* number = event.Read(numberEvent)) _said += std::to_string(*number);
    if (then) then();
    return _handles;
  }
  std::function<void()> then;

 private:
  std::string& _said;
  std::string _name;
  bool _handles;
};

class EventManagerTest : public WorldTest {
 protected:
  EventManagerTest() { bus.Setup(nullptr); }
  std::string Said() { return std::exchange(said, ""); }
  std::string said;
  EventManager bus;
  Listener a{said, "a"}, b{said, "b", true}, c{said, "c"};
};

TEST_F(EventManagerTest, DeliversInOrderUpToTheFirstThatHandles) {
  EXPECT_FALSE(bus.TriggerEvent(numberEvent, 1));
  for (Listener* listener : {&a, &b, &c}) EXPECT_TRUE(bus.AddListener(listener, numberEvent));
  EXPECT_TRUE(bus.TriggerEvent(numberEvent, 7));
  EXPECT_EQ(Said(), "a7b7");

  a.then = [&] { bus.DetachListener(&b, numberEvent); };
  bus.TriggerEvent(numberEvent, 1);
  EXPECT_EQ(Said(), "a1b1") << "who hears it is settled before the first one does";
  bus.TriggerEvent(numberEvent, 2);
  EXPECT_EQ(Said(), "a2c2");
}

TEST_F(EventManagerTest, AttachingAgainBeforeTheUpdateEndsDetached) {
  bus.AddListener(&a, plainEvent);
  bus.AddListener(&c, plainEvent);
  bus.DetachListener(&a, plainEvent);
  EXPECT_FALSE(bus.AddListener(&a, plainEvent));
  bus.Update(nullptr);
  bus.TriggerEvent(plainEvent);
  EXPECT_EQ(Said(), "c");
  bus.AddListener(&a, plainEvent);
  bus.TriggerEvent(plainEvent);
  EXPECT_EQ(Said(), "ac") << "the freed place is taken first";
}

TEST_F(EventManagerTest, QueuesOnlyForNamesThatWereEverAttached) {
  EXPECT_FALSE(bus.QueueEvent(plainEvent));
  bus.AddListener(&a, plainEvent);
  a.then = [&, again = true]() mutable {
    if (std::exchange(again, false)) bus.QueueEvent(plainEvent);
  };
  EXPECT_TRUE(bus.QueueEvent(plainEvent));
  EXPECT_EQ(Said(), "");
  bus.Update(nullptr);
  EXPECT_EQ(Said(), "aa") << "what is queued meanwhile goes out in the same update";
  bus.DetachListener(&a, plainEvent);
  bus.Update(nullptr);
  EXPECT_TRUE(bus.QueueEvent(plainEvent));
}

TEST_F(EventManagerTest, TheBudgetCountsFrameTimes) {
  bus.AddListener(&a, plainEvent);
  bus.LimitQueueProcesing = true;
  bus.QueueProcessTime = 0.1f;
  Clock::Advance(0.04f);
  for (int i = 0; i < 5; ++i) bus.QueueEvent(plainEvent);
  bus.Update(nullptr);
  EXPECT_EQ(Said(), "aaa");
}

TEST_F(EventManagerTest, AThrowingListenerEndsTheDrainAndTheRestWaits) {
  bus.AddListener(&a, plainEvent);
  a.then = [] { throw std::runtime_error("no"); };
  bus.QueueEvent(plainEvent);
  bus.QueueEvent(plainEvent);
  EXPECT_THROW(bus.Update(nullptr), std::runtime_error);
  a.then = nullptr;
  bus.Update(nullptr);
  EXPECT_EQ(Said(), "aa");
}

TEST_F(EventManagerTest, OneShotCallbacksRunOnceAndCanBeCancelled) {
  int sum = 0;
  const Action<const std::any&> add([&](const std::any& payload) { sum += std::any_cast<int>(payload); });
  bus.OnNextEvent("Number", add, this);
  bus.OnNextEvent("Number", add, &sum);
  bus.OnNextEvent("Number", add, this);
  bus.CancelAllCallbacksFor(&sum);
  EXPECT_FALSE(bus.TriggerEvent(numberEvent, 5)) << "nobody is attached, but the callbacks run";
  bus.TriggerEvent(numberEvent, 5);
  EXPECT_EQ(sum, 10);
}

TEST_F(EventManagerTest, AListenerThatIsGoneIsSkipped) {
  auto gone = std::make_unique<Listener>(said, "x");
  bus.AddListener(gone.get(), plainEvent);
  bus.AddListener(&a, plainEvent);
  gone.reset();
  bus.TriggerEvent(plainEvent);
  EXPECT_EQ(Said(), "a");
}

TEST_F(EventManagerTest, WhoDetachesAsItGoesLeavesItsPlaceToTheNext) {
  auto screen = std::make_unique<Listener>(said, "x");
  bus.AddListener(screen.get(), plainEvent);
  bus.AddListener(&a, plainEvent);
  bus.DetachListener(screen.get(), plainEvent);
  screen.reset();
  bus.Update(nullptr);
  bus.AddListener(&c, plainEvent);
  bus.TriggerEvent(plainEvent);
  EXPECT_EQ(Said(), "ca");
}

TEST_F(EventManagerTest, AListeningHearsUntilItsHolderIsGone) {
  struct Screen : Tracked {
    std::string* said;
    Listening heard;
    void OnNumber(const int& number) { *said += std::to_string(number); }
    void OnNews() { *said += "!"; }
  };
  auto screen = std::make_unique<Screen>();
  screen->said = &said;
  const auto listen = [&] {
    screen->heard.On(bus, numberEvent, {screen.get(), &Screen::OnNumber});
    screen->heard.On(bus, plainEvent, {screen.get(), [&] { said += "plain"; }});
    screen->heard.OnAny(bus, {numberEvent.name, plainEvent.name}, {screen.get(), &Screen::OnNews});
  };
  listen();
  bus.TriggerEvent(numberEvent, 3);
  bus.TriggerEvent(plainEvent);
  EXPECT_EQ(Said(), "3!plain!");
  screen->heard.End();
  listen();  // in the same frame
  bus.Update(nullptr);
  bus.TriggerEvent(numberEvent, 4);
  EXPECT_EQ(Said(), "4!");
  screen->heard.End();
  bus.TriggerEvent(numberEvent, 5);
  listen();
  screen.reset();
  bus.TriggerEvent(numberEvent, 6);
  EXPECT_EQ(Said(), "");
}

}  // namespace
