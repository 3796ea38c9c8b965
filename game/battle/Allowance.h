#pragma once

#include "game/battle/OutpostManager.h"

class CampaignMap;
class ScriptedBattlePrototype;

// More of today's fights, for a price.
struct RefreshOffer {
  // Another count for a map's battles, the end of a map's rest, or another count for one battle.
  JSON_MEMBER_ENUM(RefreshType, Count, Cooldown, Battle);

  RefreshType type = RefreshType::Count;
  std::string id;  // of the map set, or of the battle
  Currency price;

  std::string Caption() const;
  void Buy() const;                        // the counters follow, as the OutpostManager's events
  void Ask(Action<> onBuying = {}) const;  // and buys it if the player says so
};

// What may still be fought today, by what the server has counted. The limit of a chapter holds in place of
// that of its battles.
struct Allowance {
  using ChapterCounts = OutpostManager::MapCoolDownData;
  using BattleCounts = OutpostManager::CoolDownData;

  static Allowance OfChapter(const CampaignMap& chapter, const ChapterCounts& counts);
  // The chapter is null for a battle that lies on no open map.
  static Allowance OfBattle(const ScriptedBattlePrototype& battle, const BattleCounts& counts,
                            const CampaignMap* chapter, const ChapterCounts& ofChapter);

  std::optional<int32_t> left;       // nothing: there is no limit
  bool restsAfterEach = false;       // the map, so that no two can be swept in one go
  bool rests = false;                // just now
  std::optional<RefreshOffer> more;  // for who must wait, while it is for sale

  bool IsUsedUp() const { return left == 0; }

  // What one sweep takes: the tickets, and what the fight would have cost.
  static std::vector<Currency> CostOfSweep(const ScriptedBattlePrototype& battle);
};
