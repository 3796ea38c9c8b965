#pragma once

#include "engine/base/Math.h"
#include "game/cellar/BattleWords.h"

// Names and colors that many screens share.
struct UIAnimationUtils {
  static constexpr const char* SpriteName_ButtonNormal = "button_generic";
  static constexpr const char* SpriteName_ButtonSelected = "button_generic_selected";
  static constexpr const char* SpriteName_ButtonHighlight = "button_generic_highlight";

  static constexpr Color AffinityBlueColor{27 / 255.0f, 62 / 255.0f, 193 / 255.0f, 1};
  static constexpr Color AffinityRedColor{208 / 255.0f, 42 / 255.0f, 32 / 255.0f, 1};
  static constexpr Color AffinityGreenColor{47 / 255.0f, 138 / 255.0f, 30 / 255.0f, 1};

  // Tags for labels, by the number of the rank: member, officer, leader.
  static constexpr std::array<const char*, 3> AllianceRankToColor{"[0070DD]", "[00CCFF]", "[FFD100]"};

  // These contain only the three types that have an advantage over one another.
  using DamageType = BattleWords::DamageType;
  static inline const std::map<DamageType, std::string> DamageTypeToSprite{
      {DamageType::DamageTypeA, "heroscreen_class_controller_icon"},
      {DamageType::DamageTypeB, "heroscreen_class_bruiser_icon"},
      {DamageType::DamageTypeC, "heroscreen_class_striker_icon"}};
  static inline const std::map<DamageType, Color> DamageTypeToColor{
      {DamageType::DamageTypeA, AffinityBlueColor},
      {DamageType::DamageTypeB, AffinityRedColor},
      {DamageType::DamageTypeC, AffinityGreenColor}};
  static inline const std::map<DamageType, std::string> DamageTypeToXPBonusString{
      {DamageType::DamageTypeA, "xp_damageTypeA_bonus"},
      {DamageType::DamageTypeB, "xp_damageTypeB_bonus"},
      {DamageType::DamageTypeC, "xp_damageTypeC_bonus"}};
};
