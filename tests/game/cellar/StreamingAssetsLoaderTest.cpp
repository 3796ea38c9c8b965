#include "game/cellar/StreamingAssetsLoader.h"

#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "game/assets/DownloadHelper.h"
#include "tests/engine/Fixtures.h"

namespace {

TEST_F(WorldTest, StartUpFilesAreCopiedOutOfThePackage) {
  const TemporaryFolder folder;
  const std::string package = Resources::Package();
  Resources::SetPackage(folder.Path() + "/package 1");
  Device::SetFolders(folder.Path() + "/data", folder.Path() + "/cache");
  const std::string shipped = folder.Path() + "/package 1/StreamingAssets/";
  WriteFile(shipped + "GlobalConfig.txt", "{}");
  WriteFile(shipped + "deviceModelProductMapping.txt", "last");
  WriteFile(StreamingAssetsLoader::GetFilePath("BuildInfo.json"), "of an earlier start");
  WriteFile(StreamingAssetsLoader::GetFilePath("DeviceBuildUseThisMachine.json"), "of a developer");

  bool done = false;
  StreamingAssetsLoader::CacheFilesFromStreamingAssets([&] {
    done = true;
    EXPECT_EQ(StreamingAssetsLoader::GetFileAsString("deviceModelProductMapping.txt"), "last");
  });
  EXPECT_FALSE(done);
  for (int i = 0; i < 50 && !done; ++i) Frames(1);
  EXPECT_TRUE(done);
  EXPECT_EQ(StreamingAssetsLoader::GetFileAsString("GlobalConfig.txt"), "{}");
  EXPECT_EQ(StreamingAssetsLoader::GetFileAsString("BuildInfo.json"), "of an earlier start");
  EXPECT_FALSE(StreamingAssetsLoader::GetFileAsString("DeviceBuildUseThisMachine.json"));
  EXPECT_EQ(problems.size(), 3u) << "the three files that are missing";
  EXPECT_FALSE(Object::Find("StreamingAssetLoader - GlobalConfig.txt and more"));

  Device::SetFolders("", "");
  Resources::SetPackage(package);
}

TEST_F(WorldTest, ATextIsReadFromAFileOrAnAddress) {
  const TemporaryFolder folder;
  const std::string file = folder.Path() + "/text";
  WriteFile(file, "words");
  const std::pair<std::string, std::optional<std::string>> cases[] = {
      {file, "words"}, {"file://" + file, "words"}, {"file://" + file + "s", ""}, {file + "s", std::nullopt}};
  for (const auto& [path, expected] : cases) {
    std::optional<std::string> text;
    const Ref<Object> helper = Object::Create("Helper");
    helper->Add<DownloadHelper>().DownloadFile(path, [&](const std::string& its) { text = its; });
    for (int i = 0; i < 50 && helper; ++i) Frames(1);
    EXPECT_EQ(text, expected) << path;
    EXPECT_FALSE(helper);
  }
  EXPECT_EQ(problems.size(), 1u);
}

}  // namespace
