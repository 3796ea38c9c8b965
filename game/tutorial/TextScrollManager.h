#pragma once

#include "engine/base/Action.h"

struct TextScroll;

// Shows a piece of the story as scrolling text, from a data file:
//
//   {"Paragraphs": ["intro_1", "intro_2"], "TextScrollVelocity": 60, "LastLineStayDuration": 2}
class TextScrollManager final : public Tracked {
 public:
  using Record = std::shared_ptr<TextScroll>;  // null if there is no such file

  void LoadTextScroll(const std::string& textScrollName, Action<const Record&> onLoadComplete) const;
  // Each of these calls back when the text has ended or was skipped, or at once if there is no text.
  void PlayTextScrollWithoutFades(const std::string& textScrollName, Action<> onPlayComplete, bool skippable);
  void PlayTextScroll(const std::string& textScrollName, Action<> onPlayComplete, bool immidiateFadeOut,
                      bool immidiateFadeIn, bool skippable);
  bool RunTextScroll(const Record& textScroll, const Action<>& onPlayComplete, bool skippable,
                     Action<> onShown = {});
};
