#include "game/battle/BattlePreviewInstance.h"

#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/CharacterManager.h"
#include "json/Converter.h"

namespace {

std::vector<Reward> ReadRewards(const Json::Value& records) {
  return Json::Converter::AsObjectList<Reward>(records, &Reward::FromJson);
}

}  // namespace

BattlePreviewInstance::BattlePreviewInstance(const Json::Value& reply, const DesignData& design)
    : BattleId(reply["BattleId"].Text()),
      ConquestStateId(reply["ConquestStateId"].Text()),
      ScriptedBattle(reply["ScriptedBattle"].Text()),
      BattleState(reply["BattleState"].Text()),
      RecommendedPowerScore(reply["RecommendedPowerScore"].AsInt()),
      WaveBosses(Json::Converter::AsStringList(reply["WaveBosses"])),
      BattleRewards(ReadRewards(reply["BattleRewards"])),
      CaptureRewards(ReadRewards(reply["CaptureRewards"])),
      FirstTimeRewards(ReadRewards(reply["FirstTimeRewards"])) {
  for (const Json::Value& wave : reply["Encounters"].Elements())
    Encounters.push_back(Json::Converter::AsStringList(wave));
  for (const Json::Value& enemy : reply["Enemies"].Elements())
    Enemies.push_back(std::make_shared<CharacterInstance>(design, enemy));
  for (Reward& reward : FirstTimeRewards) reward.isFirstTimeReward = true;

  const auto scripted = design.protoDB.GetPrototype<ScriptedBattlePrototype>(ScriptedBattle);
  const int32_t xp = scripted ? scripted->XP : 0;
  FirstTimePotentialRewards.Setup(reply["FirstTimePotentialRewards"], xp);
  EveryTimePotentialRewards.Setup(reply["EveryTimePotentialRewards"], xp);
}

std::shared_ptr<CharacterInstance> BattlePreviewInstance::GetEnemyById(std::string_view id) const {
  return CharacterManager::GetCharacterById(id, Enemies);
}

BattlePreviewInstance::Characters BattlePreviewInstance::EnemiesAmong(
    const std::vector<std::string>& ids) const {
  Characters found = Enemies;
  std::erase_if(found, [&ids](const auto& enemy) { return std::ranges::count(ids, enemy->ID()) == 0; });
  return found;
}

// Without data the container stays empty, and does not even list the experience.
void BattlePreviewInstance::PotentialRewardsContainer::Setup(const Json::Value& data, int32_t battleXP) {
  _allPotentialRewards.clear();
  if (data.IsNull()) return;
  for (const auto& [name, range] : data.Members())
    AddRewardRange(std::string(name), range["min"].AsInt(), range["max"].AsInt());
  AddRewardRange("proto_currency_xp", battleXP, battleXP);
}

void BattlePreviewInstance::PotentialRewardsContainer::AddRewardRange(const std::string& name, int32_t min,
                                                                      int32_t max) {
  if (!_allPotentialRewards.contains(name)) _allPotentialRewards[name] = {min, max};
}

std::string BattlePreviewInstance::PotentialRewardsContainer::GetPotentialRewardValue(
    std::string_view name) const {
  if (!_allPotentialRewards.contains(name)) return "";
  const MinMax& range = _allPotentialRewards.at(name);
  return std::to_string(range.min) + "-" + std::to_string(range.max);
}
