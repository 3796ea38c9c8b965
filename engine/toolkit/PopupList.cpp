#include "engine/toolkit/PopupList.h"

#include "engine/toolkit/Button.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Touch.h"
#include "engine/toolkit/UIRoot.h"

static const Json::Registered<PopupList> registered;

Ref<PopupList> PopupList::current;

void PopupList::Describe(Type<PopupList>& type) {
  type.Base<Component>();
  type.Field("items", &PopupList::items);
  type.Field("value", &PopupList::_value);
  type.Field("label", &PopupList::label);
  type.Field("list", &PopupList::list);
  type.Field("row", &PopupList::row);
  type.Field("onChange", &PopupList::onChange);
  type.Operation("OnClick", &PopupList::OnClick);
}

void PopupList::OnCreated() {
  if (list) list->SetActive(false);
  if (row) row->SetActive(false);
  if (label && !_value.empty()) label->SetText(_value);
}

void PopupList::SetValue(std::string value) {
  if (value == _value) return;
  _value = std::move(value);
  if (label) label->SetText(_value);
  const Ref<PopupList> before = std::exchange(current, this);
  onChange.Run();
  current = before;
}

void PopupList::OnClick() {
  if (!Enabled()) return;
  IsOpen() ? Close() : Open();
}

void PopupList::Open() {
  if (IsOpen() || !list || !row || items.empty()) return;
  list->SetActive(true);
  for (const std::string& item : items) AddRow(item);
  Object& rows = *row->Parent();
  if (const Ref<Arrangement> arrangement = rows.Get<Arrangement>()) arrangement->Reposition();
  if (!_home) _home = rows.LocalPosition();
  rows.SetLocalPosition(*_home);
  if (const Ref<Area> whole = rows.Get<Area>()) UIRoot::KeepOnScreen(rows, *whole, 16);
}

void PopupList::AddRow(const std::string& item) {
  const Ref<Object> copy = Object::Copy(*row, row->Parent());
  copy->SetName(item);
  copy->SetActive(true);
  _rows.push_back(copy);
  if (const Ref<Label> text = copy->GetInTree<Label>()) text->SetText(item);
  if (const Ref<Object> mark = copy->FindChild("Chosen")) mark->SetActive(item == _value);
  if (const Ref<Button> button = copy->GetInTree<Button>()) {
    button->onClick.Set({this, [this, item] { Choose(item); }});
  }
}

void PopupList::Choose(const std::string& item) {
  Close();
  Touch::Select(&Owner());  // a gamepad goes on from here
  SetValue(item);
}

void PopupList::Close() {
  for (const Ref<Object>& made : std::exchange(_rows, {})) Object::Destroy(made);
  if (list) list->SetActive(false);
}

// A press anywhere else closes it.
void PopupList::OnFrame() {
  if (!IsOpen()) return;
  const Touch& touch = Touch::Now();
  if (!touch.down || !touch.pressed) {
    if (touch.down) Close();
    return;
  }
  if (!touch.pressed->IsBelow(*list) && !touch.pressed->IsBelow(Owner())) Close();
}

void PopupList::OnSwitchedOff() {
  Close();
}
