#pragma once

#include "engine/objects/References.h"
#include "json/OrderedMap.h"

class Grid;
class ItemRewardIconHub;
class ScrollView;

// Icons of experience items with their counts. Items with a count of 0 are left out.
class XpItemGrid final : public Component {
 public:
  static void Describe(Type<XpItemGrid>& type);

  Action<const std::string&> onTapped;  // with the item's id

  void Show(const Json::OrderedMap<int32_t>& counts);
  void Mark(const std::string& item, bool marked);  // highlights the item whose number is being chosen
  void SortBy(std::function<bool(const std::string&, const std::string&)> before);
  bool IsEmpty() const { return _icons.empty(); }
  Ref<ItemRewardIconHub> IconOf(const std::string& item) const;

 private:
  Ref<ItemRewardIconHub> Create(const std::string& item);

  Ref<Grid> grid;
  Ref<ScrollView> scrollView;
  std::map<std::string, Ref<ItemRewardIconHub>> _icons;
};
