// Tests the build script that runs at every start, in a small project.
#include "engine/content/FileSet.h"
#include "tests/engine/Fixtures.h"

namespace {

namespace fs = std::filesystem;

class BuildTest : public testing::Test {
 protected:
  BuildTest() {
    const std::string script = fs::read_symlink("/proc/self/exe").parent_path() / "../../tools/build";
    for (const char* folder : {"/tools", "/game"}) fs::create_directory(project.Path() + folder);
    fs::copy(script, project.Path() + "/tools/build");
    Write("tools/packages.txt", "");
    Write("CMakePresets.json", R"({"version": 3, "configurePresets": [
        {"name": "normal", "generator": "Ninja", "binaryDir": "${sourceDir}/out/normal"}]})");
    Write("CMakeLists.txt", R"(
        cmake_minimum_required(VERSION 3.25)
        project(Small NONE)
        add_custom_command(OUTPUT program DEPENDS game/source COMMAND sh ../../compile)
        add_custom_target(all-of-it COMMAND sh ../../end DEPENDS program))");
    // `compile` can change the source while it runs, as if somebody saved it. `end` can simulate a power cut.
    Write("compile", R"(
        read=$(cat ../../game/source)
        [ ! -e ../../saved ] || { cat ../../saved >../../game/source; rm ../../saved; }
        printf %s "$read" >program)");
    Write("end", "[ ! -e ../../cut ] || { rm ../../cut; kill -KILL $(cat ../../script); }");
    Write("game/source", "one");
  }

  void Write(const std::string& file, const std::string& text) const {
    ASSERT_TRUE(WriteFile(project.Path() + "/" + file, text));
  }

  // Returns the program that was built.
  std::string Build() const {
    const std::string command =
        "cd " + project.Path() + "; echo $$ >script; exec bash tools/build normal all-of-it >/dev/null 2>&1";
    EXPECT_NE(std::system(command.c_str()), -1);
    return ReadFile(project.Path() + "/out/normal/program").value_or("");
  }

  const TemporaryFolder project;
};

TEST_F(BuildTest, WhatAPowerCutHasSpoiledIsMadeAnew) {
  Write("cut", "");
  EXPECT_EQ(Build(), "one");
  Write("out/normal/program", std::string(3, '\0'));
  EXPECT_EQ(Build(), "one");
}

TEST_F(BuildTest, EmptyFilesOfOtherToolsAreNoPowerCut) {
  EXPECT_EQ(Build(), "one");
  // Editors ask CMake with empty files, and an interrupted ctest leaves one.
  for (const std::string file : {".cmake/api/v1/query/codemodel-v2", "Testing/Temporary/LastTest.log.tmp"}) {
    const std::string path = "out/normal/" + file;
    fs::create_directories(fs::path(project.Path() + "/" + path).parent_path());
    Write(path, "");
    Write("out/normal/program", "kept");
    EXPECT_EQ(Build(), "kept") << file;
    EXPECT_TRUE(fs::exists(project.Path() + "/" + path));
  }
}

TEST_F(BuildTest, WhatWasSavedWhileItCompiledComesWithTheNextBuild) {
  Write("saved", "two");
  EXPECT_EQ(Build(), "one");
  EXPECT_EQ(Build(), "two");
  EXPECT_EQ(Build(), "two");
}

}  // namespace
