#include "game/system/loading/LoadingScreenManager.h"

#include "tests/game/assets/PackagedAssets.h"

namespace {

struct Nothing {
  void OnUpdate() {}
};

class LoadingScreenManagerTest : public PackagedAssetsTest {
 protected:
  LoadingScreenManagerTest() {
    SetupAssets();
    files["LoadingScreens"] = R"({"Screens": [{"ID": "Default"}, {"ID": "A"}, {"ID": "B"}, {"ID": "C"}],
                                  "Hub": ["A", "B", "C"], "One": ["A"]})";
  }
  // Shows this many loading screens, one shortly after the other, and returns their ids.
  std::string Show(const std::string& category, int times) {
    screens.Setup(options, files.Loader(), assets);
    std::string shown;
    Nothing nothing;
    for (int i = 0; i < times; ++i) {
      const auto* screen = screens.GetAssetInfoForCategory(category);
      shown += (screen ? screen->ID : "-") + " ";
      Update(nothing, 3);
    }
    return shown;
  }
  LoadingScreenManager screens;
};

TEST_F(LoadingScreenManagerTest, ScreensTakeTurns) {
  EXPECT_EQ(Show("Hub", 5), "Default A B C A ");
  EXPECT_EQ(Show("Hub", 1), "B ") << "also over a restart";
  EXPECT_EQ(Show("One", 3), "Default A A ");
  EXPECT_EQ(Show("Elsewhere", 2), "Default Default ");
  files["LoadingScreens"] = R"({"Screens": [{"ID": "Default"}, {"ID": "A"}], "Hub": ["A"]})";
  EXPECT_EQ(Show("Hub", 2), "Default A ") << "the list has become shorter";
}

TEST_F(LoadingScreenManagerTest, WithoutAFileThereIsNoScreen) {
  files = {};
  EXPECT_EQ(Show("Hub", 1), "- ");
  EXPECT_FALSE(screens.IsLoaded());
}

}  // namespace
