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

// The field has the caret and the clipboard. It is added to the label's background, which receives the
// clicks, and stays there for the next time, switched off.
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
  _field->SetSelected(false);  // its object may be selected, as the button that was clicked
  _field->SetSelected(true);
}

// Enter, Escape and a click outside leave the field. This waits until the click has been handled, because the
// callback may send a request to the server, and that could block the click.
void TextEntryWrapper::Update() {
  const bool isLeft = !_field || !_field->IsSelected();
  if (isLeft && Touch::Active().empty()) Close();
}

// The callback comes last, because it may close this entry again, delete it, or begin another.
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
