#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Label.h"

// Offers one of several texts: a click opens the list, another one chooses. The layout brings the list and
// one row of it, hidden; a row needs a button and a label, and its child "Chosen" shows in that of the value.
class PopupList : public Component {
 public:
  static void Describe(Type<PopupList>& type);

  // Whose handlers are running.
  static Ref<PopupList> current;

  std::vector<std::string> items;
  Ref<Label> label;  // shows the choice
  Ref<Object> list;  // shown while it is open; its grid or table holds the rows
  Ref<Object> row;   // copied for each item
  Handlers onChange;

  const std::string& Value() const { return _value; }
  void SetValue(std::string value);  // tells the handlers if that changes it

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
  std::optional<Vec3> _home;  // of the rows, where the screen has room for them
  std::vector<Ref<Object>> _rows;
};
