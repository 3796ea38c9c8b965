#pragma once

#include "game/cellar/Unsaved.h"
#include "game/ui/kit/keyboard/KeyboardFactory.h"

class Label;
class TextInput;

// Lets the player type a text into a label, which is an input field for that time. The screen updates this in
// each frame until it is finished. If the game is minimized or closed, the text so far counts.
class TextEntryWrapper {
 public:
  // The callback gets the text unless the player cancels. `limit` counts letters; 0 means that there is none.
  TextEntryWrapper(Label& targetLabel, Action<const std::string&> publishCallback, bool clearOnOpen,
                   int32_t limit = 0);
  TextEntryWrapper(const TextEntryWrapper&) = delete;
  ~TextEntryWrapper() { Close(); }

  void Update();
  bool IsFinished() const { return !_activeKeyboard; }
  void Close();

 private:
  void OpenField(int32_t limit);

  Ref<Label> _targetLabel;
  Action<const std::string&> _publishCallback;
  std::string _originalText;
  bool _hadMarkup;
  std::unique_ptr<IKeyboard> _activeKeyboard;
  Ref<TextInput> _field;
  Unsaved _typed;
};
