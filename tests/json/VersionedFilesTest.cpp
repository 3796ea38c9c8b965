#include "json/VersionedFiles.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "json/Compiler.h"
#include "json/File.h"
#include "json/Parser.h"

namespace {

TEST(VersionedFiles, WritesWhatTheClientDownloads) {
  const std::string folder = testing::TempDir() + "versioned" + std::to_string(getpid());
  std::filesystem::create_directories(folder);
  const auto tasks = VersionedFiles::ReadVersionFileConfig(Json::Parser::Parse(R"([
    {"taskName":"plain","versionFile":"p.version","dataFile":"p.json"},
    {"taskName":"both","versionFile":"b.version","dataFile":"b.json","compiledFile":"b.bin"}])"));
  const Json::Value contents = Json::Parser::Parse(R"({"a":1})");
  for (const VersionedFileTask& task : tasks) VersionedFiles::WriteTask(folder, task, contents);

  const auto read = [&](const char* name) { return Json::ReadFile(folder + "/" + name); };
  EXPECT_EQ(read("p.json"), R"({"a":1})");
  EXPECT_EQ(read("p.version"), "[" + std::to_string(Json::Compiler::FnvHash32String(R"({"a":1})", 0)) + "]");
  EXPECT_EQ(Json::Compiler::Parse(read("b.bin"))["a"].AsInt(), 1);
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 5);

  EXPECT_EQ(VersionedFiles::GetTaskByName(tasks, "both")->PayloadName(), "b.bin");
  EXPECT_EQ(VersionedFiles::GetTaskByName(tasks, "none"), nullptr);
  EXPECT_TRUE(VersionedFiles::IsFileVersioned(tasks, "b.json"));
  std::filesystem::remove_all(folder);
}

}  // namespace
