#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Label.h"

JSON_ENUM(InputValidation, None, Integer, Float, Alphanumeric, Email);
JSON_ENUM(InputReturn, Submit, NewLine);

// A text that a person types into a label after clicking the widget. While it is empty the label shows what
// should be written there. The label is written only when value or selection change, so others may write it
// too. Parts of the text are marked by dragging, a double click or the keys, and go to and come from the
// clipboard as everywhere. Tab leads to the next one, and with Shift back.
class TextInput : public Component {
 public:
  static void Describe(Type<TextInput>& type);

  // Whose handlers are running.
  static Ref<TextInput> current;

  Ref<Label> label;
  int32_t characterLimit = 0;  // 0 for none
  InputValidation validation = InputValidation::None;
  InputReturn onReturnKey = InputReturn::Submit;
  bool password = false;  // shows stars, and gives the clipboard nothing
  // What is written while no field is selected is meant for this one, as long as a finger could reach it.
  bool listens = false;
  Color activeTextColor, caretColor{1, 1, 1, 0.9f}, selectionColor{1, 1, 1, 0.3f};
  Handlers onChange, onSubmit;

  std::string Value();
  void SetValue(std::string value);  // tells the handlers if that changes it; submits nothing
  void SetDefaultText(std::string text);
  bool IsSelected() const { return _selected; }  // takes the keys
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
  size_t _caret = 0, _anchor = 0;  // places in the value; what lies between them is marked
  bool _prepared = false, _selected = false;
  float _blink = 0;
  double _lastPress = -1;
  int64_t _selectedIn = -1;  // a frame, whose keys have led here
  Ref<Widget> _marks;
};
