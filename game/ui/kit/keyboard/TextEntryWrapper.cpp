#include "game/ui/kit/keyboard/TextEntryWrapper.h"

#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/Touch.h"

TextEntryWrapper::TextEntryWrapper(Label& targetLabel, Action<const std::string&> publishCallback,
                                   bool clearOnOpen, int32_t limit)
    : _targetLabel(&targetLabel),
      _publishCallback(std::move(publishCallback)),
      _originalText(targetLabel.Text()),
      _hadMarkup(targetLabel.Markup()),
      _activeKeyboard(KeyboardFactory::Open(clearOnOpen ? "" : _originalText)) {
  _activeKeyboard->SetHideInput(true);
  OpenField(limit);
  _typed.Keep([this] { Close(); });
}

// It brings the caret and the clipboard. It lies on the label's ground, where clicks arrive, and stays there,
// switched off, for the next time.
void TextEntryWrapper::OpenField(int32_t limit) {
  const Ref<BoxCollider> ground = _targetLabel->Owner().GetInParents<BoxCollider>();
  Object& place = ground ? ground->Owner() : _targetLabel->Owner();
  _field = place.Get<TextInput>();
  if (!_field) _field = &place.Add<TextInput>();
  _field->label = _targetLabel;
  _field->characterLimit = limit;
  _field->activeTextColor = _field->caretColor = _targetLabel->Tint();
  _field->SetEnabled(true);
  _field->SetValue(_activeKeyboard->Text());
  _targetLabel->SetMarkup(false);
  _field->SetSelected(false);  // its place may be, as the button that was clicked
  _field->SetSelected(true);
}

// Enter and Escape leave the field, and so does a click beside it. That one comes first: what the callback
// asks of the server may block it.
void TextEntryWrapper::Update() {
  const bool isLeft = !_field || !_field->IsSelected();
  if (isLeft && Touch::Active().empty()) Close();
}

// The callback comes last: it may close this entry again, drop it, or begin another.
void TextEntryWrapper::Close() {
  if (IsFinished()) return;
  const std::unique_ptr<IKeyboard> keyboard = std::move(_activeKeyboard);
  _typed.Saved();
  keyboard->SetActive(false);
  if (_field) {
    keyboard->SetText(_field->Value());
    _field->SetEnabled(false);
  }
  if (_targetLabel) _targetLabel->SetMarkup(_hadMarkup);
  if (!keyboard->WasCanceled()) return _publishCallback(keyboard->Text());
  if (_targetLabel) _targetLabel->SetText(_originalText);
}
