#pragma once

#include "engine/objects/References.h"
#include "engine/toolkit/Font.h"

// Knows the font of titles for the player's language. It stands beside the AppProxy.
class FancyFontMapper final : public Component {
 public:
  struct FontMapping {
    std::string Language;  // "English"
    Ref<Font> Font_;
    static void Describe(Type<FontMapping>& type);
  };
  static void Describe(Type<FancyFontMapper>& type);

  Ref<Font> DefaultFont;
  std::vector<FontMapping> Mappings;  // of two for one language the last counts

  // Without a running game the given font stays.
  Ref<Font> GetFancyFont(const Ref<Font>& currentFont);

 private:
  void ResolveFontMapping(const std::string& language);

  std::optional<FontMapping> _currentMapping;  // for life, once one was found
};
