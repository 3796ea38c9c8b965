#pragma once

#include "game/ui/framework/UIElement.h"

class Grid;
class Label;
class ScrollView;
class SmokeTool;
class TabRow;

// The test bot's programs, for testers on a device: a tap has the bot play one of them from the hub on. Only
// who has started the game with "--tool SmokeToolMenu" gets here, then also by five fingers or left Control
// and A.
class SmokeToolScreenController final : public UIElement {
 public:
  static constexpr const char* UIKey = "smokeToolMenu";
  static void Describe(Type<SmokeToolScreenController>& type);

  static void AllowShow() { _mayShow = true; }
  static void Show();  // for anybody else it does nothing

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override { OnCloseClick(); }
  void OnFrame() override;

  void OnCloseClick();
  void OnStopClick();
  void OnGCCollect();  // frees what nobody needs any more

 private:
  struct Program {
    std::string strategy, text;
    static void Describe(Type<Program>& type);
  };
  struct Group {
    std::string text;
    std::vector<Program> programs;
    static void Describe(Type<Group>& type);
  };

  static Ref<SmokeTool> Bot();  // null while none has played
  void ShowGroup(int32_t index);
  void ProfileWithStrategy(const std::string& strategy);

  static inline bool _mayShow = false;

  // --- the layout's
  std::vector<Group> groups;
  Ref<TabRow> tabs;
  Ref<Grid> rows;
  Ref<ScrollView> view;
  Ref<Object> rowTemplate;
  Ref<Label> botLabel, memoryLabel;
};
