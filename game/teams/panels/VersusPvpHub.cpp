#include "game/teams/panels/VersusPvpHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/battle/hud/AffinityWheelPopup.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/Helpers.h"
#include "game/teams/TeamScreens.h"
#include "game/teams/VersusScreenParams.h"
#include "game/teams/panels/VersusInfoPanel.h"
#include "game/teams/panels/VersusTeamLeaderInfoHub.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<VersusPvpHub> registered;

using TeamScreens::T;

namespace {

// Null, with a warning, if it is not among the rewards.
const Reward* FindReward(const VersusPvpHub::Match& match, const char* id, const std::string& what) {
  const auto found = std::ranges::find(match.rewards, id, &Reward::ID);
  if (found != match.rewards.end()) return &*found;
  LoggingManager::LogWarning("PvpMatchesElementHub: (Setup) There is not " + what +
                             " in the rewards for the battle " + match.battle->ID);
  return nullptr;
}

}  // namespace

void VersusPvpHub::Describe(Type<VersusPvpHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusPvpHub, PlayerName, EnemyTeamPower, EnemyTrophiesCount, TrophiesRewardCount,
              pvpCurrencyRewardCount, EnemyPositions, MainPvpScreen, EnemyTeamInfoHub);
  type.Operation("ShowEnemyInfo", &VersusPvpHub::ShowEnemyInfo);
  type.Operation("HideEnemyInfo", &VersusPvpHub::HideEnemyInfo);
  type.Operation("OnInformationClicked", &VersusPvpHub::OnInformationClicked);
}

void VersusPvpHub::Setup(const VersusScreenParams& params, const Match& match,
                         const Action<int32_t>& setRecommendedScore) {
  const BattleInstance::Characters& defenders = match.battle->DefenderCharacterData;
  PlayerName->SetText(match.battle->DefenderUserName);
  for (size_t i = 0; i < std::min(defenders.size(), EnemyPositions.size()); ++i) {
    HeroPickerItemController::Place(i == 0 ? Files::heroPrefab_125 : Files::heroPrefab_95, *EnemyPositions[i],
                                    *defenders[i])
        ->SetCharacterPickerModifier(*defenders[i], params.scriptedBattleID);
  }
  const int32_t power = match.battle->DefenderSuperteamData.GetPower(defenders);
  EnemyTeamPower->SetText(T("tf_versus_pvp_exp", {{"2", Culture::Format(power)}}));
  setRecommendedScore(power);
  EnemyTrophiesCount->SetText(Culture::Format(match.opponentTrophies));
  ShowRewards(match);
  EnemyTeamInfoHub->SetLeader(defenders.empty() ? nullptr : defenders.front().get());
}

void VersusPvpHub::ShowRewards(const Match& match) {
  const bool hasPoints = FindReward(match, Currency::VictoryPointsProto, "victory points");
  TrophiesRewardCount->SetText(hasPoints ? match.victoryPointRange : "0");
  const Reward* tokens = FindReward(match, Currency::PvPProto, "pvp currency");
  pvpCurrencyRewardCount->SetText(
      !tokens ? "0" : (tokens->Amount < 0 ? "" : "+") + Helpers::GetNumberWithAbbreviation(tokens->Amount));
}

void VersusPvpHub::ShowEnemyInfo() {
  VersusInfoPanel::FadeOut(*MainPvpScreen);
  VersusInfoPanel::SlideIn(EnemyTeamInfoHub->Owner());
}

void VersusPvpHub::HideEnemyInfo() {
  VersusInfoPanel::SlideOut(EnemyTeamInfoHub->Owner());
  VersusInfoPanel::SlideIn(*MainPvpScreen);
}

void VersusPvpHub::OnInformationClicked() {
  AffinityWheelPopup::Show();
}
