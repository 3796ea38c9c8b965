#pragma once

#include "engine/objects/References.h"
#include "engine/toolkit/Font.h"

// Provides the font for titles in the player's language. It is on the same object as the AppProxy.
class FancyFontMapper final : public Component {
 public:
  struct FontMapping {
    std::string Language;  // "English"
    Ref<Font> Font_;
    static void Describe(Type<FontMapping>& type);
  };
  static void Describe(Type<FancyFontMapper>& type);

  Ref<Font> DefaultFont;
  std::vector<FontMapping> Mappings;  // if a language has several, the last one counts

  // Returns the given font if the game is not running.
  Ref<Font> GetFancyFont(const Ref<Font>& currentFont);

 private:
  void ResolveFontMapping(const std::string& language);

  std::optional<FontMapping> _currentMapping;  // never changes once it was found
};
