#pragma once

#include "engine/toolkit/Font.h"
#include "game/data/config/IntRGBColor.h"

// The colors that code gives to buttons and texts, and the settings for each role of a text.
struct UIStyleguide {
  static constexpr IntRGBColor SilverButtonInvalidColor{114, 115, 118, 255};
  static constexpr IntRGBColor GoldButtonInvalidColor{101, 105, 120, 255};
  static constexpr IntRGBColor IconInvalidColor{184, 184, 184, 255};
  static constexpr IntRGBColor TitleColor{200, 231, 247, 255};
  static constexpr IntRGBColor DescriptionColor{78, 155, 208, 255};
  static constexpr IntRGBColor SubDescriptionColor{35, 92, 135, 255};
  static constexpr IntRGBColor LockedTextColor{109, 110, 112, 255};
  static constexpr IntRGBColor SpecialTextColor{222, 203, 72, 255};
  static constexpr IntRGBColor AngryTextColor{243, 118, 125, 255};
  static constexpr IntRGBColor SilverButtonFontColor{144, 144, 144, 255};
  static constexpr IntRGBColor GoldButtonFontColor{255, 255, 255, 255};
  static constexpr IntRGBColor SilverButtonInvalidFontColor{3, 9, 13, 255};
  static constexpr IntRGBColor GoldButtonInvalidFontColor{15, 13, 8, 255};
  static constexpr IntRGBColor SilverButtonDropShadowColor{0, 0, 0, 255};
  static constexpr IntRGBColor GoldButtonDropShadowColor{0, 0, 0, 255};
  static constexpr IntRGBColor SilverButtonInvalidDropShadowColor{97, 102, 105, 255};
  static constexpr IntRGBColor GoldButtonInvalidDropShadowColor{109, 104, 80, 255};

  // The index of a role in the tables below. Unknown looks wrong on purpose, so that it is noticed.
  enum FontStyleName {
    Unknown,
    SilverButtonText,
    GoldButtonText,
    Title,
    Description,
    SubDescription,
    Locked,
    Special,
    Angry
  };
  template <class T>
  using ByRole = std::array<T, Angry + 1>;

  static constexpr ByRole<int32_t> FontStyleSizes = {24, 22, 22, 24, 22, 22, 22, 22, 22};
  static constexpr ByRole<Color> FontStyleColors = {
      Color{1, 0, 1, 1},   SilverButtonFontColor, GoldButtonFontColor, TitleColor,    DescriptionColor,
      SubDescriptionColor, LockedTextColor,       SpecialTextColor,    AngryTextColor};
  static constexpr ByRole<FontStyle> FontStyleStyles{};  // all normal
  static constexpr ByRole<bool> FontStyleHasDrop = {true, true, true};
  static constexpr ByRole<Color> FontStyleDropColor = {Color{1, 0, 0, 1}, SilverButtonDropShadowColor,
                                                       GoldButtonDropShadowColor};  // the rest white
};
