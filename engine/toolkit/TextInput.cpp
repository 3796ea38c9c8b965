#include "engine/toolkit/TextInput.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Touch.h"
#include "json/Text.h"

static const Json::Registered<TextInput> registered;

Ref<TextInput> TextInput::current;

namespace {

constexpr double DoubleClickTime = 0.35;

// --- places in UTF-8

bool Continues(char byte) {
  return (byte & 0xC0) == 0x80;
}

size_t Next(const std::string& text, size_t at, size_t characters = 1) {
  for (; characters > 0 && at < text.size(); --characters) {
    ++at;
    while (at < text.size() && Continues(text[at])) ++at;
  }
  return at;
}

size_t Previous(const std::string& text, size_t at) {
  if (at > 0) --at;
  while (at > 0 && Continues(text[at])) --at;
  return at;
}

size_t CountCharacters(std::string_view text) {
  return std::ranges::count_if(text, [](char byte) { return !Continues(byte); });
}

bool IsBlank(char letter) {
  return letter == ' ' || letter == '\n';
}

size_t WordBegin(const std::string& text, size_t at) {
  while (at > 0 && !IsBlank(text[at - 1])) --at;
  return at;
}

size_t WordEnd(const std::string& text, size_t at) {
  while (at < text.size() && !IsBlank(text[at])) ++at;
  return at;
}

// --- keys

bool IsControlCharacter(char letter) {
  return static_cast<unsigned char>(letter) < ' ' || letter == 127;
}

bool WithShift() {
  return Input::Held(Key::LeftShift) || Input::Held(Key::RightShift);
}

bool WithControl() {
  return Input::Held(Key::LeftControl) || Input::Held(Key::RightControl);
}

bool Accepts(InputValidation validation, char letter) {
  const bool digit = letter >= '0' && letter <= '9';
  switch (validation) {
    case InputValidation::Integer:
      return digit || letter == '-';
    case InputValidation::Float:
      return digit || letter == '-' || letter == '.';
    case InputValidation::Alphanumeric:
      return digit || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
    case InputValidation::Email:
      return !IsBlank(letter);
    case InputValidation::None:
      break;
  }
  return true;
}

// The caret, or the ground of what is marked.
class TextMarks final : public Widget {
 public:
  static void Describe(Type<TextMarks>& type) { type.Base<Widget>(); }

  void Show(std::vector<Rect> rects, Color color) {
    SetTint(color);
    if (rects == _rects) return;
    _rects = std::move(rects);
    MarkChanged();
  }
  void Fill(Geometry& geometry) override {
    for (const Rect& rect : _rects) geometry.AddQuad(rect, {}, Color32(Tint()));
  }

 private:
  std::vector<Rect> _rects;
};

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
  type.Field("selectionColor", &TextInput::selectionColor);
  type.Field("onChange", &TextInput::onChange);
  type.Field("onSubmit", &TextInput::onSubmit);
  type.Operation("OnSelect", &TextInput::OnSelect);
  type.Operation("OnPress", &TextInput::OnPress);
  type.Operation("OnDrag", &TextInput::OnDrag);
  type.Operation("SetSelected", &TextInput::SetSelected);
  type.Operation("MarkAll", &TextInput::MarkAll);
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
  ShowText();
}

// --- the value

std::string TextInput::Value() {
  Prepare();
  return _value;
}

void TextInput::SetValue(std::string value) {
  Prepare();
  value = Allowed(std::move(value));
  const size_t end = value.size();
  if (value != _value) Change(std::move(value), end);
}

void TextInput::SetDefaultText(std::string text) {
  Prepare();
  _defaultText = std::move(text);
  if (_value.empty()) ShowText();
}

// What may stand of a text beside so many other characters.
std::string TextInput::Allowed(std::string text, size_t besides) const {
  std::erase_if(text, [this](char letter) { return !Accepts(validation, letter); });
  if (characterLimit <= 0) return text;
  const auto limit = static_cast<size_t>(characterLimit);
  text.resize(Next(text, 0, limit - std::min(limit, besides)));
  return text;
}

void TextInput::Change(std::string value, size_t caret) {
  const bool differs = value != _value;
  _value = std::move(value);
  Mark(caret, caret);
  if (!differs) return;
  const Ref<TextInput> before = std::exchange(current, this);
  onChange.Run();
  current = before;
}

