#include "game/survival/SurvivalRewardsManager.h"

#include "game/cellar/Files.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"
#include "game/survival/SurvivalModeManager.h"

static const Managed<SurvivalModeConfig> managedConfig({.loadData = &SurvivalModeConfig::Setup});
static const Managed<SurvivalRewardsManager> managedRewards(
    {.loadData = &SurvivalRewardsManager::Setup, .unloadData = &SurvivalRewardsManager::Teardown});

SurvivalModeConfig& OstrelApp::GetSurvivalModeConfig() const {
  return managedConfig.Of(*this);
}
SurvivalRewardsManager& OstrelApp::GetSurvivalRewardsManager() const {
  return managedRewards.Of(*this);
}

constexpr static int64_t secondsPerDay = 86400;

void SurvivalModeConfig::Setup(const DataLoader& load) {
  load(Files::textSurvivalModeConfig, {this, [this](const DataFile& file) {
                                         if (!file.asset) return;
                                         const Json::Value record =
                                             ReadDataFile(file, "SurvivalModeConfig: ");
                                         RolloverTimeOffset = record["rolloverTimeOffset"].AsLong();
                                         MaxThreats = record["maxThreats"].AsInt();
                                       }});
}

void SurvivalRewardsManager::Setup(const DataLoader& load) {
  IsReady = false;
  load(Files::textSurvivalModeRewards, {this, &SurvivalRewardsManager::OnFileLoaded});
}

void SurvivalRewardsManager::Teardown() {
  IsReady = false;
  rewardTiers.clear();
  rewardBuckets.clear();
}

void SurvivalRewardsManager::OnFileLoaded(const DataFile& file) {
  IsReady = true;
  if (!file.asset) return;
  const Json::Value record = ReadDataFile(file, "SurvivalRewardsManager: ");
  rewardTiers.clear();
  rewardBuckets.clear();
  for (const auto& [id, rewards] : record["buckets"].Members()) {
    for (const Json::Value& reward : rewards.Elements())
      rewardBuckets[std::string(id)].push_back(Reward::FromJson(reward));
  }
  for (const auto& [number, tier] : record["tiers"].Members()) {
    RewardTier& read = rewardTiers[std::string(number)];
    read.IsSpecial = tier["IsSpecial"].AsBoolean();
    for (const Json::Value& bucket : tier["Buckets"].Elements()) read.Buckets.push_back(bucket.Text());
  }
}

bool SurvivalRewardsManager::IsTierSpecial(int32_t tierNumber) const {
  const std::string tier = std::to_string(tierNumber);
  return rewardTiers.contains(tier) && rewardTiers.at(tier).IsSpecial;
}

std::vector<Reward> SurvivalRewardsManager::GetRewardsForTier(int32_t tierNumber, int64_t now) const {
  const std::string tier = std::to_string(tierNumber);
  const int64_t offset = App().GetSurvivalModeConfig().RolloverTimeOffset;
  const int64_t day = std::max<int64_t>(now - offset, 0) / secondsPerDay;
  std::vector<Reward> rewards;
  if (!rewardTiers.contains(tier)) return rewards;
  for (const std::string& name : rewardTiers.at(tier).Buckets) {
    if (!rewardBuckets.contains(name) || rewardBuckets.at(name).empty()) continue;
    const std::vector<Reward>& bucket = rewardBuckets.at(name);
    rewards.push_back(bucket[day % std::ssize(bucket)]);
  }
  return rewards;
}

std::vector<Reward> SurvivalRewardsManager::GetTodaysRewardsForTier(int32_t tierNumber) const {
  return GetRewardsForTier(tierNumber, App().GetSurvivalModeManager().NextRolloverTime - 1);
}
