#include "engine/toolkit/TextInput.h"

#include "engine/base/Clock.h"
#include "engine/base/Utf8.h"
#include "engine/objects/World.h"
#include "engine/toolkit/PadSelection.h"
#include "engine/toolkit/Touch.h"
#include "engine/toolkit/UICamera.h"
#include "json/Text.h"

static const Json::Registered<TextInput> registered;

Ref<TextInput> TextInput::current;

namespace {

constexpr double DoubleClickTime = 0.35;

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

// The caret, or the background of the selected text.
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
  type.Field("listens", &TextInput::listens);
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

// Called on first use, so that a later hook does not undo what other code has written.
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

// The part of a text that is allowed beside that many other characters.
std::string TextInput::Allowed(std::string text, int32_t besides) const {
  std::erase_if(text, [this](char letter) { return !Accepts(validation, letter); });
  if (characterLimit <= 0) return text;
  return FirstLetters(text, characterLimit - besides);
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
  const std::string allowed = Allowed(text, Json::CountCharacters(changed));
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
  _selectedIn = Clock::FrameNumber();
  Input::SetTyping(selected);
  Mark(_value.size(), _value.size());
}

void TextInput::OnSwitchedOff() {
  SetSelected(false);
  OnSelect(false);  // SetSelected does not do this while the object is being destroyed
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
  const size_t shown = std::max(0, label->CharacterAt(world, false));
  if (!password) return std::min(shown, _value.size());
  const std::vector<size_t> bounds = LetterBounds(_value);
  return bounds[std::min(shown, bounds.size() - 1)];
}

void TextInput::OnPress(bool down) {
  if (!down || !On() || !label) return;
  const bool wasSelected = _selected;
  const size_t place = PlaceAt(Touch::LastWorldPosition());  // before the selection moves the letters
  SetSelected(true);
  if (Touch::Now().id == Finger::Pad) return;
  const bool twice = Clock::SinceStart() - _lastPress < DoubleClickTime && wasSelected && place == _caret;
  _lastPress = Clock::SinceStart();
  if (!twice) return MoveCaret(place);
  password ? MarkAll() : Mark(WordBegin(_value, place), WordEnd(_value, place));
}

void TextInput::OnDrag(Vec2) {
  if (!_selected || !label) return;
  // Dragging beyond an edge goes one step into the hidden text.
  const Rect rect = label->LocalRect();
  const float step = label->ShownFontSize() / 2;
  Vec3 finger = label->Owner().ToLocal(Touch::LastWorldPosition());
  finger.x = std::clamp(finger.x, rect.x - step, rect.x + rect.w + step);
  Mark(_anchor, PlaceAt(label->Owner().ToWorld(finger)));
}

// --- the keys

bool TextInput::IsMeant() const {
  const bool writes = !std::ranges::all_of(Input::Typed(), IsControlCharacter);
  if (!listens || !(writes || (WithControl() && Input::Struck(Key::V)))) return false;
  const Ref<Object> selected = Touch::Selected();
  return !(selected && selected->Get<TextInput>()) && PadSelection::CanBeTouched(Owner());
}

void TextInput::OnFrame() {
  if (!_selected && IsMeant()) SetSelected(true);
  if (!_selected) return;
  if (Input::TypingCanceled()) return SetSelected(false);
  TakeTab();
  TakeMovingKeys();
  TakeClipboardKeys();
  TakeTyped();
  _blink += Clock::UnscaledFrameTime();
  ShowMarks();
}

void TextInput::TakeTab() {
  if (!Input::Struck(Key::Tab) || _selectedIn == Clock::FrameNumber()) return;
  std::vector<Ref<TextInput>> fields = World::FindAll<TextInput>();
  std::erase_if(fields, [](const Ref<TextInput>& field) {
    return !field->On() || !PadSelection::CanBeTouched(field->Owner());
  });
  const auto here = std::ranges::find(fields, this, &Ref<TextInput>::Get);
  if (here == fields.end()) return;
  const size_t steps = here - fields.begin() + (WithShift() ? fields.size() - 1 : 1);
  fields[steps % fields.size()]->SetSelected(true);
}

void TextInput::TakeMovingKeys() {
  const bool leavesMark = _anchor != _caret && !WithShift();
  const bool fromRight = label && label->IsFromRight(InLabel(_caret));
  if (Input::Struck(fromRight ? Key::Right : Key::Left)) {
    const size_t before = PreviousLetter(_value, _caret);
    MoveCaret(WithControl() ? WordBegin(_value, before) : leavesMark ? MarkBegin() : before);
  }
  if (Input::Struck(fromRight ? Key::Left : Key::Right)) {
    const size_t after = NextLetter(_value, _caret);
    MoveCaret(WithControl() ? WordEnd(_value, after) : leavesMark ? MarkEnd() : after);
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
    Replace(MarkBegin(), _anchor == _caret ? NextLetter(_value, _caret) : MarkEnd(), "");
  const std::string typed = Input::Typed();
  const std::vector<size_t> bounds = LetterBounds(typed);
  for (size_t i = 1; i < bounds.size() && _selected; ++i) {
    const std::string letter = typed.substr(bounds[i - 1], bounds[i] - bounds[i - 1]);
    const bool enter = letter[0] == '\r' || letter[0] == '\n';
    if (letter == "\b") {
      Replace(_anchor == _caret ? PreviousStep(_value, _caret) : MarkBegin(), MarkEnd(), "");
    } else if (enter && onReturnKey == InputReturn::Submit) {
      SetSelected(false);
      Submit();
    } else if (enter || !IsControlCharacter(letter[0])) {
      Replace(MarkBegin(), MarkEnd(), enter ? "\n" : letter);
    }
  }
}

// --- what is seen

size_t TextInput::InLabel(size_t place) const {
  return password ? LetterBounds(std::string_view(_value).substr(0, place)).size() - 1 : place;
}

void TextInput::ShowText() {
  if (!label) return;
  const std::string text = password ? std::string(InLabel(_value.size()), '*') : _value;
  const bool asks = text.empty() && !_selected, isLine = label->MaxLines() == 1;
  label->SetText(asks ? _defaultText : text);
  label->KeepInSight(_selected && isLine ? std::optional(InLabel(_caret)) : std::nullopt);
  label->SetTint(asks ? _defaultColor : activeTextColor);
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
  const Rect caret{place.x - 1, place.y - size * 0.2f, 2, size * 1.1f};
  marks.Show({caret}, caretColor);
  if (const Ref<UICamera> camera = UICamera::Main())
    Input::SetTypingPlace(Vec2(camera->View()->WorldToScreen(label->Owner().ToWorld({caret.x, caret.y, 0}))));
}
