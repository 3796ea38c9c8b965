#pragma once

#include <ctime>

#include "engine/objects/World.h"

// Measures how much processor time each frame takes on the thread that runs it, in milliseconds. Other
// programs do not affect this.
class FrameTimes {
 public:
  void Run(float seconds) {
    const double began = Now();
    World::Frame(seconds);
    _all.push_back(Now() - began);
  }
  void Forget() { _all.clear(); }

  double Last() const { return _all.back(); }
  double Longest() const { return std::ranges::max(_all); }
  double Usual() const {
    std::vector<double> sorted = _all;
    std::ranges::sort(sorted);
    return sorted.at(sorted.size() / 2);
  }

 private:
  static double Now() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
  }

  std::vector<double> _all;
};
