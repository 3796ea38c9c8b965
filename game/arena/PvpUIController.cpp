#include "game/arena/PvpUIController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Sprite.h"
#include "game/battle/VersusScreenParams.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/HelpersTexts.h"
#include "game/common/Managed.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"
#include "game/profile/RemoteProfile.h"

static const Managed<PvpUIController> managed;

namespace {

const Reward* FindReward(const IPvpMatchEntry& entry, const char* id, const std::string& what) {
  const auto found = std::ranges::find(entry.GetRewards(), id, &Reward::ID);
  if (found != entry.GetRewards().end()) return &*found;
  LoggingManager::LogWarning("There is not " + what + " in the rewards for the battle " +
                             entry.GetBattleInstance()->ID);
  return nullptr;
}

}  // namespace

PvpUIController& OstrelApp::GetPvpUIController() const {
  return managed.Of(*this);
}

PvPMatchManager& PvpUIController::Manager() const {
  return App().GetProfile().PvPMatchManager();
}

BattleLogManager& PvpUIController::Log() const {
  return App().GetProfile().BattleLogManager();
}

// --- lists

std::vector<PvpUIController::Matches> PvpUIController::GetMatchesList() const {
  return Manager().MatchData() ? Manager().MatchData()->matchList : std::vector<Matches>();
}

const std::vector<PvpUIController::Logs>& PvpUIController::GetLogsList() const {
  return Log().GetEntries();
}

const std::vector<PvpUIController::LeaderboardRank>& PvpUIController::GetTopList() const {
  return Manager().Top100();
}

std::vector<PvpUIController::PvpRewards> PvpUIController::GetRewardList() const {
  return Manager().Leagues().value_or(std::vector<PvpRewards>());
}

// --- the player's own standing

int32_t PvpUIController::GetCurrentLeaderboardRank() const {
  return Manager().PlayerRank();
}

int32_t PvpUIController::GetCurrentLeaderboardLeague() const {
  return Manager().PlayerLeague();
}

int32_t PvpUIController::GetCurrentWinStreak() const {
  return Manager().MatchData() ? Manager().MatchData()->streak : 0;
}

std::optional<Reward> PvpUIController::GetFirstCompletionReward() const {
  if (Manager().CompletionRewards().empty()) return std::nullopt;
  Reward reward = Manager().CompletionRewards().front();
  reward.Amount = 0;
  return reward;
}

std::vector<Currency> PvpUIController::GetRefreshCost() const {
  return App().GetProfile().GetCost(Manager().GetRefreshCostId()).value_or(std::vector<Currency>());
}

// --- an opponent

std::shared_ptr<const IPvpMatchEntry> PvpUIController::GetMatchEntry(const std::string& battleId) const {
  if (const Matches match = Manager().GetPvPMatchByBattleId(battleId)) return match;
  return Log().GetBattleLogEntryByBattleId(battleId);
}

std::shared_ptr<BattleInstance> PvpUIController::GetBattleInstanceById(const std::string& battleId) const {
  const auto entry = GetMatchEntry(battleId);
  return entry ? entry->GetBattleInstance() : nullptr;
}

std::vector<std::shared_ptr<CharacterInstance>> PvpUIController::GetEnemyList(
    const std::string& battleId) const {
  const auto battle = GetBattleInstanceById(battleId);
  return battle ? battle->DefenderCharacterData : std::vector<std::shared_ptr<CharacterInstance>>();
}

bool PvpUIController::IsRevengeBattle(const std::string& battleId) const {
  return Log().GetBattleLogEntryByBattleId(battleId) != nullptr;
}

std::vector<Currency> PvpUIController::GetCost(const std::string& battleId) const {
  const auto battle = GetBattleInstanceById(battleId);
  const auto design =
      battle ? App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(battle->ScriptedBattle) : nullptr;
  if (!design) return {};
  return Manager().GetPvPMatchByBattleId(battleId) ? Helpers::GetBattleCost(*design, battle.get())
                                                   : Helpers::GetPvpRevengeCost(*design);
}

bool PvpUIController::StartPvpBattle(int32_t superteamIndex, const std::string& battleId) {
  if (Manager().GetPvPMatchByBattleId(battleId)) return Manager().StartMatchBattle(superteamIndex, battleId);
  return IsRevengeBattle(battleId) && Log().StartRevenge(superteamIndex, battleId);
}

