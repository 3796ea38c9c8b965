#include "tools/pack/Packing.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/content/FileSet.h"
#include "json/Parser.h"

namespace fs = std::filesystem;

namespace {

class PackingTest : public testing::Test {
 protected:
  PackingTest() : _folder(fs::temp_directory_path() / ("packing" + std::to_string(getpid()))) {}
  ~PackingTest() override { fs::remove_all(_folder); }

  void Write(const std::string& file, const std::string& text) const {
    const fs::path path = _folder / "content" / file;
    fs::create_directories(path.parent_path());
    std::ofstream(path) << text;
  }
  std::optional<std::string> Made(const std::string& file) const {
    return ReadFile(_folder / "package" / file);
  }

  bool Pack(void (*stage)(Packing&)) {
    testing::internal::CaptureStderr();
    Packing packing(_folder / "content", _folder / "package");
    stage(packing);
    const bool fine = packing.Finish();
    problems = testing::internal::GetCapturedStderr();
    return fine;
  }

  fs::path _folder;
  std::string problems;
};

TEST_F(PackingTest, OnlyWhatChangedIsMadeAgainAndTheDamagedNamesItself) {
  Write("data/texts/Text_English.json", "{}");
  Write("resources/Data/Good.json", "{}");
  Write("resources/Data/Changed.txt", "one");
  EXPECT_TRUE(Pack(&PackResources)) << problems;
  const auto before = fs::last_write_time(_folder / "package/Resources/Data/Good.json");

  Write("resources/Data/Changed.txt", "two");
  Write("resources/Data/Bad.json", "{\"a\": 1,\n  \"b\" 2}");
  EXPECT_FALSE(Pack(&PackResources));
  EXPECT_NE(problems.find("content/resources/Data/Bad.json"), std::string::npos);
  EXPECT_NE(problems.find("Line 2"), std::string::npos) << problems;
  EXPECT_EQ(Made("Resources/Data/Changed.txt"), "two");
  EXPECT_EQ(fs::last_write_time(_folder / "package/Resources/Data/Good.json"), before);
  EXPECT_FALSE(Pack(&PackResources)) << "it stays a problem until it is mended";

  fs::remove(_folder / "content/resources/Data/Bad.json");
  fs::remove(_folder / "content/resources/Data/Changed.txt");
  EXPECT_TRUE(Pack(&PackResources)) << problems;
  EXPECT_FALSE(Made("Resources/Data/Changed.txt"));
  fs::remove(_folder / "package/Resources/Data/Good.json");
  EXPECT_TRUE(Pack(&PackResources)) << problems;
  EXPECT_TRUE(Made("Resources/Data/Good.json")) << "somebody has removed it";
}

// Files can move from one stage to another, and a build may have been interrupted.
TEST_F(PackingTest, AnUpdateLeavesAndMissesNothing) {
  EXPECT_TRUE(Pack([](Packing& packing) {
    packing.Make("pictures", {}, [] { return Packing::Outputs{{"Kept.png", "old"}, {"Left.png", "old"}}; });
  }));
  std::ofstream(_folder / "package/Stray.png") << "in no record";
  EXPECT_TRUE(Pack([](Packing& packing) {
    EXPECT_TRUE(Folder(packing.Package()).Names().empty()) << "a stage would take up what was left";
    packing.Make("views", {}, [] { return Packing::Outputs{{"Kept.png", "new"}}; });
  }));
  EXPECT_EQ(Folder(_folder / "package").Names(), (std::vector<std::string>{".packed.json", "Kept.png"}));
  EXPECT_EQ(Made("Kept.png"), "new");
  EXPECT_FALSE(fs::exists(_folder / "package.new"));
}

TEST_F(PackingTest, NothingThatSomebodyHasWrittenIsLostWithoutAWord) {
  Write("data/texts/Text_English.json", "{}");
  Write("resources/Data/Twice.json", "{\"room\": 1,\n\"room\": 2}");
  EXPECT_FALSE(Pack(&PackResources));
  EXPECT_NE(problems.find("content/resources/Data/Twice.json:2: \"room\" is there twice"), std::string::npos)
      << problems;
}

TEST_F(PackingTest, AnAtlasGoesOnWithoutADamagedSprite) {
  const std::string head = "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"10\" height=\"6\" ";
  Write("sprites/Test/panel.svg",
        head + "data-border=\"1 2 3 1\"><rect width=\"10\" height=\"6\" fill=\"#f00\"/></svg>");
  Write("sprites/Test/broken.svg", head + "><rect");
  Write("sprites/Test/aliases.json", "{\"box\": \"panel\", \"lost\": \"nowhere\"}");
  EXPECT_FALSE(Pack(&PackSprites));
  EXPECT_NE(problems.find("content/sprites/Test/broken.svg"), std::string::npos);
  EXPECT_NE(problems.find("nowhere"), std::string::npos);
  const Json::Value sprites =
      Json::Parser::Parse(Made("Resources/Atlases/Test.atlas.json").value_or(""))["sprites"];
  ASSERT_EQ(sprites["panel"].Size(), 8);
  EXPECT_EQ(sprites["panel"][2].AsInt(), 20);
  EXPECT_EQ(sprites["panel"][5].AsInt(), 4) << "the lower border, in pixels";
  EXPECT_EQ(sprites["box"][2].AsInt(), 20);
  EXPECT_FALSE(sprites.Has("broken"));
}

TEST_F(PackingTest, FiguresAndPropsNameThePlaceThatIsWrong) {
  Write("figures/odd.json", R"({"colors": {"dark": "#000000"}, "parts": ["wheel"]})");
  EXPECT_FALSE(Pack(&PackFigures));
  EXPECT_NE(problems.find("content/figures/odd.json: \"colors\" has no \"light\""), std::string::npos)
      << problems;
  Write("figures/odd.json", R"({"colors": {"dark": "#000000", "light": "#FFFFFF", "skin": "#C08060"},
                                "face": {"temper": "hungry"}})");
  EXPECT_FALSE(Pack(&PackFigures));
  EXPECT_NE(problems.find("there is no temper \"hungry\"; there are calm, "), std::string::npos) << problems;
  Write("props/odd.json", R"({"shapes": [{"group": [{"block": [1, 1], "color": "#FFFFFF"}], "times": 2}]})");
  EXPECT_FALSE(Pack(&PackProps));
  EXPECT_NE(problems.find("shapes[0].group[0]: three numbers are expected"), std::string::npos) << problems;
  Write("props/odd.json", R"({"shapes": [{"prop": "odd"}]})");
  EXPECT_FALSE(Pack(&PackProps));
  EXPECT_NE(problems.find("a prop is part of itself"), std::string::npos) << problems;
}

TEST_F(PackingTest, APropIsMadeAgainWhenOneOfItsPartsOrThePaletteChanges) {
  Write("props/palette.json", R"({"wood": "#74503C"})");
  Write("props/post.json", R"({"shapes": [{"box": [1, 1, 1], "color": "wood"}]})");
  Write("props/fence.json", R"({"shapes": [{"group": [{"prop": "post"}], "times": 3, "along": [3, 0, 0]}]})");
  const auto fence = [&] {
    return Pack(&PackProps) ? Made("Resources/Meshes/fence.mesh").value() : problems;
  };
  std::set<std::string> meshes = {fence()};
  Write("props/post.json", R"({"shapes": [{"box": [1, 2, 1], "color": "wood"}]})");
  meshes.insert(fence());
  Write("props/palette.json", R"({"wood": "#FF503C"})");
  meshes.insert(fence());
  EXPECT_EQ(meshes.size(), 3u);
}

}  // namespace
