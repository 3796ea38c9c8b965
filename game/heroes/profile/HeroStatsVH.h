#pragma once

#include "game/ui/framework/UIElement.h"

class Grid;
class Label;
class RankStars;
class ScrollView;

// Over a hero's page: what each stat is worth, with what the gear adds, and what it does.
class HeroStatsVH final : public UIElement {
 public:
  static constexpr const char* UIKey = "hero.profileV2.stats";
  static void Describe(Type<HeroStatsVH>& type);

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override;

 private:
  Ref<Label> heroNameLabel, heroPowerLevel;
  Ref<RankStars> stars;
  Ref<ScrollView> statScroll;
  Ref<Grid> statTable;
  Ref<Object> statDescTemplate;  // with the children "Name", "Value", "Gear" and "Text"
};
