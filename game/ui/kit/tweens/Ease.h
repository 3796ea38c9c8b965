#pragma once

#include <numbers>

// Easing after Robert Penner: t of d seconds have passed, b is the value at the start, c its whole change.
struct Ease {
  static constexpr double TWO_PI = 2 * std::numbers::pi, HALF_PI = std::numbers::pi / 2;
};

struct Linear : Ease {
  static double EaseNone(double t, double b, double c, double d) { return c * t / d + b; }
  static double EaseIn(double t, double b, double c, double d) { return EaseNone(t, b, c, d); }
  static double EaseOut(double t, double b, double c, double d) { return EaseNone(t, b, c, d); }
  static double EaseInOut(double t, double b, double c, double d) { return EaseNone(t, b, c, d); }
};

struct Quad : Ease {
  static double EaseIn(double t, double b, double c, double d);
  static double EaseOut(double t, double b, double c, double d);
  static double EaseInOut(double t, double b, double c, double d);
};

struct Bounce : Ease {
  static double EaseIn(double t, double b, double c, double d);
  static double EaseOut(double t, double b, double c, double d);
  static double EaseInOut(double t, double b, double c, double d);
};
