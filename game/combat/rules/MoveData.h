#pragma once

#include "game/combat/rules/MoveInstance.h"
#include "game/data/tables/IStaticData.h"

// Every move of the game.
class MoveData : public IStaticData {
 public:
  void ReloadData(const Json::Value& jsonRoot) override;
  void Teardown() override { _moves.clear(); }

  // The first of that id, or null.
  std::shared_ptr<const MoveModel> GetMoveById(std::string_view id) const;
  RuleList<MoveModel> GetMoveDataFromSynergyList(const std::vector<std::string>& synergyList) const;
  // A move ready to be used or applied; null for an unknown id.
  std::shared_ptr<MoveInstance> LoadMove(std::string_view moveId) const;
  // Levels count from 1. Null, and an error in the log, for a level that the move does not have.
  const MoveUpgrade* GetMoveUpgradeDetails(std::string_view moveId, int32_t upgradeLevel,
                                           bool isAscensionUpgrade) const;

 private:
  RuleList<MoveModel> _moves;
};
