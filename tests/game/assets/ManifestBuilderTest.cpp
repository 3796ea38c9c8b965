#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "game/assets/pipeline/BundleArtifactManifestBuilder.h"
#include "game/assets/pipeline/FileSystemManifestBuilder.h"
#include "game/assets/pipeline/TerribleYamlParser.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

namespace {

class ManifestBuilderTest : public WorldTest {
 protected:
  // Returns the text of the manifest, and loads its compiled form.
  Json::Value Build(ManifestBuilder&& builder, const std::string& version) {
    builder.BuildManifest(folder.Path(), built, "Android", "Assets.manifest.{0}.{1}.bin", "AssetVersion",
                          true, bundles);
    EXPECT_EQ(ReadFile(built + "/asset.version.json"), R"({"AssetVersion":")" + version + "\"}");
    const std::string name = folder.Path() + "/Assets.manifest." + version + ".Android";
    EXPECT_TRUE(manifest.Load(name + ".bin"));
    return Json::Parser::ParseFile(name + ".txt");
  }

  const TemporaryFolder folder;
  const std::string built = folder.Path() + "/Built";
  ManifestBuilder::BundleInfos bundles = {{.bundleName = "heroes"},
                                          {.bundleName = "cloth", .forceLocal = true}};
  AssetManifest manifest;
};

TEST_F(ManifestBuilderTest, ManifestsSayWhatTheBuildHasMade) {
  WriteFile(built + "/Built.manifest", R"(CRC: 1
AssetBundleManifest:
  AssetBundleInfos:
    Info_0:
      Name: heroes
      Dependencies:
        Dependency_0: metal
        Dependency_1: cloth
)");
  WriteFile(built + "/heroes.manifest", R"(CRC: 4000000000
Assets:
- Heroes.old/Varn - the
  bold.png
- Heroes/Story.txt
Dependencies:
- /made/metal.v1
- /made/cloth
)");
  WriteFile(built + "/cloth.manifest", "CRC: 7\nAssets:\n- Cloth.png\nDependencies: []\n");
  for (const std::string name : {"stray", "data"})
    WriteFile(built + "/" + name + ".manifest", "CRC: 9\nAssets:\n- Stray.png\nDependencies: []\n");
  for (const std::string name : {"heroes", "cloth", "stray"})
    WriteFile(built + "/" + name, "bytes of " + name);

  const Json::Value text = Build(BundleArtifactManifestBuilder(), Crypto::Sha1Text("74000000000"));
  EXPECT_EQ(*manifest.TryGetData("Varn - the bold"),
            (AssetManifest::AssetData{"Varn - the bold", 294967296, 4000000000u, "heroes", "Heroes"}));
  EXPECT_TRUE(manifest.TryGetData("Cloth")->forcedLocal);
  EXPECT_EQ(manifest.GetBundleDependenciesForBundle("heroes"), (std::vector<std::string>{"metal", "cloth"}));
  EXPECT_EQ(manifest.GetHashByBundleName("cloth"), Crypto::Sha1Text("bytes of cloth"));
  EXPECT_EQ(manifest.GetBundlePath("heroes", true).bytes, 15);
  EXPECT_FALSE(manifest.AssetExists("Stray"));
  EXPECT_FALSE(text["assets"]["Story"].Has("l") || text["bundles"]["cloth"].Has("dependencies"));
  EXPECT_EQ(problems.size(), 2u) << "a bundle is missing, and it is that of the data";

  ManifestBuilder::BundleInfo read;
  read.Parse(text["bundles"]["heroes"]);
  EXPECT_TRUE(read.IsEqual(bundles[0]));
  EXPECT_FALSE(read.IsEqual(bundles[1]));
  EXPECT_EQ(TerribleYamlParser::TrimPath("C:\\b\\bundles\\hero.two.manifest"), "hero");
}

TEST_F(ManifestBuilderTest, WithoutBundlesTheFilesThemselvesAreListed) {
  bundles[0].containedAssets = {{.name = "Varn", .path = "C:\\game\\Heroes\\Varn.png"},
                                {.name = "Story", .path = "C:/game/Texts/Long/Story.txt"}};
  const Json::Value text = Build(FileSystemManifestBuilder("C:/game"), "Editor");
  EXPECT_EQ(*manifest.TryGetData("Varn"), (AssetManifest::AssetData{"Varn", 0, 0, "heroes", "Heroes"}));
  EXPECT_EQ(manifest.GetBundlePath("heroes", false).path, "Texts/Long") << "the last is the main asset";
  EXPECT_FALSE(text["bundles"].Has("cloth")) << "it has no assets";

  const FullDisk disk(10);
  EXPECT_THROW(Build(FileSystemManifestBuilder(), "Editor"), std::runtime_error);
}

}  // namespace
