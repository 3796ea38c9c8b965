#include "json/PriorityQueue.h"

#include <gtest/gtest.h>

namespace {

TEST(PriorityQueueTest, ServesTheSmallestFirstAndKeepsItsHeapOrder) {
  PriorityQueue<int> queue;
  for (const int item : {1, 4, 2, 6, 5}) queue.Enqueue(item);
  EXPECT_EQ(queue.GetRawData(), std::vector<int>({1, 4, 2, 6, 5}));
  queue.Replace(0, 7);
  EXPECT_EQ(queue.GetRawData(), std::vector<int>({2, 4, 7, 6, 5}));
  queue.Replace(4, 0);
  EXPECT_EQ(queue.GetRawData(), std::vector<int>({0, 2, 7, 6, 4}));
  EXPECT_TRUE(queue.IsConsistent());
  EXPECT_EQ(queue.InOrder(), std::vector<int>({0, 2, 4, 6, 7}));
  EXPECT_EQ(queue.ToString(), "0 2 7 6 4 count = 5");
  EXPECT_THROW(PriorityQueue<int>().Dequeue(), std::out_of_range);
}

struct Ranked {
  char name;
  int rank;
  int CompareTo(const Ranked& other) const { return rank - other.rank; }
};

TEST(PriorityQueueTest, EqualRanksFollowTheHeapNotTheOrderOfAdding) {
  PriorityQueue<std::shared_ptr<Ranked>> queue;
  for (const char name : {'A', 'B', 'C'}) queue.Enqueue(std::make_shared<Ranked>(Ranked{name, 1}));
  std::string order;
  while (!queue.Empty()) order += queue.Dequeue()->name;
  EXPECT_EQ(order, "ACB");

  for (const char name : {'A', 'B'}) queue.Enqueue(std::make_shared<Ranked>(Ranked{name, 1}));
  queue.Peek()->rank = 2;
  queue.Sort();
  EXPECT_EQ(queue.Peek()->name, 'B');
}

}  // namespace
