#pragma once

#include "json/Standard.h"

// Decides when each frame begins and when its picture is shown. If the screen refreshes faster than the game
// draws, every picture must stay for the same number of refreshes, or movement stutters. There the game draws
// at once and holds the picture back. Other screens even this out by themselves. All times are in seconds.
class FramePace {
 public:
  // When the next frame begins. The last one began at `begun`. The screen took its picture at `now`, and kept
  // the game waiting for `waited`. Rates are per second; 0 if the screen does not tell its own.
  double NextBegin(double begun, double now, double waited, int32_t screenRate, int32_t frameRate);
  double Due() const { return _due; }  // the next picture, not before

 private:
  bool Follows(double lasted, double beat);

  int32_t _screenRate = 0;
  int32_t _proofs = 0;   // that the screen keeps to its rate; below 0: that it does not
  int32_t _doubt = 100;  // frames until it is tried again
  double _taken = 0;     // when the screen took the last picture
  double _due = 0;
};
