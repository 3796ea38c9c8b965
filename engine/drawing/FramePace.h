#pragma once

#include "json/Standard.h"

// Says when frames begin, and when their pictures are due. On a screen that beats quicker than frames are
// wanted, each lasts as many of its pictures as the others, or what moves would stutter: there the game draws
// at once, and holds what it has drawn. Any other screen evens them out by itself. All times are in seconds.
class FramePace {
 public:
  // After a frame that had begun then: its picture has been taken now, for which the screen had the game wait
  // so long. The rates are those of a second; a screen that does not say has 0.
  double NextBegin(double begun, double now, double waited, int32_t screenRate, int32_t frameRate);
  double Due() const { return _due; }  // the next picture, not before

 private:
  bool Follows(double lasted, double beat);

  int32_t _screenRate = 0;
  int32_t _proofs = 0;   // that the screen beats as it says; below 0: that it does not
  int32_t _doubt = 100;  // frames until it is tried again
  double _taken = 0;     // the last picture
  double _due = 0;
};
