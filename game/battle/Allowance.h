#pragma once

#include "game/battle/OutpostManager.h"

class CampaignMap;
class ScriptedBattlePrototype;

// An offer to fight more battles today, for a price.
struct RefreshOffer {
  // Resets a map's count of battles, ends a map's cooldown, or resets the count of one battle.
  JSON_MEMBER_ENUM(RefreshType, Count, Cooldown, Battle);

  RefreshType type = RefreshType::Count;
  std::string id;  // of the map set, or of the battle
  Currency price;

  std::string Caption() const;
  void Buy() const;                        // the new counters then arrive as events of the OutpostManager
  void Ask(Action<> onBuying = {}) const;  // asks the player first, and buys it if the answer is yes
};

// How often the player may still fight today, according to the server's counters. If a chapter has a limit,
// that replaces the limits of its battles.
struct Allowance {
  using ChapterCounts = OutpostManager::MapCoolDownData;
  using BattleCounts = OutpostManager::CoolDownData;

  static Allowance OfChapter(const CampaignMap& chapter, const ChapterCounts& counts);
  // `chapter` is null if the battle is not on an open map.
  static Allowance OfBattle(const ScriptedBattlePrototype& battle, const BattleCounts& counts,
                            const CampaignMap* chapter, const ChapterCounts& ofChapter);

  std::optional<int32_t> left;       // empty if there is no limit
  bool restsAfterEach = false;       // the map cools down after each battle, so sweeps go one by one
  bool rests = false;                // the map is cooling down now
  std::optional<RefreshOffer> more;  // set if the player has to wait, and can pay instead

  bool IsUsedUp() const { return left == 0; }

  // What one sweep costs: the tickets, and the price of the fight itself.
  static std::vector<Currency> CostOfSweep(const ScriptedBattlePrototype& battle);
};
