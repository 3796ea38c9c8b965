#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class RankStars;
class StatChangeRows;

// Shows what a new rank gives. After the last rank below a legend, it also explains how to become one.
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
