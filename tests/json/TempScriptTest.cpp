#include "json/TempScript.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

using Scripting::TempScript;

TEST(TempScript, CollectsLinesAndExitCodeAndLeavesNoFile) {
  const std::string folder = testing::TempDir() + "script" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  std::vector<std::string> lines;
  bool exited = false;
  TempScript script(folder, "echo hello; pwd; echo trouble >&2; printf rest; exit 3");
  std::string heard;
  script.StdError().Subscribe([&](const Scripting::StreamEventArgs& event) { heard += event.Line; });
  script.Exited().Subscribe([&] { heard += exited ? " late" : " and gone"; });
  script.StdOut().Unsubscribe(script.StdOut().Subscribe([](const auto&) { ADD_FAILURE(); }));
  const auto info =
      script.Run([&](const std::string& line) { lines.push_back(line); }, {}, [&] { exited = true; });
  info->Wait();
  EXPECT_EQ(lines, (std::vector<std::string>{"hello", std::filesystem::canonical(folder), "rest"}));
  EXPECT_EQ(info->StdErr(), "trouble\n");
  EXPECT_EQ(info->ExitCode(), 3);
  EXPECT_TRUE(exited);
  EXPECT_TRUE(std::filesystem::is_empty(folder));
  EXPECT_EQ(heard, "trouble and gone");

  TempScript waited(folder, "echo $PATH");
  EXPECT_TRUE(waited.RunAndWait()->StdOut().ends_with(":/usr/local/bin:/usr/bin\n"));
  EXPECT_TRUE(std::filesystem::exists(waited.TempFilePath()));
  waited.Dispose();
  waited.Dispose();
  EXPECT_TRUE(std::filesystem::is_empty(folder));
  std::filesystem::remove_all(folder);

  EXPECT_TRUE(script.Run()->FailedToStart());
  EXPECT_THROW(script.RunAndWait(), std::runtime_error);
}

}  // namespace
