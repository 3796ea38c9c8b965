#include "engine/drawing/FramePace.h"

namespace {

constexpr int32_t proofsNeeded = 20;

}  // namespace

// Drivers may take some pictures ahead, or never wait, or follow another screen. That only shows while
// nothing else keeps the game.
bool FramePace::Follows(double lasted, double beat) {
  const double pictures = lasted / beat;
  const bool fits = std::abs(pictures - std::max(1.0, std::round(pictures))) < 0.1;
  if (std::abs(_proofs) < proofsNeeded) _proofs += fits ? 1 : -3;
  return _proofs >= proofsNeeded;
}

double FramePace::NextBegin(double begun, double now, double waited, int32_t screenRate, int32_t frameRate) {
  constexpr int32_t slowest = 67;
  const double lasted = now - std::exchange(_taken, now);
  if (std::exchange(_screenRate, screenRate) != screenRate) _proofs = 0;
  if (_proofs <= -proofsNeeded && --_proofs <= -_doubt) {
    _proofs = 0;
    _doubt *= 2;
  }
  // The screen's own beat decides about the last bit.
  if (screenRate < slowest || _proofs <= -proofsNeeded) return begun + 0.9 / frameRate;

  const double beat = 1.0 / screenRate;
  if (!Follows(lasted, beat)) {
    _due = now - beat;
    return now + (_proofs & 1) * beat / 3;  // every other frame comes late, which only a screen evens out
  }
  if (waited > beat / 4) _due = now - beat;  // what has waited comes back with a beat
  const double pictures = std::floor(static_cast<double>(screenRate) / frameRate + 0.1);
  _due += std::max(pictures, std::ceil((now - _due) / beat - 0.1)) * beat;
  return now;
}
