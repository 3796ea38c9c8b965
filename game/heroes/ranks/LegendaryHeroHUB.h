#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class RankStars;
class SmartUITexture;

// Explains how a hero becomes a legend: what it takes, and what the hero will be then.
class LegendaryHeroHUB final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "hero.profileV2.rankup.legend.description";
  static void Describe(Type<LegendaryHeroHUB>& type);

  static void ShowPopup(const std::string& characterProtoID);
  void Setup(const PopupData& data, bool permanent) override;

 private:
  struct LegendaryHeroData;

  Ref<Label> heroName, description;
  Ref<SmartUITexture> characterPortrait;
  Ref<RankStars> stars;
};
