#pragma once

#include "game/combat/rules/MoveInstance.h"
#include "game/data/tables/IStaticData.h"

// Every move of the game.
class MoveData : public IStaticData {
 public:
  // When the moves are read, `details` provides the missing icons and names of moves and effects.
  explicit MoveData(const StatusEffectDetailsData* details = nullptr) : _details(details) {}

  void ReloadData(const Json::Value& jsonRoot) override;
  void LoadEditor(const std::string& movesFolderPath);  // for authors: reads one move from each "*.txt" there
  void Teardown() override;

  const RuleList<MoveModel>& Moves() const { return _moves; }
  // The first move with this id, or null.
  std::shared_ptr<const MoveModel> GetMoveById(std::string_view id) const;
  RuleList<MoveModel> GetMoveDataFromSynergyList(const std::vector<std::string>& synergyList) const;
  // A move ready to be used or applied; null for an unknown id.
  std::shared_ptr<MoveInstance> LoadMove(std::string_view moveId) const;
  std::vector<std::shared_ptr<MoveInstance>> GenerateMovesForSynergy(const std::string& synergy) const;
  // Levels count from 1. If the move does not have this level, returns null and logs an error.
  const MoveUpgrade* GetMoveUpgradeDetails(std::string_view moveId, int32_t upgradeLevel,
                                           bool isAscensionUpgrade) const;

 private:
  const StatusEffectDetailsData* _details;
  RuleList<MoveModel> _moves;
  std::unordered_map<std::string_view, std::shared_ptr<const MoveModel>> _byId;
};
