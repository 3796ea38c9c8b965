#include "game/assets/AssetManifest.h"

#include "engine/content/FileSet.h"
#include "game/cellar/FileUtils.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

namespace {

class AssetManifestTest : public WorldTest {
 protected:
  AssetManifestTest() {
    manifest.LoadFromBytes(Json::Compiler::Compile(Json::Parser::Parse(R"({
      "bundles": {
        "heroes": {"crc": 4000000000, "mainAsset": "Varn", "bytes": 70, "hash": "abc",
                   "dependencies": ["gone", "steel"]},
        "steel": {"crc": 5, "mainAsset": "Steel", "bytes": 7, "hash": ""},
        "odd": {"mainAsset": "Nobody", "bytes": 1, "hash": "odd"}},
      "assets": {
        "Varn": {"v": 3, "c": 4000000000, "b": "heroes", "p": "Heroes/Varn"},
        "Steel": {"v": 4, "c": 5, "b": "steel", "p": "Metal"},
        "Button": {"b": "none", "p": "Data/Resources/UI", "l": true},
        "Loose": {"b": "none", "p": "UI", "l": true}}})")));
  }
  AssetManifest manifest;
};

TEST_F(AssetManifestTest, FindsBundlesByNameAndByHash) {
  const std::tuple<std::string, bool, std::optional<std::string>, int64_t> cases[] = {
      {"heroes", false, "heroes", 70}, {"abc", false, "heroes", 70},   {"heroes", true, "abc", 70},
      {"steel", true, "steel", 7},     {"odd", true, std::nullopt, 1}, {"nobody", true, std::nullopt, 0},
  };
  for (const auto& [name, hashed, path, bytes] : cases) {
    manifest.UseBundleHash = hashed;
    EXPECT_EQ(manifest.GetBundlePath(name, true).path, path) << name;
    EXPECT_EQ(manifest.GetBundlePath(name, true).bytes, bytes);
  }
  EXPECT_EQ(manifest.GetBundlePath("heroes", true).crc, 4000000000u);
  EXPECT_EQ(manifest.GetBundlePath("heroes", false).path, "Heroes/Varn");
}

TEST_F(AssetManifestTest, FindsAssetsInBundlesAndInThePackage) {
  EXPECT_EQ(manifest.GetResourceLocation("Varn", true).path, "heroes");
  EXPECT_EQ(manifest.GetResourceLocation("Varn", false).path, "Heroes/Varn");
  EXPECT_EQ(manifest.GetResourceLocation("Button", true).path, "UI/Button");
  EXPECT_EQ(manifest.GetResourceLocation("Loose", true).path, "UI/Loose");
  EXPECT_TRUE(manifest.GetResourceLocation("Loose", true).forcedLocal);
  EXPECT_EQ(manifest.GetDependenciesForAsset("Varn"), std::vector<std::string>{"Steel"});
  EXPECT_EQ(manifest.GetBundleDependenciesForBundle("heroes").size(), 2u);
  EXPECT_FALSE(manifest.GetBundleForAsset("Nobody"));
}

TEST_F(AssetManifestTest, ADamagedFileIsRemovedSoThatItIsFetchedAnew) {
  const TemporaryFolder folder;
  const std::string path = folder.Path() + "/manifest";
  EXPECT_FALSE(manifest.Load(path));
  EXPECT_TRUE(manifest.TryGetData("Varn")) << "a missing file changes nothing";
  WriteFile(path, "QJSN and then nonsense");
  EXPECT_FALSE(manifest.Load(path));
  EXPECT_TRUE(problems.empty()) << "whoever wanted it tells the player";
  EXPECT_FALSE(ReadFile(path));
  EXPECT_FALSE(manifest.TryGetData("Varn"));
}

TEST_F(AssetManifestTest, BundlesThatNeedEachOtherAreDamage) {
  const Json::Value circle = Json::Parser::Parse(R"({
      "bundles": {"a": {"mainAsset": "A", "dependencies": ["b"]}, "b": {"mainAsset": "B", "dependencies": ["a"]}},
      "assets": {"A": {"b": "a"}, "B": {"b": "b"}}})");
  EXPECT_THROW(manifest.LoadFromBytes(Json::Compiler::Compile(circle)), std::runtime_error);
}

TEST(FileUtilsTest, FoldersAreCopiedOverWhatIsThere) {
  const TemporaryFolder folder;
  const std::string from = folder.Path() + "/from", to = folder.Path() + "/to";
  WriteFile(from + "/deep/file", "new");
  WriteFile(to + "/deep/file", "old", 0444);
  WriteFile(to + "/other", "stays");
  FileUtils::CopyDirectories(from, to);
  FileUtils::DeleteDirectory(from);
  EXPECT_EQ(Folder(folder.Path()).Names(), (std::vector<std::string>{"to/deep/file", "to/other"}));
  EXPECT_EQ(ReadFile(to + "/deep/file"), "new");
}

TEST(FileUtilsTest, Paths) {
  const std::pair<std::string, const char*> cases[] = {
      {FileUtils::MakeFilePath({"a/", "b"}), "a/b"},
      {FileUtils::MakeFilePath({"a", "/b"}), "a/b"},
      {FileUtils::MakeFilePath({"a", "", "b"}), "a/b"},
      {FileUtils::MakeFilePath({"a/", "/b"}), "a//b"},
      {FileUtils::ReducePath("x/y/../z"), "x/z"},
      {FileUtils::ReducePath("/x/../y"), "/y"},
      {FileUtils::ReducePath("../x"), "x"},
      {FileUtils::UrlEscape("my bundle+1"), "my%20bundle+1"},
      {FileUtils::TrimExtension("folder.two/name.png"), "folder"},
      {FileUtils::StripExtensionFromFile("folder.two/name.png"), "folder.two/name"},
      {FileUtils::StripPathFromFileName("a/b/c.png"), "c.png"},
      {FileUtils::GetRelativePath("a/b/c", "a/b"), "c"},
      {FileUtils::GetRelativePath("a/x/c", "a/b/c"), "x/"},
  };
  for (const auto& [path, expected] : cases) EXPECT_EQ(path, expected);
}

}  // namespace
