#pragma once

#include "engine/objects/Object.h"

// For a label that gets a text id from its layout or from code. When the label is first shown, this replaces
// the id with the text. Any other text that code has set by then stays.
class LocalizedText final : public Component {
 public:
  static void Describe(Type<LocalizedText>& type);

  // A label that was switched off while code set its text has that text at first, not an id.
  static bool IsTextId(std::string_view text) {
    return text.find('_') != text.npos && text.find(' ') == text.npos;
  }

  bool colorText = false;  // the text contains names of game colors, such as [red]

  // For developers: shows the id instead of the text, and back. Text that code has set since then stays.
  void ShowId(bool id);

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  std::string TextOf(const std::string& key) const;

  std::string _authored;
};
