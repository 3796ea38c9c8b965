#pragma once

#include <gtest/gtest.h>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/objects/World.h"

// An empty world for each test, and the log's lines to look at.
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
  }

  static void Frames(int count, float seconds = 0.1f) {
    for (int i = 0; i < count; ++i) World::Frame(seconds);
  }

  std::vector<std::string> problems;  // errors and exceptions

 private:
  void Hear(const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error || kind == LogKind::Exception) problems.push_back(text);
  }
};