void TextInput::Replace(size_t begin, size_t end, const std::string& text) {
  std::string changed = _value;
  changed.erase(begin, end - begin);
  const std::string allowed = Allowed(text, CountCharacters(changed));
  changed.insert(begin, allowed);
  Change(std::move(changed), begin + allowed.size());
}

void TextInput::Submit() {
  const Ref<TextInput> before = std::exchange(current, this);
  onSubmit.Run();
  current = before;
}

// --- the selection

void TextInput::SetSelected(bool selected) {
  if (selected) {
    Touch::Select(&Owner());
  } else if (Touch::Selected() == &Owner()) {
    Touch::Select(nullptr);
  }
}

void TextInput::OnSelect(bool selected) {
  Prepare();
  if (_selected == selected || (selected && !On())) return;
  _selected = selected;
  Input::SetTyping(selected);
  Mark(_value.size(), _value.size());
}

void TextInput::OnSwitchedOff() {
  SetSelected(false);
  OnSelect(false);  // one that is being destroyed is nobody's selection any more
}

void TextInput::Mark(size_t anchor, size_t caret) {
  _anchor = anchor;
  _caret = caret;
  _blink = 0;
  ShowText();
  ShowMarks();
}

void TextInput::MoveCaret(size_t to) {
  Mark(WithShift() ? _anchor : to, to);
}

size_t TextInput::PlaceAt(Vec3 world) {
  const size_t shown = _hidden + std::max(0, label->CharacterAt(world, false));
  return password ? Next(_value, 0, shown) : std::min(shown, _value.size());
}

void TextInput::OnPress(bool down) {
  if (!down || !On() || !label) return;
  const bool wasSelected = _selected;
  SetSelected(true);
  if (Touch::Now().id == Finger::Pad) return;
  const size_t place = PlaceAt(Touch::LastWorldPosition());
  const bool twice = Clock::SinceStart() - _lastPress < DoubleClickTime && wasSelected && place == _caret;
  _lastPress = Clock::SinceStart();
  if (!twice) return MoveCaret(place);
  password ? MarkAll() : Mark(WordBegin(_value, place), WordEnd(_value, place));
}

void TextInput::OnDrag(Vec2) {
  if (!_selected || !label) return;
  const Vec3 finger = Touch::LastWorldPosition();
  const size_t place = PlaceAt(finger);
  // Beyond an edge it takes a step into what is hidden there.
  const Rect rect = label->LocalRect();
  const float x = label->MaxLines() == 1 ? label->Owner().ToLocal(finger).x : rect.x;
  Mark(_anchor, x < rect.x ? Previous(_value, place) : x > rect.x + rect.w ? Next(_value, place) : place);
}

// --- the keys

void TextInput::OnFrame() {
  if (!_selected) return;
  if (Input::TypingCanceled()) return SetSelected(false);
  TakeMovingKeys();
  TakeClipboardKeys();
  TakeTyped();
  _blink += Clock::UnscaledFrameTime();
  ShowMarks();
}

void TextInput::TakeMovingKeys() {
  const bool leavesMark = _anchor != _caret && !WithShift();
  if (Input::Struck(Key::Left)) {
    const size_t left = Previous(_value, _caret);
    MoveCaret(WithControl() ? WordBegin(_value, left) : leavesMark ? MarkBegin() : left);
  }
  if (Input::Struck(Key::Right)) {
    const size_t right = Next(_value, _caret);
    MoveCaret(WithControl() ? WordEnd(_value, right) : leavesMark ? MarkEnd() : right);
  }
  if (Input::Struck(Key::Home)) MoveCaret(0);
  if (Input::Struck(Key::End)) MoveCaret(_value.size());
  if (const int lines = Input::Struck(Key::Up) - Input::Struck(Key::Down); lines != 0 && label) {
    const float step = label->ShownFontSize() * TextBlock::LineHeight * static_cast<float>(lines);
    MoveCaret(PlaceAt(label->Owner().ToWorld(Vec3(label->PlaceOf(InLabel(_caret)) + Vec2(0, step), 0))));
  }
}

