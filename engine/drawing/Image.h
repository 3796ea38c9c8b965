#pragma once

#include "engine/base/Math.h"

// A color in the format of vertices and pixels.
struct Color32 {
  uint8_t r = 255, g = 255, b = 255, a = 255;

  Color32() = default;
  Color32(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : r(r), g(g), b(b), a(a) {}
  Color32(Color color) : r(Byte(color.r)), g(Byte(color.g)), b(Byte(color.b)), a(Byte(color.a)) {}
  bool operator==(const Color32&) const = default;

 private:
  static uint8_t Byte(float channel) { return static_cast<uint8_t>(RoundToInt(Clamp01(channel) * 255)); }
};

// Pixels in memory: a byte each for red, green, blue and alpha. The bottom row is first, as on the device.
struct Image {
  Image() = default;
  Image(int32_t width, int32_t height, Color fill = {0, 0, 0, 0});

  int32_t width = 0, height = 0;
  std::vector<uint8_t> bytes;

  Color At(int32_t x, int32_t y) const;  // from the bottom left; transparent outside
  void Set(int32_t x, int32_t y, Color color);

  static std::optional<Image> FromPng(std::string_view file);
  std::string ToPng(bool withAlpha = true) const;
  // False if the file cannot be written completely.
  bool SavePng(const std::string& path, bool withAlpha = true) const;
};
