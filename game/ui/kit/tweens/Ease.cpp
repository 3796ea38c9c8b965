#include "game/ui/kit/tweens/Ease.h"

#include "json/Standard.h"

double Quad::EaseIn(double t, double b, double c, double d) {
  const double s = t / d;
  return c * s * s + b;
}

double Quad::EaseOut(double t, double b, double c, double d) {
  const double s = t / d;
  return -c * s * (s - 2) + b;
}

double Quad::EaseInOut(double t, double b, double c, double d) {
  const double s = t / (d / 2);
  return s < 1 ? c / 2 * s * s + b : -c / 2 * ((s - 1) * (s - 3) - 1) + b;
}

double Bounce::EaseIn(double t, double b, double c, double d) {
  return c - EaseOut(d - t, 0, c, d) + b;
}

// Four arcs, each a quarter as high as the one before.
double Bounce::EaseOut(double t, double b, double c, double d) {
  struct Arc {
    double end, middle, height;
  };
  constexpr Arc arcs[] = {{1, 0, 0}, {2, 1.5, 0.75}, {2.5, 2.25, 0.9375}, {HUGE_VAL, 2.625, 0.984375}};
  constexpr double width = 2.75;
  const double s = t / d;
  const Arc& arc =
      *std::ranges::find_if(arcs, [&](const Arc& candidate) { return s < candidate.end / width; });
  const double fromMiddle = s - arc.middle / width;
  return c * (7.5625 * fromMiddle * fromMiddle + arc.height) + b;
}

double Bounce::EaseInOut(double t, double b, double c, double d) {
  if (t < d / 2) return (c - EaseOut(d - 2 * t, 0, c, d)) * 0.5 + b;
  return EaseOut(2 * t - d, 0, c, d) * 0.5 + c * 0.5 + b;
}
