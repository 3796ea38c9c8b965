#include "game/arena/PVPRewardScreenHub.h"

#include "engine/toolkit/Label.h"
#include "game/arena/PvpHub.h"
#include "game/arena/PvpUIController.h"
#include "game/arena/RewardsPvPAnimationController.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/rewards/RewardShelf.h"

static const Json::Registered<PVPRewardScreenHub> registered;

void PVPRewardScreenHub::VsCharacterInfo::Describe(Type<VsCharacterInfo>& type) {
  JSON_FIELDS(VsCharacterInfo, CharacterPortrait, CharacterName, CharacterLevel, CharacterVpCount);
}

void PVPRewardScreenHub::Describe(Type<PVPRewardScreenHub>& type) {
  type.Base<RewardsV2UIController>();
  JSON_FIELDS(PVPRewardScreenHub, animationController, newLeagueText, starContainer, Stars, shelf, Player,
              Enemy);
}

std::vector<std::string> PVPRewardScreenHub::Currencies() const {
  return {Currency::PvP};
}

void PVPRewardScreenHub::SetupFromBattle() {
  SetupStars();
  SetupVsSection();
  if (Results().Conquered)
    RateMeUIHub::flagForShow("showRateMePvPVictory", "pvpVictory", Results().ScriptedBattleID);

  std::vector<Reward> rewards = _data->rewards;  // trophies are shown elsewhere
  std::erase_if(rewards, [](const Reward& reward) { return reward.ID == Currency::VictoryPointsProto; });
  shelf->Fill(std::move(rewards), RewardShelf::Icons::WaitForTheirTurn, false);
  animationController->SetData(_data);
  animationController->SetVisible(true, {this, [] { App().GetProfile().PerformPlayerLevelUp(); }},
                                  _data->noAnimation);
}

void PVPRewardScreenHub::SetupStars() {
  SetShown(starContainer, Results().Conquered);
  for (int32_t star = 0; star < std::ssize(Stars); ++star)
    SetShown(Stars[star], star < Results().CombatRating());
}

void PVPRewardScreenHub::SetupVsSection() {
  const BattleResultData& results = Results();
  ShowSide(Player, results.AttackerName, results.AttackerLevel, results.AttackerLeaderProtoId,
           results.AttackerLeaderRank, results.AttackerLeaderPrestigeCount);
  ShowSide(Enemy, results.DefenderName, results.DefenderLevel, results.DefenderLeaderProtoId,
           results.DefenderLeaderRank, results.DefenderLeaderPrestigeCount);
  RewardsPvPAnimationController::SetScaledVictoryPointsLabel(*Player.CharacterVpCount, results, true, 0);
  RewardsPvPAnimationController::SetScaledVictoryPointsLabel(*Enemy.CharacterVpCount, results, false, 0);
  newLeagueText->SetText(T("tf_pvp_enternewleague", {{"league", T(results.NewLeagueName)}}));
  SetShown(newLeagueText, !results.NewLeagueName.empty());
}

void PVPRewardScreenHub::ShowSide(const VsCharacterInfo& side, const std::string& name, int32_t level,
                                  const std::string& leader, int32_t rank, int32_t prestigeCount) {
  side.CharacterName->SetText(name);
  side.CharacterLevel->SetText(PvpUIController::LevelText(level));
  const Ref<Object> card = Helpers::AddCharacterUItoComponent({}, side.CharacterPortrait, leader, rank,
                                                              prestigeCount, false, false);
  if (card) SetShown(card->Get<HeroPickerItemController>()->pwrLabel, false);
}

void PVPRewardScreenHub::OnBack() {
  if (!TakePress()) return;
  const auto tab = App().GetPvpUIController().IsRevengeBattle(Results().BattleID)
                       ? PvpHub::PvpTabType::Logs
                       : PvpHub::PvpTabType::Matches;
  const Json::Value arena = Json::Value::Object(
      {{"tabType", Json::NameOf(tab)}, {"pvpId", App().GetProfile().PvPMatchManager().CurrentEventId()}});
  Close();
  App().SwitchToState(std::string(SkyholmState::StateKey),
                      std::make_shared<SkyholmStateParams>(PvpHub::UIKey, arena));
}
