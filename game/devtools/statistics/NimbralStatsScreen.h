#pragma once

#include "game/devtools/statistics/NimbralStatsViewer.h"
#include "game/ui/framework/UIElement.h"

class Label;
class ScrollView;
class TabRow;
class Table;
class Toggle;
class UIButton;
class Widget;

// A box of the list.
class NimbralStatsRow final : public Component {
 public:
  static void Describe(Type<NimbralStatsRow>& type);

  void Show(const NimbralStatsBox& box, const Action<const std::string&>& onTapped);
  const std::string& Id() const { return _box.id; }

 private:
  void OnCopyRequest();
  void OnCopyResponse();

  Ref<Label> summary, details;
  Ref<UIButton> tap, stop;
  Ref<Object> copies;
  Ref<Widget> ground;

  NimbralStatsBox _box;
};

// The widgets of the overlay in the upper left corner. The NimbralStatsViewer provides the contents.
class NimbralStatsScreen final : public UIElement {
 public:
  static constexpr const char* UIKey = "nimbralStats";
  static void Describe(Type<NimbralStatsScreen>& type);

  void Setup(NimbralStatsViewerState& state, Action<> onChanged);
  void SetHeader(const std::string& text);
  void SetBoxes(const NimbralStatsViewer::Boxes& boxes);

 private:
  void OnTabClicked(int32_t index);
  void OnShowStatsChanged();
  void OnCopyUUID();
  void OnCopyAccountID();
  void OnRowTapped(const std::string& id);
  void FitFrame();

  Ref<TabRow> tabs;
  Ref<Label> header;
  Ref<Toggle> showStats;
  Ref<Widget> frame;
  Ref<Object> list, empty, row;
  Ref<ScrollView> view;
  Ref<Table> rows;

  NimbralStatsViewerState* _state = nullptr;  // the viewer's
  Action<> _onChanged;
  std::vector<Ref<NimbralStatsRow>> _rows;
};
