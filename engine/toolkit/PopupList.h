#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Label.h"

// Lets the player choose one of several texts: a click opens the list, another one chooses. The layout has
// the list and one hidden row, with a button and a label. The row's child "Chosen" marks the current value.
class PopupList : public Component {
 public:
  static void Describe(Type<PopupList>& type);

  // The list whose handlers are running.
  static Ref<PopupList> current;

  std::vector<std::string> items;
  Ref<Label> label;  // shows the choice
  Ref<Object> list;  // shown while it is open; its grid or table holds the rows
  Ref<Object> row;   // copied for each item
  Handlers onChange;

  const std::string& Value() const { return _value; }
  void SetValue(std::string value);  // runs the handlers if this changes it

  bool IsOpen() const { return !_rows.empty(); }
  void Open();
  void Close();
  void OnClick();

  void OnCreated() override;
  void OnSwitchedOff() override;
  void OnFrame() override;

 private:
  void AddRow(const std::string& item);
  void Choose(const std::string& item);

  std::string _value;
  std::optional<Vec3> _home;  // where the rows are, unless they must move to fit on the screen
  std::vector<Ref<Object>> _rows;
};
