#pragma once

#include "game/ui/framework/UIElement.h"

class Grid;
class Label;
class ScrollView;
class Sprite;

// A row in the list of achievements.
class AchievementRow final : public Component {
 public:
  static void Describe(Type<AchievementRow>& type);

  Ref<Label> title, description, points;
  Ref<Object> earned;  // shown once it is earned
  Ref<Sprite> medal;
};

// The player's achievements, and those that are still to be earned.
class AchievementsHub final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "achievements.ui";
  static void Describe(Type<AchievementsHub>& type);

  static void Show();

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override;

 private:
  void ShowRows();

  Ref<Grid> grid;
  Ref<ScrollView> scrollView;
  Ref<AchievementRow> rowTemplate;
  Ref<Label> summary;
};
