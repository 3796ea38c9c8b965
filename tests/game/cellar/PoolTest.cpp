#include "game/cellar/GenericPool.h"
#include "game/cellar/SceneObjects.h"
#include "tests/engine/Fixtures.h"

namespace {

class PoolTest : public WorldTest {};

TEST_F(PoolTest, HandsOutTheOldestFirst) {
  int made = 0;
  GenericPool<int> pool([&] { return std::make_unique<int>(made++); });
  std::unique_ptr<int> first = pool.GetObject(), second = pool.GetObject();
  pool.PutObject(std::move(second));
  pool.PutObject(std::move(first));
  EXPECT_EQ(*pool.GetObject(), 1);
  EXPECT_EQ(*pool.GetObject(), 0);
  EXPECT_EQ(*pool.GetObject(), 2);
  pool.PutObject(std::make_unique<int>(9));
  pool.Drain();
  EXPECT_EQ(*pool.GetObject(), 3);
  EXPECT_THROW(GenericPool<int>(nullptr), std::invalid_argument);
}

TEST_F(PoolTest, DummiesShareAContainerAndSurviveNoScene) {
  DummyObjectStack stack;
  const Ref<Object> first = stack.GetDummyObject(), second = stack.GetDummyObject();
  EXPECT_EQ(Object::Find("DummyContainer")->ChildCount(), 2);
  stack.ReleaseDummyObject(first);
  stack.ReleaseDummyObject(second);
  Object::Destroy(second);
  EXPECT_EQ(stack.GetDummyObject(), first);
}

}  // namespace
