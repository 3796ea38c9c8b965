#include "game/arena/BattleLogManager.h"

#include "game/arena/PvPMatchManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/HelpersLookups.h"
#include "game/profile/ProfilePart.h"
#include "json/Converter.h"

namespace {

const ProfilePart<BattleLogManager> battleLog(
    {.make = [](Profile& profile) { return std::make_unique<BattleLogManager>(profile); },
     .load =
         [](BattleLogManager& log, Profile&, const Json::Value& user) {
           if (!user["BattleLog"].IsNull()) log.Load(user["BattleLog"]);
         }});

}  // namespace

BattleLogManager& Profile::BattleLogManager() {
  return battleLog.Of(*this);
}

std::string BattleLogEntry::CreateVpRangeStringFromMatchData() const {
  return VictoryPointRange(revengeRewards, revengeBonusPoints);
}

void BattleLogManager::Load(const Json::Value& log) {
  _battleLogEntries.clear();
  for (const Json::Value& record : log.Elements()) {
    const auto entry = std::make_shared<BattleLogEntry>();
    entry->time = record["Time"].AsLong();
    entry->rewards = Json::Converter::AsObjectList<Reward>(record["Rewards"], &Reward::FromJson);
    const Json::Value offer = record["RevengeOffer"];
    entry->revengeRewards = Json::Converter::AsObjectList<Reward>(offer["rewards"], &Reward::FromJson);
    entry->revengeBonusPoints = Json::Converter::AsIntList(offer["bonusPoints"]);
    entry->revengeWon = record["RevengeWon"].AsBoolean();
    entry->revengeAttempted = record["RevengeAttempted"].AsBoolean();
    entry->defeated = record["Defeated"].AsBoolean();
    entry->revengeBattleInstance = std::make_shared<BattleInstance>(
        record["RevengeBattleInstance"], _profile.Services().design,
        CharacterControllerType::PlayerCharacterController, CharacterControllerType::AICharacterControllerV2);
    entry->opponentName = record["OpponentName"].Text();
    entry->opponentLevel = record["OpponentLevel"].AsInt();
    entry->opponentTrophies = record["OpponentTrophies"].AsInt();
    entry->rank = record["Rank"].AsInt();
    _battleLogEntries.push_back(entry);
  }
}

BattleLogManager::Entry BattleLogManager::GetBattleLogEntryByBattleId(
    std::string_view battleInstanceId) const {
  const auto found = std::ranges::find_if(_battleLogEntries, [&](const Entry& entry) {
    return entry->revengeBattleInstance->ID == battleInstanceId;
  });
  return found == _battleLogEntries.end() ? nullptr : *found;
}

bool BattleLogManager::StartRevenge(int32_t superteamIndex, const std::string& battleInstanceId) {
  const Entry entry = GetBattleLogEntryByBattleId(battleInstanceId);
  return _profile.PvPMatchManager().StartBattle("BattleLogController", "StartRevenge",
                                                entry ? entry->revengeBattleInstance.get() : nullptr,
                                                superteamIndex, &Helpers::GetRevengeCostId);
}