void PvpUIController::Play(const std::string& battleId) {
  VersusScreenParams{.isBattle = true,
                     .isRevenge = !Manager().GetPvPMatchByBattleId(battleId),
                     .pvpBattleInstanceID = battleId,
                     .scriptedBattleID = Manager().CurrentEventId(),
                     .campaignType = CampaignType::PvP}
      .Show();
}

// The battle contains the opponent's team, so there is no need to ask the server.
void PvpUIController::InspectOpponent(const std::string& battleId) {
  const auto entry = GetMatchEntry(battleId);
  if (!entry) return;
  const auto opponent =
      std::make_shared<RemoteProfile>(App().GetEventManager(), App().GetProfile().Services().design);
  const BattleInstance& battle = *entry->GetBattleInstance();
  opponent->Load(battle, entry->GetOpponentTrophies(), entry->GetOpponentRank(), battle.DefenderUserID);
  OpenProfile(opponent);
}

void PvpUIController::InspectPlayer(const std::string& userId) {
  App().GetProfile().PerformInspectPvPProfile(Manager().CurrentEventId(), userId,
                                              {this, &PvpUIController::OpenProfile});
}

void PvpUIController::OpenProfile(const std::shared_ptr<IProfile>& profile) {
  App().GetHeroLibraryUIController().ShowSuperTeamInspect(profile);
}

// --- texts

std::string PvpUIController::VictoryPointsOf(const IPvpMatchEntry& entry) {
  return FindReward(entry, Currency::VictoryPointsProto, "victory points")
             ? entry.CreateVpRangeStringFromMatchData()
             : "0";
}

std::string PvpUIController::TokensOf(const IPvpMatchEntry& entry) {
  const Reward* tokens = FindReward(entry, Currency::PvPProto, "pvp currency");
  return tokens ? ToStringPlusMinus(tokens->Amount) : "0";
}

std::string PvpUIController::LevelText(int32_t level) {
  return T("tf_herolevel_levelbar", {{"value", Culture::Format(level)}});
}

int64_t PvpUIController::GetLeaderboardTimeLeftInSeconds(OstrelApp& app) {
  const std::string& current = app.GetProfile().PvPMatchManager().CurrentEventId();
  const auto event = app.GetProtoDB().GetPrototype<PvPEventDataPrototype>(
      current.empty() ? KnownIds::Current().weeklyTournament : current);
  const auto occurrence =
      event ? app.GetCampaignManager().ScheduleManager().GetScheduledEventForCampaignId(
                  ServerTime::Now, event->campaignId, CampaignType::PvP, CampaignSubType::PvP)
            : std::nullopt;
  return occurrence ? occurrence->GetTimeUntilEnd(ServerTime::Now) : 0;
}

std::string PvpUIController::GetLeaderboardTimeLeft(OstrelApp& app) {
  return GetDiffTime(app.GetLocalizationManager(), 0, GetLeaderboardTimeLeftInSeconds(app));
}

std::string PvpUIController::GetTimeLeft(int64_t foughtTime) const {
  return GetDiffTime(App().GetLocalizationManager(), foughtTime,
                     App().GetNetworkManager().CurrentServerTimeUtc());
}

std::string PvpUIController::GetDiffTime(const LocalizationManager& texts, int64_t start, int64_t end) {
  constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
  const int64_t span = end - start;
  std::string text;
  if (span >= day) text += texts.T("tf_time_d", {{"d", std::to_string(span / day)}}) + " ";
  if (span >= hour) text += texts.T("tf_time_hh", {{"hh", std::to_string(span % day / hour)}}) + " ";
  if (span >= day) return text;
  const int64_t minutes = span < minute ? 1 : span % hour / minute;
  return text + texts.T("tf_time_mm", {{"mm", std::to_string(minutes)}});
}

void PvpUIController::ShowRankIcon(Sprite& icon, int32_t rank) {
  const bool exists = icon.UsedAtlas() && icon.UsedAtlas()->Has(GetRankIcon(rank));
  icon.SetSpriteName(exists ? GetRankIcon(rank) : "");
}

std::string PvpUIController::ToStringPlusMinus(int64_t value) {
  return (value < 0 ? "" : "+") + Helpers::GetNumberWithAbbreviation(value);
}

std::string PvpUIController::ToStringMultiply(int64_t value) {
  return "x" + Helpers::GetNumberWithAbbreviation(value);
}
