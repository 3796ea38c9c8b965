#pragma once

#include "game/cellar/Fields.h"
#include "game/data/records/Currency.h"

class CharacterInstance;
class MoveModel;
class Profile;

// A currency by its name, or a material by its id.
struct MoveUpgradeCost {
  std::string Id;
  int32_t Amount = 0;

  static void Describe(Type<MoveUpgradeCost>& type);
};

// One step in improving a hero's move: its texts, requirements and costs. Each move has a track of normal
// steps and one of steps for ascended heroes. Levels count from 1.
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
  std::vector<Currency> Price() const;

  // Whether the hero may take the next step of that track, and the player can pay for it.
  static bool CanPerformMoveUpgrade(const CharacterInstance& character, const MoveModel& move,
                                    bool isAscension, Profile& profile);

  static void Describe(Type<MoveUpgrade>& type);
};
