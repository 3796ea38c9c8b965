#include "game/teams/panels/VersusPvpHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/arena/PvpUIController.h"
#include "game/battle/VersusScreenParams.h"
#include "game/battle/hud/AffinityWheelPopup.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/teams/panels/VersusInfoPanel.h"
#include "game/teams/panels/VersusTeamLeaderInfoHub.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

static const Json::Registered<VersusPvpHub> registered;

void VersusPvpHub::Describe(Type<VersusPvpHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(VersusPvpHub, PlayerName, EnemyTeamPower, EnemyTrophiesCount, TrophiesRewardCount,
              pvpCurrencyRewardCount, EnemyPositions, MainPvpScreen, EnemyTeamInfoHub);
  type.Operation("ShowEnemyInfo", &VersusPvpHub::ShowEnemyInfo);
  type.Operation("HideEnemyInfo", &VersusPvpHub::HideEnemyInfo);
  type.Operation("OnInformationClicked", &VersusPvpHub::OnInformationClicked);
}

void VersusPvpHub::Setup(const VersusScreenParams& params, const IPvpMatchEntry& match,
                         const Action<int32_t>& setRecommendedScore) {
  const std::shared_ptr<BattleInstance> battle = match.GetBattleInstance();
  const BattleInstance::Characters& defenders = battle->DefenderCharacterData;
  PlayerName->SetText(match.GetOpponentName());
  for (size_t i = 0; i < std::min(defenders.size(), EnemyPositions.size()); ++i) {
    HeroPickerItemController::Place(i == 0 ? Files::heroPrefab_125 : Files::heroPrefab_95, *EnemyPositions[i],
                                    *defenders[i])
        ->SetCharacterPickerModifier(*defenders[i], params, true);
  }
  const int32_t power = battle->DefenderSuperteamData.GetPower(defenders);
  EnemyTeamPower->SetText(T("tf_versus_pvp_exp", {{"2", Culture::Format(power)}}));
  setRecommendedScore(power);
  EnemyTrophiesCount->SetText(Culture::Format(match.GetOpponentTrophies()));
  TrophiesRewardCount->SetText(PvpUIController::VictoryPointsOf(match));
  pvpCurrencyRewardCount->SetText(PvpUIController::TokensOf(match));
  EnemyTeamInfoHub->SetLeader(defenders.empty() ? nullptr : defenders.front().get());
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
