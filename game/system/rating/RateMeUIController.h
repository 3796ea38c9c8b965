#pragma once

#include "engine/base/Tracked.h"

// Whether the player may be asked for a rating now: not twice in a run, nor soon after the last time, nor
// ever again after a no. Where there is no page to rate the game on, nobody is asked.
class RateMeUIController final : public Tracked {
 public:
  std::string GetLoadingCategory() const;  // which list of screens the player gets
  bool CanShow() const;
  void Seen();
  void SetNoMoreRateMe();
  void openStore() const;

 private:
  bool _seenThisSession = false;
};
