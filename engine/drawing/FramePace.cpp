#include "engine/drawing/FramePace.h"

namespace {

constexpr int32_t proofsNeeded = 20;

}  // namespace

// Whether frames really follow the screen's rate. Drivers may queue pictures, never wait, or follow another
// screen. This only shows while nothing else delays the game.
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
  // The next frame begins a little early, and then waits for the screen itself to refresh.
  if (screenRate < slowest || _proofs <= -proofsNeeded) return begun + 0.9 / frameRate;

  const double beat = 1.0 / screenRate;
  if (!Follows(lasted, beat)) {
    _due = now - beat;
    return now + (_proofs & 1) * beat / 3;  // delays every other frame; only a waiting screen evens that out
  }
  if (waited > beat / 4) _due = now - beat;  // a wait ends when the screen refreshes
  const double pictures = std::floor(static_cast<double>(screenRate) / frameRate + 0.1);
  _due += std::max(pictures, std::ceil((now - _due) / beat - 0.1)) * beat;
  return now;
}