void TextInput::TakeClipboardKeys() {
  if (!WithControl()) return;
  if (Input::Struck(Key::A)) MarkAll();
  if ((Input::Struck(Key::C) || Input::Struck(Key::X)) && _anchor != _caret && !password) {
    Input::SetClipboard(MarkedText());
    if (Input::Struck(Key::X)) Replace(MarkBegin(), MarkEnd(), "");
  }
  if (!Input::Struck(Key::V)) return;
  std::string text = Json::RepairUtf8(Input::Clipboard());
  std::ranges::replace(text, '\t', ' ');
  if (onReturnKey != InputReturn::NewLine) std::ranges::replace(text, '\n', ' ');
  std::erase_if(text, [](char letter) { return IsControlCharacter(letter) && letter != '\n'; });
  if (!text.empty()) Replace(MarkBegin(), MarkEnd(), text);
}

void TextInput::TakeTyped() {
  if (Input::Struck(Key::Delete))
    Replace(MarkBegin(), _anchor == _caret ? Next(_value, _caret) : MarkEnd(), "");
  const std::string typed = Input::Typed();
  for (size_t at = 0; at < typed.size() && _selected; at = Next(typed, at)) {
    const bool enter = typed[at] == '\r' || typed[at] == '\n';
    if (typed[at] == '\b') {
      Replace(_anchor == _caret ? Previous(_value, _caret) : MarkBegin(), MarkEnd(), "");
    } else if (enter && onReturnKey == InputReturn::Submit) {
      SetSelected(false);
      Submit();
    } else if (enter || !IsControlCharacter(typed[at])) {
      Replace(MarkBegin(), MarkEnd(), enter ? "\n" : typed.substr(at, Next(typed, at) - at));
    }
  }
}

// --- what is seen

size_t TextInput::InLabel(size_t place) const {
  const size_t shown = password ? CountCharacters(std::string_view(_value).substr(0, place)) : place;
  return shown - std::min(shown, _hidden);
}

void TextInput::ShowText() {
  if (!label) return;
  const std::string text = password ? std::string(CountCharacters(_value), '*') : _value;
  const bool asks = text.empty() && !_selected;
  if (!_selected) _hidden = 0;
  label->SetText(asks ? _defaultText : label->MaxLines() == 1 && _selected ? PartAroundCaret(text) : text);
  label->SetTint(asks ? _defaultColor : activeTextColor);
}

// A line that is longer than the label moves along with the caret, and no further than it must.
std::string TextInput::PartAroundCaret(const std::string& text) {
  TextBlock block;
  const auto size = static_cast<float>(label->FontSize());
  block.Read(text, *label->UsedFont(), label->Style(), false, label->Spacing().x / size);
  const std::vector<TextBlock::Sign>& signs = block.Signs();
  const auto signAt = [&](size_t place) -> size_t {
    return std::ranges::lower_bound(signs, place, {}, &TextBlock::Sign::source) - signs.begin();
  };
  float room = static_cast<float>(label->Width() - 2) / size;
  const auto takes = [&](size_t sign) {
    if (signs[sign].step > room) return false;
    room -= signs[sign].step;
    return true;
  };

  const size_t before = signAt(std::exchange(_hidden, 0));
  size_t begin = signAt(InLabel(_caret)), end = begin;
  while (begin > before && takes(begin - 1)) --begin;
  while (end < signs.size() && takes(end)) ++end;
  while (end == signs.size() && begin > 0 && takes(begin - 1)) --begin;

  const auto placeOf = [&](size_t sign) { return sign < signs.size() ? signs[sign].source : text.size(); };
  _hidden = placeOf(begin);
  return text.substr(_hidden, placeOf(end) - _hidden);
}

void TextInput::ShowMarks() {
  if (_marks) _marks->SetEnabled(_selected);
  if (!_selected || !label) return;
  if (!_marks) {
    const Ref<Object> object = Object::Create("Marks", &label->Owner());
    object->SetLayer(label->Owner().Layer());
    _marks = &object->Add<TextMarks>();
    _marks->SetSize(0, 0);
    _marks->SetDepth(label->Depth());
  }
  TextMarks& marks = *As<TextMarks>(_marks);
  if (_anchor != _caret)
    return marks.Show(label->RectsOf(InLabel(MarkBegin()), InLabel(MarkEnd())), selectionColor);
  if (std::fmod(_blink, 1.0f) >= 0.5f) return marks.Show({}, caretColor);
  const float size = label->ShownFontSize();
  const Vec2 place = label->PlaceOf(InLabel(_caret));
  marks.Show({{place.x - 1, place.y - size * 0.2f, 2, size * 1.1f}}, caretColor);
}
