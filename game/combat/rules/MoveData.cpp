#include "game/combat/rules/MoveData.h"

#include "game/app/LoggingManager.h"

void MoveData::ReloadData(const Json::Value& jsonRoot) {
  _moves.clear();
  for (const Json::Value& record : jsonRoot.Elements()) {
    _moves.push_back(std::make_shared<MoveModel>(ReadData<MoveModel>(record)));
    // later: what the status-effect details say of a move without a name or an icon
  }
}

std::shared_ptr<const MoveModel> MoveData::GetMoveById(std::string_view id) const {
  const auto found = std::ranges::find_if(_moves, [&](const auto& move) { return move->Id == id; });
  return found == _moves.end() ? nullptr : *found;
}

RuleList<MoveModel> MoveData::GetMoveDataFromSynergyList(const std::vector<std::string>& synergyList) const {
  RuleList<MoveModel> moves;
  std::ranges::copy_if(_moves, std::back_inserter(moves), [&](const auto& move) {
    return std::ranges::find(synergyList, move->Synergy) != synergyList.end();
  });
  return moves;
}

std::shared_ptr<MoveInstance> MoveData::LoadMove(std::string_view moveId) const {
  std::shared_ptr<const MoveModel> move = GetMoveById(moveId);
  if (!move) return nullptr;
  const int32_t cooldown = move->InitialCooldown;
  return std::make_shared<MoveInstance>(std::move(move), nullptr, cooldown);
}

const MoveUpgrade* MoveData::GetMoveUpgradeDetails(std::string_view moveId, int32_t upgradeLevel,
                                                   bool isAscensionUpgrade) const {
  if (const std::shared_ptr<const MoveModel> move = GetMoveById(moveId)) {
    const auto& upgrades = isAscensionUpgrade ? move->AscensionUpgrades : move->CommonUpgrades;
    if (upgradeLevel >= 1 && upgradeLevel <= std::ssize(upgrades)) return &upgrades[upgradeLevel - 1];
  }
  LoggingManager::LogError("MoveData.GetMoveUpgradeDetails: Invalid upgrade level (" +
                           std::to_string(upgradeLevel) + ") for move " + std::string(moveId));
  return nullptr;
}
