#pragma once

#include "engine/base/Action.h"

struct TextScroll;

// Tells a piece of the story that lies in a data file of its own:
//
//   {"Paragraphs": ["intro_1", "intro_2"], "TextScrollVelocity": 60, "LastLineStayDuration": 2}
class TextScrollManager final : public Tracked {
 public:
  using Record = std::shared_ptr<TextScroll>;  // null if there is no such file

  void LoadTextScroll(const std::string& textScrollName, Action<const Record&> onLoadComplete) const;
  // Each calls back when it has been told, or skipped, and at once when there is nothing to tell.
  void PlayTextScrollWithoutFades(const std::string& textScrollName, Action<> onPlayComplete, bool skippable);
  void PlayTextScroll(const std::string& textScrollName, Action<> onPlayComplete, bool immidiateFadeOut,
                      bool immidiateFadeIn, bool skippable);
  bool RunTextScroll(const Record& textScroll, const Action<>& onPlayComplete, bool skippable);
};
