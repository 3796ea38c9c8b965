#include "engine/content/FileSet.h"
#include "tests/engine/Fixtures.h"

namespace {

namespace fs = std::filesystem;

// Compares the bundles of the real package for two platforms, with the real tool.
class CrossPlatformValidationTest : public testing::Test {
 protected:
  CrossPlatformValidationTest() {
    const std::string built = tools + "/package/Delivery/22/AndroidASTC6x6Full/";
    for (const std::string platform : {"Android", "Linux"}) {
      fs::create_directories(folder.Path() + "/built/" + platform);
      for (const char* bundle : {"choreography_ashka", "choreography_common"}) {
        const std::string manifest = bundle + std::string(".manifest");
        fs::copy(built + manifest, folder.Path() + "/built/" + platform + "/" + manifest);
      }
      WriteFile(PathOf(platform, platform), "Assets:\n" + platform + "\n");  // manifest of the whole build
    }
  }

  std::string PathOf(const std::string& platform, const std::string& bundle) const {
    return folder.Path() + "/built/" + platform + "/" + bundle + ".manifest";
  }

  void Edit(const std::string& path, const std::string& line, const std::string& replacement) const {
    std::string text = ReadFile(path).value();
    text.replace(text.find(line), line.size(), replacement);
    WriteFile(path, text);
  }

  // Returns the tool's output and the content of its log.
  std::string Run(const std::string& arguments) const {
    const std::string command =
        "cd '" + folder.Path() + "' && rm -f *.txt; " + tools + "/check " + arguments + " 2>said";
    const bool passed = std::system(command.c_str()) == 0;
    std::string said = passed ? "passed " : "failed ";
    for (const fs::directory_entry& file : fs::directory_iterator(folder.Path())) {
      if (file.is_regular_file()) said += ReadFile(file.path()).value();
    }
    return said;
  }

  const TemporaryFolder folder;
  const std::string tools = fs::read_symlink("/proc/self/exe").parent_path();
};

TEST_F(CrossPlatformValidationTest, WhatOnePlatformLacksIsNamed) {
  const std::string step = "- Choreography/ashka/ashka_quick_step.timeline.json\n";
  const std::string dance = "- Choreography/ashka/ashka_cliff_dance.timeline.json\n";
  Edit(PathOf("Linux", "choreography_ashka"), step, "");
  Edit(PathOf("Linux", "choreography_ashka"), dance, dance + step);
  EXPECT_TRUE(Run("-TestPath built").starts_with("passed ")) << "the order does not matter";

  Edit(PathOf("Linux", "choreography_ashka"), step, "- Choreography/new.timeline.json\n");
  const std::string said = Run("-TestPath built");
  EXPECT_TRUE(said.starts_with("failed "));
  for (const std::string part :
       {"check: 2 is missing from the build!", "found 2 missing files",
        "built/Linux/choreography_ashka.manifest missing file: - Choreography/ashka/",
        "built/Android/choreography_ashka.manifest missing file: - Choreography/new"})
    EXPECT_NE(said.find(part), said.npos) << part << "\nis not in\n" << said;
}

TEST_F(CrossPlatformValidationTest, WhatCannotBeComparedIsAFailure) {
  const auto expect = [this](const std::string& arguments, const std::string& complaint) {
    const std::string said = Run(arguments);
    EXPECT_TRUE(said.starts_with("failed ") && said.find(complaint) != said.npos) << said;
  };
  expect("-TestPath nix", "ctor: The process failed: ");
  expect("-TestPath built/Linux", "base directory is empty or invalid");
  expect("-TestPath .", "base directory is empty or invalid");  // there is no manifest in it
  expect("-Changelist 7 -Branch", " - Branch param is null or empty.\n");
  expect("-Branch main -Changelist 7 -AssetVer 22", "on path Varnisk_main/Bundles/7/Bundles/22/");
  fs::remove(PathOf("Linux", "choreography_common"));
  expect("-TestPath built", "couldnt find manifest file: built/Linux/choreography_common.manifest");
}

}  // namespace
