#pragma once

#include "game/ui/framework/UIElement.h"

class Grid;
class Label;
class ScrollView;
class Sprite;

// An achievement in the list.
class AchievementRow final : public Component {
 public:
  static void Describe(Type<AchievementRow>& type);

  Ref<Label> title, description, points;
  Ref<Object> earned;  // what it wears then
  Ref<Sprite> medal;
};

// What the player has achieved, and what is left to do.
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
