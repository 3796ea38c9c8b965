#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Label.h"

JSON_ENUM(InputValidation, None, Integer, Float, Alphanumeric, Email);
JSON_ENUM(InputReturn, Submit, NewLine);

// A text that a person types into a label after clicking the widget. While it is empty the label shows what
// should be written there. The label is written only when value or selection change, so others may write it
// too.
class TextInput : public Component {
 public:
  static void Describe(Type<TextInput>& type);

  // Whose handlers are running.
  static Ref<TextInput> current;

  Ref<Label> label;
  int32_t characterLimit = 0;  // 0 for none
  InputValidation validation = InputValidation::None;
  InputReturn onReturnKey = InputReturn::Submit;
  bool password = false;
  Color activeTextColor, caretColor{1, 1, 1, 0.9f};
  Handlers onChange, onSubmit;

  std::string Value();
  void SetValue(std::string value);  // tells the handlers if that changes it; submits nothing
  std::string DefaultText();
  void SetDefaultText(std::string text);
  bool IsSelected() const;
  void SetSelected(bool selected);
  void Submit();

  void OnSelect(bool selected);

  void OnCreated() override;
  void OnSwitchedOff() override;
  void OnFrame() override;

 private:
  void Prepare();
  void ShowText();
  void ShowCaret();
  std::string Allowed(std::string text) const;
  void Insert(const std::string& text);

  std::string _value, _defaultText;
  Color _defaultColor;
  size_t _caret = 0;  // a place in the value
  bool _prepared = false, _selected = false;
  float _blink = 0;
  Ref<Widget> _caretWidget;
};
