#pragma once

#include "engine/base/Math.h"
#include "game/data/DataLoader.h"

// A color that is written in bytes: {"R": 255, "G": 128, "B": 0}, and "A" if it is not opaque.
struct IntRGBColor : Color {
  IntRGBColor() : Color{0, 0, 0, 1} {}
};

template <>
struct Json::FieldOf<IntRGBColor> : PlainField<IntRGBColor> {
  static void Read(IntRGBColor& color, const Value& value, Reading& reading);
  static Value Write(const IntRGBColor& color);
};

// A color by name; with a gradient it fades into the second one.
struct ColorConfig {
  std::string Name;
  bool Gradient = false;
  IntRGBColor MainColor;
  IntRGBColor SubColor;
  static void Describe(Type<ColorConfig>& type);
};

// The colors of combat texts, bars and screens.
class ColorManager : public Tracked {
 public:
  void Setup(const DataLoader& load);
  void Teardown() { _colors.clear(); }

  // The case of the name does not matter. Null, and a warning, if there is none.
  std::shared_ptr<const ColorConfig> GetColorByName(const std::string& name) const;

 private:
  void OnFileLoaded(const DataFile& file);

  std::map<std::string, std::shared_ptr<const ColorConfig>> _colors;  // by the name in lower case
};
