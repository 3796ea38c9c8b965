#pragma once

#include "game/ui/framework/ScreenOf.h"

class Grid;
class Label;
class RankStars;
class ScrollView;

// Lists a hero's stats, over the hero's page: their values, what the gear adds, and what they do.
class HeroStatsVH final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "hero.profileV2.stats";
  static void Describe(Type<HeroStatsVH>& type);

  void OnEnter(const Json::Value& query) override;
  void OnBack() override;

 private:
  Ref<Label> heroNameLabel, heroPowerLevel;
  Ref<RankStars> stars;
  Ref<ScrollView> statScroll;
  Ref<Grid> statTable;
  Ref<Object> statDescTemplate;  // with the children "Name", "Value", "Gear" and "Text"
};
