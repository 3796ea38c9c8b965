#include <gtest/gtest.h>

#include "json/CircularList.h"
#include "json/StableInsertionSort.h"

namespace {

TEST(CircularList, StaysARingInBothDirections) {
  CircularList<int> list;
  EXPECT_EQ(list.Find(1), nullptr);
  for (const int item : {1, 2, 3}) list.Add(item);
  list.Remove(1);
  EXPECT_THROW(list.Remove(1), std::out_of_range);
  EXPECT_EQ(list[0].Value, 2);
  EXPECT_EQ(list[0].Previous, &list[1]);
  EXPECT_EQ(list[1].Next, &list[0]);
  list.Remove(3);
  EXPECT_EQ(list[0].Next, &list[0]);
  list.Clear();
  EXPECT_THROW(list[0], std::out_of_range);
}

TEST(StableInsertionSort, PutsTheGreatestFirstAndKeepsTheOrderOfEquals) {
  std::vector<std::pair<int, char>> list{{1, 'a'}, {3, 'b'}, {1, 'c'}, {2, 'd'}, {3, 'e'}};
  StableInsertionSort(list, [](const auto& a, const auto& b) { return a.first - b.first; });
  std::string order;
  for (const auto& [rank, name] : list) order += name;
  EXPECT_EQ(order, "bedac");
}

}  // namespace
