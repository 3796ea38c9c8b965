#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class RankStars;
class StatChangeRows;

// Tells what a new rank is worth. After the last rank of a hero the way into legend is explained too.
class HeroRankUpStatsHUB final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "hero.profileV2.rankup.stats";
  static void Describe(Type<HeroRankUpStatsHUB>& type);

  static void ShowPopup(const std::string& characterProtoID, Action<> onClosed);
  void Setup(const PopupData& data, bool permanent) override;

 private:
  struct HeroRankUpStatsPopupData;

  Ref<Label> heroName, powerBeforeRU, powerAfterRU;
  Ref<RankStars> stars;
  Ref<StatChangeRows> rows;
};
