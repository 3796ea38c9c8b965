#include "game/combat/rules/MoveData.h"

#include "engine/content/FileSet.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/data/tables/BondData.h"
#include "json/Parser.h"

void MoveData::ReloadData(const Json::Value& jsonRoot) {
  Teardown();
  for (const Json::Value& record : jsonRoot.Elements()) {
    const std::shared_ptr<const MoveModel>& move = _moves.emplace_back(MoveModel::Load(record, _details));
    _byId.try_emplace(move->Id, move);
  }
}

void MoveData::LoadEditor(const std::string& movesFolderPath) {
  const Json::Value records = Json::Value::Array();
  const Folder folder(movesFolderPath);
  for (const std::string& name : folder.Names()) {
    if (!name.ends_with(".txt") || name.find('/') != name.npos) continue;
    try {
      records.Append(Json::Parser::Parse(folder.Read(name).value()));
    } catch (const std::exception& exception) {
      LoggingManager::LogError("Unable to parse Json File: " + movesFolderPath + "/" + name + "\n" +
                               exception.what());
    }
  }
  ReloadData(records);
}

void MoveData::Teardown() {
  _byId.clear();
  _moves.clear();
}

std::shared_ptr<const MoveModel> MoveData::GetMoveById(std::string_view id) const {
  const auto found = _byId.find(id);
  return found == _byId.end() ? nullptr : found->second;
}

RuleList<MoveModel> MoveData::GetMoveDataFromSynergyList(const std::vector<std::string>& synergyList) const {
  RuleList<MoveModel> moves;
  std::ranges::copy_if(_moves, std::back_inserter(moves), [&](const auto& move) {
    return !move->Synergy.empty() && std::ranges::find(synergyList, move->Synergy) != synergyList.end();
  });
  return moves;
}

std::shared_ptr<MoveInstance> MoveData::LoadMove(std::string_view moveId) const {
  const std::shared_ptr<const MoveModel> move = GetMoveById(moveId);
  return move ? std::make_shared<MoveInstance>(move) : nullptr;
}

std::vector<std::shared_ptr<MoveInstance>> MoveData::GenerateMovesForSynergy(
    const std::string& synergy) const {
  std::vector<std::shared_ptr<MoveInstance>> moves;
  for (const auto& move : GetMoveDataFromSynergyList({synergy}))
    moves.push_back(std::make_shared<MoveInstance>(move));
  return moves;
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

// --- for choosing a bond by its move

Json::OrderedMap<int32_t> BondData::GetMoveNameToIndexDict(const MoveData& moves,
                                                           const LocalizationManager& loc) const {
  Json::OrderedMap<int32_t> places;
  const std::vector<std::string> ids = GetBondIDList();
  for (int32_t place = 0; place < std::ssize(ids); ++place) {
    const auto bond = GetBondEntry(ids[place]);
    if (!bond) continue;
    for (const BondLevel& level : bond->LevelList) {
      const auto move = moves.GetMoveById(level.MoveID);
      const std::string name = move ? loc.T(move->Name) : "";
      if (!name.empty() && !places.contains(name)) places[name] = place;
    }
  }
  return places;
}

std::vector<std::string> BondData::GetMoveNameList(const MoveData& moves,
                                                   const LocalizationManager& loc) const {
  return KeysOf(GetMoveNameToIndexDict(moves, loc));
}
