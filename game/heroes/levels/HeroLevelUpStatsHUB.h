#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class StatChangeRows;

// Shows what a hero has gained by a new level.
class HeroLevelUpStatsHUB final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "hero.profileV2.levelup.stats";
  static void Describe(Type<HeroLevelUpStatsHUB>& type);

  // Returns the pop-up's id.
  static std::string ShowPopup(const std::string& characterProtoID, int32_t prevLevel, int32_t nextLevel,
                               Action<> onClosed);
  void Setup(const PopupData& data, bool permanent) override;

 private:
  struct HeroLevelUpStatsPopupData;
  using Data = std::shared_ptr<HeroLevelUpStatsPopupData>;
  Routine Fill(Data data);

  Ref<Label> heroName, prevLevel, nextLevel, prevPwrLevel, nextPwrLevel;
  Ref<StatChangeRows> rows;
};
