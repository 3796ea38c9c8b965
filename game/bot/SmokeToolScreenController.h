#pragma once

#include "game/ui/framework/UIElement.h"

class Grid;
class Label;
class ScrollView;
class SmokeTool;
class TabRow;

// The test bot's programs, for testers on a device. A tap on one starts it, beginning in the hub. This screen
// is only available if the game was started with "--tool SmokeToolMenu". It then also opens with five
// fingers, or with left Control and A.
class SmokeToolScreenController final : public UIElement {
 public:
  static constexpr const char* UIKey = "smokeToolMenu";
  static void Describe(Type<SmokeToolScreenController>& type);

  static void AllowShow() { _mayShow = true; }
  static void Show();  // only after AllowShow

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override { OnCloseClick(); }
  void OnFrame() override;

  void OnCloseClick();
  void OnStopClick();
  void OnGCCollect();  // frees unused memory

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

  static Ref<SmokeTool> Bot();  // null if no program was started yet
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
