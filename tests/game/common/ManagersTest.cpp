#include "game/common/Managers.h"

#include <gtest/gtest.h>

TEST(ManagersTest, EveryStepOfEveryManagerHasItsTurn) {
  EXPECT_EQ(Managers::Mismatches(), std::vector<std::string>());
}
