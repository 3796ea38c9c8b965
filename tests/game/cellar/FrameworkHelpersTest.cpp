#include "game/cellar/FrameworkHelpers.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/DebugUtils.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "game/cellar/AspectRatio.h"
#include "game/common/DoOnComponentCallback.h"
#include "json/File.h"

namespace {

using Ratio = AspectRatio::Ratio;

TEST(AspectRatio, FindsTheClosestClass) {
  const std::pair<Vec2, Ratio> cases[] = {
      {{1920, 1080}, Ratio::r_16_9}, {{2560, 1600}, Ratio::r_16_10}, {{1024, 768}, Ratio::r_4_3},
      {{2160, 1080}, Ratio::r_20_9}, {{2400, 1080}, Ratio::r_20_9},  {{1920, 0}, Ratio::r_unknown},
  };
  for (const auto& [screen, ratio] : cases) EXPECT_EQ(AspectRatio::GetClosestAspectRatio(screen), ratio);

  const Ratio first = AspectRatio::GetAspectRatio();
  const Vec2 screen = Device::ScreenSize();
  Device::SetScreenSize(first == Ratio::r_4_3 ? Vec2(1920, 1080) : Vec2(1024, 768));
  EXPECT_EQ(AspectRatio::GetAspectRatio(), first);
  Device::SetScreenSize(screen);
}

TEST(FrameworkHelpers, ClearsChildrenFirstToLast) {
  const Ref<Object> host = Object::Create("host");
  for (const char* name : {"a", "b", "c"}) Object::Create(name, host);
  std::string order;
  FrameworkHelpers::ClearChildrenUnderRootObject(*host, [&](Object& child) { order += child.Name(); });
  EXPECT_EQ(order, "abc");
  EXPECT_EQ(host->ChildCount(), 0);

  Object::Create("d", host);
  host->Add<DoOnComponentCallback>().onDestroy = [&] {
    FrameworkHelpers::ClearChildrenUnderRootObject(*host);
  };
  Object::Destroy(host);
  EXPECT_FALSE(host) << "also on its own way out";
}

TEST(FrameworkHelpers, FindsFilesInThePackageAndBelowFolders) {
  const std::string package = Resources::Package();
  const std::string folder = testing::TempDir() + "helpers" + std::to_string(getpid());
  std::filesystem::create_directories(folder + "/StreamingAssets/PredeliveredBundles/deep/er");
  Json::WriteFile(folder + "/StreamingAssets/PredeliveredBundles/deep/er/a bundle", "x");
  Resources::SetPackage(folder);
  EXPECT_EQ(FrameworkHelpers::CheckStreamingAssetsForBundle("deep/er/a bundle"),
            "file://" + folder + "/StreamingAssets/PredeliveredBundles/deep/er/a%20bundle");
  EXPECT_EQ(FrameworkHelpers::CheckStreamingAssetsForBundle("none"), std::nullopt);
  Resources::SetPackage(folder + "/PredeliveredBundles");
  FrameworkHelpers::SetHasRunAtLeastOnce(true);
  EXPECT_EQ(Json::ReadFile(folder + "/Library/RunAtLeastOnce.txt"), "true");
  FrameworkHelpers::SetHasRunAtLeastOnce(false);
  EXPECT_TRUE(std::filesystem::is_empty(folder + "/Library"));
  Resources::SetPackage(package);
  EXPECT_EQ(FrameworkHelpers::GetNullableLowercasedString("\u00C9clair I"), "\u00E9clair i");

  EXPECT_EQ(FrameworkHelpers::FindFile(folder, "a bundle"),
            folder + "/StreamingAssets/PredeliveredBundles/deep/er/a bundle");
  EXPECT_EQ(FrameworkHelpers::FindFile(folder + "/none", "a bundle"), std::nullopt);
  std::filesystem::remove_all(folder);
}

TEST(DebugUtils, LeavesNullsOutOfTheMessage) {
  try {
    DebugUtils::Assert(false, "id ", nullptr, 5, static_cast<const char*>(nullptr));
    ADD_FAILURE();
  } catch (const std::runtime_error& error) {
    EXPECT_STREQ(error.what(), "id 5");
  }
}

}  // namespace
