#pragma once

#include "game/cellar/Unsaved.h"
#include "game/ui/kit/keyboard/KeyboardFactory.h"

class Label;
class TextInput;

// One text being typed into a label, which is a field as long as that lasts. Its screen updates it in each
// frame until it is finished; when the game is put away or closed, it is as far as it was typed.
class TextEntryWrapper {
 public:
  // The callback hears the text unless the player cancels. It takes so many letters and no more; 0 for any.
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
