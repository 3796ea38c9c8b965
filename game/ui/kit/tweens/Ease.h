#pragma once

#include "json/Standard.h"

// Easing after Robert Penner: t of d seconds have passed, b is the value at the start, c its whole change.
struct Linear {
  static double EaseNone(double t, double b, double c, double d) { return c * t / d + b; }
  static double EaseIn(double t, double b, double c, double d) { return EaseNone(t, b, c, d); }
  static double EaseOut(double t, double b, double c, double d) { return EaseNone(t, b, c, d); }
  static double EaseInOut(double t, double b, double c, double d) { return EaseNone(t, b, c, d); }
};

struct Quad {
  static double EaseIn(double t, double b, double c, double d);
  static double EaseOut(double t, double b, double c, double d);
  static double EaseInOut(double t, double b, double c, double d);
};

struct Bounce {
  static double EaseIn(double t, double b, double c, double d);
  static double EaseOut(double t, double b, double c, double d);
  static double EaseInOut(double t, double b, double c, double d);
};
