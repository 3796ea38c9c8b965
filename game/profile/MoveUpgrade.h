#pragma once

#include "game/data/records/Fields.h"

class CharacterInstance;
class MoveModel;

// A currency by its name, or a material by its id.
struct MoveUpgradeCost {
  std::string Id;
  int32_t Amount = 0;

  static void Describe(Type<MoveUpgradeCost>& type);
};

// One step by which a hero improves a move: what it says, asks for and costs. A move has a track of normal
// steps and one of steps for ascended heroes; levels count from 1.
class MoveUpgrade {
 public:
  TextId MoveName;
  TextId MoveDescription;
  TextId UpgradeDescription;
  int32_t LevelReq = 0;
  int32_t GearReq = 0;
  int32_t RankReq = 0;
  int32_t AscendedPointsCost = 0;
  std::vector<MoveUpgradeCost> CurrencyCosts;
  std::vector<MoveUpgradeCost> MaterialCosts;

  Json::Value ToJson() const;

  // Whether the hero may take the next step of that track. Who knows the player's purse and bags tells
  // whether they hold the costs.
  using CanPay = std::function<bool(const std::vector<MoveUpgradeCost>& costs)>;
  static bool CanPerformMoveUpgrade(const CharacterInstance& character, const MoveModel& move,
                                    bool isAscension, const CanPay& canAfford, const CanPay& hasMaterials);

  static void Describe(Type<MoveUpgrade>& type);
};
