#include "game/assets/pipeline/ManifestBuilder.h"

#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "game/assets/AssetManifest.h"
#include "game/assets/pipeline/TerribleYamlParser.h"
#include "tests/engine/Fixtures.h"

namespace {

TEST_F(WorldTest, ManifestsSayWhatTheBuildHasMade) {
  const TemporaryFolder folder;
  const std::string built = folder.Path() + "/Built";
  WriteFile(built + "/Built.manifest",
            "CRC: 1\nAssetBundleManifest:\n  AssetBundleInfos:\n    Info_0:\n      Name: heroes\n      "
            "Dependencies:\n        Dependency_0: metal\n        Dependency_1: cloth\n"
            "    Info_1:\n      Name: cloth\n      Dependencies: {}\n");
  WriteFile(
      built + "/heroes.manifest",
      "CRC: 4000000000\nHashes:\n  AssetFileHash:\n    Hash: abc\nAssets:\n- Heroes/Varn - the bold.png\n"
      "- Heroes/Story.txt\nDependencies:\n- /made/metal.v1\n- /made/cloth\n");
  WriteFile(built + "/cloth.manifest", "CRC: 7\nAssets:\n- Cloth.png\nDependencies: []\n");
  WriteFile(built + "/heroes", "bytes of heroes");
  WriteFile(built + "/cloth", "bytes of cloth");
  WriteFile(built + "/stray.manifest", "CRC: 9\nAssets:\n- Stray.png\nDependencies: []\n");

  const ManifestBuilder::Files files =
      ManifestBuilder::BuildManifest(built, "Android", "Assets.manifest.{0}.{1}.bin", "AssetVersion");
  ASSERT_EQ(files.size(), 3u);
  const std::string version = Crypto::Sha1Text("74000000000");
  EXPECT_EQ(files[0].first, "Assets.manifest." + version + ".Android.bin");
  EXPECT_EQ(files[2], std::pair(std::string("asset.version.json"), R"({"AssetVersion":")" + version + "\"}"));
  EXPECT_EQ(files[1].second.find("\"l\""), std::string::npos);

  AssetManifest manifest;
  manifest.LoadFromBytes(files[0].second);
  EXPECT_EQ(*manifest.TryGetData("Varn - the bold"),
            (AssetManifest::AssetData{"Varn - the bold", 294967296, 4000000000u, "heroes", "Heroes"}));
  EXPECT_EQ(manifest.GetBundleDependenciesForBundle("heroes"), (std::vector<std::string>{"metal", "cloth"}));
  EXPECT_EQ(manifest.GetHashByBundleName("cloth"), Crypto::Sha1Text("bytes of cloth"));
  EXPECT_EQ(manifest.GetBundlePath("heroes", true).bytes, 15);
  EXPECT_FALSE(manifest.AssetExists("Stray"));
  EXPECT_EQ(TerribleYamlParser::TrimPath("C:\\b\\bundles\\hero.two.manifest"), "hero");
}

}  // namespace
