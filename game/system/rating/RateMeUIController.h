#pragma once

#include "engine/base/Tracked.h"

// Whether the player may be asked for a rating now. Players are asked at most once in a run and not too
// often, and never again after a no. Nobody is asked if there is no page to rate the game on.
class RateMeUIController final : public Tracked {
 public:
  std::string GetLoadingCategory() const;  // the list of screens for this player
  bool CanShow() const;
  void Seen();
  void SetNoMoreRateMe();
  void openStore() const;

 private:
  bool _seenThisSession = false;
};
