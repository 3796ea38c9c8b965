#pragma once

#include "json/Standard.h"

// The names of the events between the screens of a hero.
struct UIHeroProfileEvents {
  static constexpr std::string_view LEVEL_UP_BUTTON = "LevelUpButton";
  static constexpr std::string_view LEVEL_UP_SCREEN_TOGGLE = "LevelUpToggle";
  static constexpr std::string_view LEVEL_UP_XP_APPLIED_HERO_LEVELUP = "LevelUp";
  static constexpr std::string_view LEVEL_UP_XP_APPLIED = "LevelUpApplyXP";
  static constexpr std::string_view LEVEL_UP_SHOPPINGCART_UPDATED = "UpdateShoppingCart";
  static constexpr std::string_view LEVEL_UP_SHOPPINGCART_ADDED = "AddedToShoppingCart";
  static constexpr std::string_view LEVEL_UP_SHOPPINGCART_REMOVED = "RemovedToShoppingCart";
  static constexpr std::string_view LEVEL_UP_INVENTORY_ADDED = "AddedToInventoryPanel";
  static constexpr std::string_view LEVEL_UP_INVENTORY_REMOVED = "RemovedToInventoryPanel";
  static constexpr std::string_view LEVEL_UP_STATS_WINDOW_SHOWN = "StatWindowShownAfterLevelUp";
  static constexpr std::string_view LEVEL_UP_GLOBAL_UPDATED = "GeneralUpdate";
  static constexpr std::string_view LEVEL_UP_TRANSACTION_FAILED = "LevelUpTransactionFailed";
  static constexpr std::string_view GEAR_STATUS_UPDATED = "GearStatusUpdated";
  static constexpr std::string_view GEAR_TRIGGER_VFX = "GearVFXTriggered";
  static constexpr std::string_view RANK_UP_UPDATED = "RankUpUpdated";
  static constexpr std::string_view BECOMED_A_LEGEND = "BecomedALegend";
  static constexpr std::string_view RANK_UP_BECOME_A_LEGEND = "RankUpBecomeALegend";
  static constexpr std::string_view RANK_UP_BECOME_A_LEGEND_DONE = "RankUpBecomeALegendDone";
  static constexpr std::string_view PRESTIGE_FINISHED = "PrestigeFinished";
  static constexpr std::string_view PRESTIGE = "Prestige";
  static constexpr std::string_view SKIN_CHANGE_ACTIVATED = "SkinChangeActivated";
};
