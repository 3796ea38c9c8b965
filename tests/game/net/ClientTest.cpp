#include <atomic>

#include "engine/objects/Component.h"
#include "game/net/client/NimbralThreadPool.h"
#include "tests/game/net/Fixtures.h"

namespace {

TEST_F(ClientTest, TheNetworkIsLookedAtEveryFiveSeconds) {
  EXPECT_EQ(net.NetworkReachability(), NimbralReachability::Unknown);
  net.Update(1);
  EXPECT_EQ(net.NetworkReachability(), NimbralReachability::LocalAreaDataNetwork);
  Device::SetNetwork(Reachability::None);
  for (int frame = 2; frame <= 6; ++frame) {
    EXPECT_EQ(net.NetworkReachability(), NimbralReachability::LocalAreaDataNetwork) << frame;
    net.Update(1);
  }
  EXPECT_EQ(net.NetworkReachability(), NimbralReachability::NotReachable);
  Device::SetNetwork(Reachability::Lan);
}

TEST_F(ClientTest, AnEventGoesToItsHandlersUntilOneHasHandledIt) {
  struct Handler : Tracked, INimbralEventHandler {
    bool HandleNimbralEvent(const NimbralEvent&) override { return ++heard == 2; }
    int heard = 0;
  } first, second;
  NimbralEventManager& events = net.EventManager();
  for (Handler* handler : {&first, &first, &second}) events.AddHandler(handler, "News");
  const auto heard = [&] { return std::pair(first.heard, second.heard); };

  events.TriggerEvent(NimbralEvent("News"));
  EXPECT_EQ(heard(), std::pair(1, 1));
  events.RemoveHandler(&first, "News");
  events.TriggerEvent(NimbralEvent("News"));
  EXPECT_EQ(heard(), std::pair(2, 1)) << "it leaves at the next update";
  events.QueueEvent(NimbralEvent("News"));
  net.Update(0);
  EXPECT_EQ(heard(), std::pair(2, 2));
}

TEST_F(ClientTest, WorkRunsOnOtherThreadsOrInTheNextFrame) {
  std::atomic<int> here = 0, elsewhere = 0;
  const auto count = [&, main = std::this_thread::get_id()](const std::any& amount) {
    (std::this_thread::get_id() == main ? here : elsewhere) += std::any_cast<int>(amount);
  };
  NimbralThreadPool pool;
  {
    NimbralThreadPoolExecutor threads;
    pool.Setup(threads);
    for (int i = 1; i <= 100; ++i) pool.QueueWork(count, i);
  }
  EXPECT_EQ(elsewhere, 5050);

  struct Runner : Component {
    static void Describe(Type<Runner>& type) { type.Base<Component>(); }
  };
  NimbralThreadCoroutineExecutor routines(Object::Create("Runner")->Add<Runner>());
  pool.Setup(routines);
  pool.QueueWork(count, 7);
  EXPECT_EQ(here, 0);
  Frames(3);
  EXPECT_EQ(here, 7);
}

}  // namespace
