#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Label.h"

JSON_ENUM(InputValidation, None, Integer, Float, Alphanumeric, Email);
JSON_ENUM(InputReturn, Submit, NewLine);

// A text that a person types into a label after clicking the widget. While it is empty, the label shows a
// hint. The label is only written when the value or the selection changes, so other code may write to it,
// too. Text is selected by dragging, by a double click or with the keys. The clipboard works as usual. Tab
// leads to the next input, and Shift+Tab to the previous one.
class TextInput : public Component {
 public:
  static void Describe(Type<TextInput>& type);

  // The input whose handlers are running.
  static Ref<TextInput> current;

  Ref<Label> label;
  int32_t characterLimit = 0;  // 0 for none
  InputValidation validation = InputValidation::None;
  InputReturn onReturnKey = InputReturn::Submit;
  bool password = false;  // shows stars, and copies nothing to the clipboard
  // While no input is selected, this one gets what is typed, as long as a finger could reach it.
  bool listens = false;
  Color activeTextColor, caretColor{1, 1, 1, 0.9f}, selectionColor{1, 1, 1, 0.3f};
  Handlers onChange, onSubmit;

  std::string Value();
  void SetValue(std::string value);  // runs the handlers if this changes it; submits nothing
  void SetDefaultText(std::string text);
  bool IsSelected() const { return _selected; }  // gets the keys
  void SetSelected(bool selected);
  void Submit();

  std::string MarkedText() const { return _value.substr(MarkBegin(), MarkEnd() - MarkBegin()); }
  void MarkAll() { Mark(0, _value.size()); }

  void OnSelect(bool selected);
  void OnPress(bool down);
  void OnDrag(Vec2 movement);

  void OnCreated() override;
  void OnSwitchedOff() override;
  void OnFrame() override;

 private:
  void Prepare();
  std::string Allowed(std::string text, int32_t besides = 0) const;
  void Change(std::string value, size_t caret);
  void Replace(size_t begin, size_t end, const std::string& text);

  size_t MarkBegin() const { return std::min(_anchor, _caret); }
  size_t MarkEnd() const { return std::max(_anchor, _caret); }
  void Mark(size_t anchor, size_t caret);
  void MoveCaret(size_t to);
  size_t PlaceAt(Vec3 world);

  void TakeTab();
  bool IsMeant() const;
  void TakeMovingKeys();
  void TakeClipboardKeys();
  void TakeTyped();

  size_t InLabel(size_t place) const;
  void ShowText();
  void ShowMarks();

  std::string _value, _defaultText;
  Color _defaultColor;
  size_t _caret = 0, _anchor = 0;  // places in the value; the text between them is selected
  bool _prepared = false, _selected = false;
  float _blink = 0;
  double _lastPress = -1;
  int64_t _selectedIn = -1;  // the frame in which it was selected; its Tab does not count again
  Ref<Widget> _marks;
};
