#pragma once

#include <csignal>
#include <filesystem>

#include <sys/resource.h>

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"

// A temporary folder that is deleted after the test.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string path = (std::filesystem::temp_directory_path() / "ostrel-XXXXXX").string();
    if (!mkdtemp(path.data())) throw std::runtime_error("No temporary folder");
    _path = path;
  }
  ~TemporaryFolder() { std::filesystem::remove_all(_path); }
  TemporaryFolder(const TemporaryFolder&) = delete;
  const std::string& Path() const { return _path; }

 private:
  std::string _path;
};

// As long as it exists, no file can grow beyond this many bytes, as on a full disk.
class FullDisk {
 public:
  explicit FullDisk(rlim_t bytes) {
    getrlimit(RLIMIT_FSIZE, &_before);
    _handler = signal(SIGXFSZ, SIG_IGN);
    const rlimit limit{bytes, _before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &_before);
    signal(SIGXFSZ, _handler);
  }
  FullDisk(const FullDisk&) = delete;

 private:
  rlimit _before{};
  void (*_handler)(int);
};

// An empty world for each test. It collects the errors in the log, and resets the package after the test.
class WorldTest : public testing::Test, public Tracked {
 protected:
  WorldTest() {
    World::Reset();
    Clock::Reset();
    Log::SetPrinted(false);
    Log::Listen({this, &WorldTest::Hear});
  }
  ~WorldTest() override {
    Log::Unlisten({this, &WorldTest::Hear});
    World::Reset();
    if (Resources::Package() != _packageBefore) Resources::SetPackage(_packageBefore);
    Graphics::Rest();  // otherwise the next tests would draw all their frames
  }

  static void Frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) World::Frame(seconds);
  }

  std::vector<std::string> problems;  // errors and exceptions

 private:
  void Hear(const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error || kind == LogKind::Exception) problems.push_back(text);
  }

  const std::string _packageBefore = Resources::Package();
};
