#pragma once

#include "game/cellar/Event.h"
#include "game/heroes/UIHeroProfileEvents.h"

// Asks the heroes' room to play how a hero's figure changes. It calls back once the new figure is there.
struct HeroSpawnLegendaryData {
  std::string characterProtoID;
  Action<> callbackAfterSpawn;
};

// The events between the parts of a hero's page, with their data.
namespace HeroEvents {

using Names = UIHeroProfileEvents;

// --- levels
struct LevelUpData {
  std::string characterProtoID;
  int32_t prevLevel = 0, currentLevel = 0;
  int64_t prevXpAmount = 0, currentXpAmount = 0;  // within the level
};
constexpr EventName<bool> LevelUpButton{Names::LEVEL_UP_BUTTON};
constexpr EventName<bool> LevelUpToggle{Names::LEVEL_UP_SCREEN_TOGGLE};  // whether the panel opens or closes
constexpr EventName<LevelUpData> LevelUpApplyXP{Names::LEVEL_UP_XP_APPLIED};
constexpr EventName<std::string> LevelUp{Names::LEVEL_UP_XP_APPLIED_HERO_LEVELUP};  // with the prototype
constexpr EventName<std::string> LevelUpTransactionFailed{Names::LEVEL_UP_TRANSACTION_FAILED};
constexpr EventName<> StatWindowShownAfterLevelUp{Names::LEVEL_UP_STATS_WINDOW_SHOWN};
// With the id of an item.
constexpr EventName<std::string> UpdateShoppingCart{Names::LEVEL_UP_SHOPPINGCART_UPDATED};
constexpr EventName<std::string> AddedToShoppingCart{Names::LEVEL_UP_SHOPPINGCART_ADDED};
constexpr EventName<std::string> RemovedToShoppingCart{Names::LEVEL_UP_SHOPPINGCART_REMOVED};
constexpr EventName<std::string> AddedToInventoryPanel{Names::LEVEL_UP_INVENTORY_ADDED};
constexpr EventName<std::string> RemovedToInventoryPanel{Names::LEVEL_UP_INVENTORY_REMOVED};
constexpr EventName<> GeneralUpdate{Names::LEVEL_UP_GLOBAL_UPDATED};

// --- ranks
constexpr EventName<bool> RankUpUpdated{Names::RANK_UP_UPDATED};
constexpr EventName<HeroSpawnLegendaryData> RankUpBecomeALegend{Names::RANK_UP_BECOME_A_LEGEND};
constexpr EventName<std::string> BecomedALegend{Names::BECOMED_A_LEGEND};  // with the prototype
constexpr EventName<> RankUpBecomeALegendDone{Names::RANK_UP_BECOME_A_LEGEND_DONE};

// --- gear, prestige and looks
constexpr EventName<std::string> GearStatusUpdated{Names::GEAR_STATUS_UPDATED};  // with the piece
constexpr EventName<std::string> GearVFXTriggered{Names::GEAR_TRIGGER_VFX};
constexpr EventName<HeroSpawnLegendaryData> Prestige{Names::PRESTIGE};
constexpr EventName<std::string> PrestigeFinished{Names::PRESTIGE_FINISHED};  // with the prototype
constexpr EventName<> SkinChangeActivated{Names::SKIN_CHANGE_ACTIVATED};

}  // namespace HeroEvents
