#include "game/ui/kit/keyboard/TextEntryWrapper.h"

#include "engine/base/Utf8.h"
#include "engine/toolkit/Label.h"
#include "json/Text.h"

TextEntryWrapper::TextEntryWrapper(Label& targetLabel, Action<const std::string&> publishCallback,
                                   bool clearOnOpen, int32_t limit)
    : _targetLabel(&targetLabel),
      _publishCallback(std::move(publishCallback)),
      _originalText(targetLabel.Text()),
      _limit(limit),
      _activeKeyboard(KeyboardFactory::Open(clearOnOpen ? "" : _originalText)) {
  _activeKeyboard->SetHideInput(true);
  _typed.Keep([this] { Close(); });
}

// A mark that has no place any more leaves its letter as it was.
void TextEntryWrapper::KeepLimit() {
  if (_limit <= 0) return;
  std::string text = _activeKeyboard->Text();
  while (Json::CountCharacters(text) > _limit) text.resize(PreviousStep(text, text.size()));
  _activeKeyboard->SetText(text);
}

void TextEntryWrapper::Update() {
  if (IsFinished()) return;
  const bool done = _activeKeyboard->Done();
  KeepLimit();
  if (_targetLabel) _targetLabel->SetText(_activeKeyboard->Text());
  if (done) Close();
}

// The callback comes last: it may close this entry again, drop it, or begin another.
void TextEntryWrapper::Close() {
  if (IsFinished()) return;
  KeepLimit();
  const std::unique_ptr<IKeyboard> keyboard = std::move(_activeKeyboard);
  _typed.Saved();
  keyboard->SetActive(false);
  if (!keyboard->WasCanceled()) return _publishCallback(keyboard->Text());
  if (_targetLabel) _targetLabel->SetText(_originalText);
}
