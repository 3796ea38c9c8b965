#include "engine/toolkit/TextInput.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/TextureWidget.h"
#include "engine/toolkit/UICamera.h"

static const Json::Registered<TextInput> registered;

Ref<TextInput> TextInput::current;

namespace {

bool Continues(char byte) {
  return (byte & 0xC0) == 0x80;
}

size_t Next(const std::string& text, size_t at) {
  if (at < text.size()) ++at;
  while (at < text.size() && Continues(text[at])) ++at;
  return at;
}

size_t Previous(const std::string& text, size_t at) {
  if (at > 0) --at;
  while (at > 0 && Continues(text[at])) --at;
  return at;
}

size_t CountCharacters(const std::string& text) {
  return std::ranges::count_if(text, [](char byte) { return !Continues(byte); });
}

}  // namespace

void TextInput::Describe(Type<TextInput>& type) {
  type.Base<Component>();
  type.Field("label", &TextInput::label);
  type.Field("value", &TextInput::_value);
  type.Field("defaultText", &TextInput::_defaultText);
  type.Field("characterLimit", &TextInput::characterLimit);
  type.Field("validation", &TextInput::validation);
  type.Field("onReturnKey", &TextInput::onReturnKey);
  type.Field("password", &TextInput::password);
  type.Field("activeTextColor", &TextInput::activeTextColor);
  type.Field("caretColor", &TextInput::caretColor);
  type.Field("onChange", &TextInput::onChange);
  type.Field("onSubmit", &TextInput::onSubmit);
  type.Operation("OnSelect", &TextInput::OnSelect);
  type.Operation("Submit", &TextInput::Submit);
}

void TextInput::OnCreated() {
  Prepare();
}

// At the first use, whoever makes it: a later hook must not undo what code has written.
void TextInput::Prepare() {
  if (_prepared || !label) return;
  _prepared = true;
  label->SetMarkup(false);
  _defaultColor = label->Tint();
  if (_defaultText.empty()) _defaultText = label->Text();
  _caret = _value.size();
  ShowText();
}

std::string TextInput::Value() {
  Prepare();
  return _value;
}

void TextInput::SetValue(std::string value) {
  Prepare();
  value = Allowed(std::move(value));
  if (value == _value) return;
  _value = std::move(value);
  _caret = std::min(_caret, _value.size());
  if (!_selected) _caret = _value.size();
  ShowText();
  const Ref<TextInput> before = std::exchange(current, this);
  onChange.Run();
  current = before;
}

std::string TextInput::DefaultText() {
  Prepare();
  return _defaultText;
}

void TextInput::SetDefaultText(std::string text) {
  Prepare();
  _defaultText = std::move(text);
  if (_value.empty()) ShowText();
}

std::string TextInput::Allowed(std::string text) const {
  if (validation != InputValidation::None) {
    std::erase_if(text, [this](char letter) {
      const bool digit = letter >= '0' && letter <= '9';
      const bool latin = (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
      switch (validation) {
        case InputValidation::Integer:
          return !digit && letter != '-';
        case InputValidation::Float:
          return !digit && letter != '-' && letter != '.';
        case InputValidation::Alphanumeric:
          return !digit && !latin;
        case InputValidation::Email:
          return letter == ' ';
        default:
          return false;
      }
    });
  }
  if (characterLimit <= 0) return text;
  size_t end = 0;
  for (int32_t i = 0; i < characterLimit; ++i) end = Next(text, end);
  text.resize(end);
  return text;
}

void TextInput::ShowText() {
  if (!label) return;
  const bool empty = _value.empty() && !_selected;
  if (empty) {
    label->SetText(_defaultText);
    label->SetTint(_defaultColor);
  } else {
    label->SetText(password ? std::string(CountCharacters(_value), '*') : _value);
    label->SetTint(activeTextColor);
  }
  _blink = 0;
}

bool TextInput::IsSelected() const {
  return _selected;
}

void TextInput::SetSelected(bool selected) {
  if (selected) {
    Touch::Select(&Owner());
  } else if (Touch::Selected() == &Owner()) {
    Touch::Select(nullptr);
  }
}

void TextInput::OnSelect(bool selected) {
  Prepare();
  if (selected && !On()) return;
  if (_selected == selected) return;
  _selected = selected;
  Input::SetTyping(selected);
  if (selected) {
    _caret = _value.size();
    const int32_t under =
        _value.empty() || !label ? -1 : label->CharacterAt(Touch::LastWorldPosition(), false);
    if (under >= 0 && !password) _caret = std::min<size_t>(under, _value.size());
  }
  ShowText();
  ShowCaret();
}

void TextInput::OnSwitchedOff() {
  SetSelected(false);
}

void TextInput::Submit() {
  const Ref<TextInput> before = std::exchange(current, this);
  onSubmit.Run();
  current = before;
}

void TextInput::Insert(const std::string& text) {
  const std::string before = _value;
  const size_t caret = _caret;
  std::string changed = _value;
  changed.insert(_caret, text);
  _caret += text.size();
  SetValue(std::move(changed));
  if (_value == before) _caret = caret;
}

void TextInput::OnFrame() {
  if (!_selected) return;
  if (Input::WentDown(Key::Escape)) return SetSelected(false);
  if (Input::WentDown(Key::Left)) _caret = Previous(_value, _caret);
  if (Input::WentDown(Key::Right)) _caret = Next(_value, _caret);
  if (Input::WentDown(Key::Home)) _caret = 0;
  if (Input::WentDown(Key::End)) _caret = _value.size();
  if (Input::WentDown(Key::Delete) && _caret < _value.size()) {
    std::string changed = _value;
    changed.erase(_caret, Next(_value, _caret) - _caret);
    SetValue(std::move(changed));
  }
  std::string typed;
  const std::string input = Input::Typed();
  for (const char letter : input) {
    if (static_cast<unsigned char>(letter) >= ' ' && letter != 127) {
      typed += letter;
      continue;
    }
    if (!typed.empty()) Insert(std::exchange(typed, {}));
    if (letter == '\b' && _caret > 0) {
      std::string changed = _value;
      const size_t from = Previous(_value, _caret);
      changed.erase(from, _caret - from);
      _caret = from;
      SetValue(std::move(changed));
    } else if (letter == '\r' || letter == '\n') {
      if (onReturnKey == InputReturn::NewLine) {
        Insert("\n");
      } else {
        SetSelected(false);
        return Submit();
      }
    }
  }
  if (!typed.empty()) Insert(typed);
  _blink += Clock::UnscaledFrameTime();
  ShowCaret();
}

void TextInput::ShowCaret() {
  if (!label) return;
  if (!_caretWidget) {
    if (!_selected) return;
    const Ref<Object> object = Object::Create("Caret", &label->Owner());
    object->SetLayer(label->Owner().Layer());
    auto& bar = object->Add<TextureWidget>();
    bar.SetMainTexture(Texture::Plain("white"));
    bar.SetRawPivot(PivotPoint::Bottom);
    bar.SetDepth(label->Depth());
    _caretWidget = &bar;
  }
  const float size = label->ShownFontSize();
  _caretWidget->SetSize(2, RoundToInt(size));
  _caretWidget->SetTint(caretColor);
  _caretWidget->SetEnabled(_selected && std::fmod(_blink, 1.0f) < 0.5f);
  const size_t shown = password ? CountCharacters(_value.substr(0, _caret)) : _caret;
  const Vec2 place = label->PlaceOf(shown);
  _caretWidget->Owner().SetLocalPosition({place.x, place.y - size * 0.15f, 0});
}
