#include "tools/pack/Sculpture.h"

#include <gtest/gtest.h>

namespace {

int32_t TrianglesSeen(Sculpture clay) {
  clay.LeaveOutHidden();
  return static_cast<int32_t>(clay.Finish({"Stone", "Other"}, {Vec3(0), Vec3(0)})->Triangles().size()) / 3;
}

// How many of a cube's 16 triangles remain if there is another cube around the origin.
int32_t WithAnother(Vec3 place, float half, Hold hold = {}, bool isOpen = false) {
  Sculpture clay;
  const auto cube = [&](Vec3 center, float size, Hold by) {
    const float wide = size * std::sqrt(2.0f);
    clay.Loft(
        {{center - Vec3(0, size, 0), Vec2(wide), {}, by}, {center + Vec3(0, size, 0), Vec2(wide), {}, by}},
        4);
  };
  clay.manner.isOpen = isOpen;
  cube(Vec3(0), 1, {});
  const int32_t alone = TrianglesSeen(clay);
  clay.manner.isOpen = false;
  cube(place, half, hold);
  return TrianglesSeen(clay) - alone;
}

}  // namespace

TEST(SculptureTest, WhatAnotherShapeHidesIsLeftOut) {
  EXPECT_EQ(WithAnother({3, 0, 0}, 0.5f), 16);
  EXPECT_EQ(WithAnother({0, 0, 0}, 0.5f), 0) << "inside";
  EXPECT_EQ(WithAnother({0, 1.5f, 0}, 0.5f), 12) << "on top, with its lower lid unseen";
  EXPECT_EQ(WithAnother({0, 0.5f, 0}, 0.5f), 4) << "sunk in, with its upper lid level with the other";
  EXPECT_EQ(WithAnother({0, 0, 0}, 0.5f, {1, 1, 0}), 16) << "it may be moved out";
  EXPECT_EQ(WithAnother({0, 0, 0}, 0.5f, {}, true), 16) << "there is no lid over it";
}

TEST(SculptureTest, WhatIsOnlySeenFromOneSideHasNoBack) {
  Sculpture clay;
  clay.Loft({{Vec3(0, -1, 0), Vec2(1)}, {Vec3(0, 1, 0), Vec2(1)}}, 4);
  const int32_t whole = TrianglesSeen(clay);
  clay.eyes = {{-1, 0, -9}, {1, 0, -9}};
  EXPECT_EQ(whole - TrianglesSeen(clay), 2 + 8) << "the side behind and both lids";
}
