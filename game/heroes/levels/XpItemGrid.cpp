#include "game/heroes/levels/XpItemGrid.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/ui/kit/icons/HelpersIcons.h"

static const Json::Registered<XpItemGrid> registered;

void XpItemGrid::Describe(Type<XpItemGrid>& type) {
  type.Base<Component>();
  JSON_FIELDS(XpItemGrid, grid, scrollView);
}

Ref<ItemRewardIconHub> XpItemGrid::IconOf(const std::string& item) const {
  const auto icon = _icons.find(item);
  return icon == _icons.end() ? nullptr : icon->second;
}

Ref<ItemRewardIconHub> XpItemGrid::Create(const std::string& item) {
  const auto record = App().GetProtoDB().GetPrototype<XPItemPrototype>(item);
  if (!record) return nullptr;
  const Ref<ItemRewardIconHub> icon = Helpers::CreateXPItemUIElement(
      App(), grid, *record, 1, Helpers::ElementFragmentSize::_95, false, false);
  icon->Owner().SetName(item);
  icon->onClick = {this, [this, item] { onTapped(item); }};
  Helpers::AddDragable(icon->Owner());
  return icon;
}

void XpItemGrid::Show(const Json::OrderedMap<int32_t>& counts) {
  const bool wasEmpty = _icons.empty();
  bool changed = false;
  Ref<ItemRewardIconHub> added;
  for (const auto& [item, count] : counts) {
    Ref<ItemRewardIconHub> icon = IconOf(item);
    if ((count > 0) != (icon != nullptr)) {
      changed = true;
      if (icon) Object::Destroy(&icon->Owner());
      _icons.erase(item);
      if (count > 0) icon = Create(item);
      if (count > 0 && icon) _icons[item] = added = icon;
    }
    if (count > 0 && icon) icon->SetItemCount(count, false);
  }
  if (!changed) return;
  grid->Reposition();
  scrollView->InvalidateBounds();
  if (wasEmpty) return scrollView->ShowStart();
  if (added) return scrollView->Reveal(added->Owner());
  scrollView->RestrictWithinBounds(true);
}

void XpItemGrid::Mark(const std::string& item, bool marked) {
  if (const Ref<ItemRewardIconHub> icon = IconOf(item)) icon->SelectItem(marked);
}

void XpItemGrid::SortBy(std::function<bool(const std::string&, const std::string&)> before) {
  grid->order = ChildOrder::Custom;
  grid->before = [before = std::move(before)](const Object& a, const Object& b) {
    return before(a.Name(), b.Name());
  };
  grid->Reposition();
}
