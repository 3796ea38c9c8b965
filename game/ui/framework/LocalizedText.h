#pragma once

#include "engine/objects/Object.h"

// Stands beside a label that its layout or code has given a text id, and puts the text itself there when the
// label first shows. Whatever else code has set by then stays.
class LocalizedText final : public Component {
 public:
  static void Describe(Type<LocalizedText>& type);

  // A label that was switched off while code wrote its text has that at first, not an id.
  static bool IsTextId(std::string_view text) {
    return text.find('_') != text.npos && text.find(' ') == text.npos;
  }

  bool colorText = false;  // the text names colors that stand for something in the game

  // For developers: the id in place of the text, and back. What code has written since stays.
  void ShowId(bool id);

  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  std::string TextOf(const std::string& key) const;

  std::string _authored;
};
