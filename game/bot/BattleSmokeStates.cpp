#include "game/bot/BattleSmokeStates.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/World.h"
#include "game/battle/BattleButton.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/battle/hud/CharacterHealthBar.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/bot/SmokeTool.h"
#include "game/campaign/CampaignSkyholmRoom.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/teams/VersusUIHub.h"
#include "game/ui/kit/currency/CurrencyButton.h"

using Status = ISmokeToolState::TransitionStatus;

namespace {

constexpr double patienceForTeams = 20;  // seconds to wait for the server's answer, which may never come

SuperteamManager& Teams() {
  return App().GetProfile().SuperteamManager();
}

const auto& Heroes() {
  return App().GetProfile().CharacterManager().OwnedCharacters();
}

// Presses the first object of this class that has one of the names.
template <class T>
Status Press(std::initializer_list<std::string_view> names) {
  for (const Ref<T>& found : World::FindAll<T>()) {
    if (std::ranges::count(names, found->Owner().Name()) == 0) continue;
    const Ref<UIButton> button = found->Owner().template GetInTree<UIButton>();
    if (!button || !button->On() || !button->isClickEnabled) return Status::InProgress;
    button->Owner().Send("OnClick", {}, true);
    return Status::Complete;
  }
  return Status::Failed;
}

template <class T>
bool IsThere(const std::string& partOfName) {
  return std::ranges::any_of(World::FindAll<T>(), [&](const Ref<T>& found) {
    return found->Owner().Name().find(partOfName) != std::string::npos;
  });
}

}  // namespace

// --- the map

// After a cutscene at home, the map needs some time to appear.
Status CampaignMapSmokeState::GoToSuperTeamScreen() {
  constexpr double moment = 5;
  if (SkipCutscene() == Status::InProgress) _sceneSeenAt = Clock::SinceStart();
  if (DismissLevelUpScreen() || Clock::SinceStart() - _sceneSeenAt < moment) return Status::InProgress;
  const Status pressed = Press<BattleButton>({"FightButton"});
  return pressed == Status::Complete ? ForceSmokeState("SuperTeamSmokeState") : pressed;
}

// --- the versus screen

void SuperTeamSmokeState::SendTeams() {
  _updateSentAt = Clock::SinceStart();
  Teams().UpdateSuperteams({this, [this] { _updateSentAt.reset(); }});
}

Status SuperTeamSmokeState::BuildRandomSuperteam() {
  const auto screen = World::FindFirst<VersusUIHub>();
  if (!screen) return Status::Failed;
  screen->OnTeamClicked(0);
  std::vector<std::string> waiting;
  for (const auto& hero : Heroes()) waiting.push_back(hero->ID());
  const int32_t places = App().GetGlobalConfig().PlacesInTeam();
  for (int32_t position = 0; position < places && !waiting.empty(); ++position) {
    const auto chosen = waiting.begin() + Random::Range(0, static_cast<int32_t>(waiting.size()));
    Teams().AddCharacterToSuperteam(0, position, *chosen);
    waiting.erase(chosen);
  }
  SendTeams();
  return Status::Complete;
}

Status SuperTeamSmokeState::BuildSuperteamForIDs(const std::vector<std::string>& characterProtoIDs,
                                                 int32_t superTeam) {
  const auto screen = World::FindFirst<VersusUIHub>();
  if (!screen) return Status::Failed;
  screen->OnTeamClicked(superTeam);
  const int32_t places = App().GetGlobalConfig().PlacesInTeam();
  for (int32_t position = 0; position < std::min(places, int32_t(characterProtoIDs.size())); ++position) {
    const auto hero = std::ranges::find(Heroes(), characterProtoIDs[position],
                                        [](const auto& owned) { return owned->ProtoID(); });
    if (hero == Heroes().end()) return Status::Failed;
    Teams().AddCharacterToSuperteam(superTeam, position, (*hero)->ID());
  }
  SendTeams();
  return Status::Complete;
}

Status SuperTeamSmokeState::GoToBattle() {
  if (_updateSentAt && Clock::SinceStart() - *_updateSentAt < patienceForTeams) return Status::InProgress;
  _updateSentAt.reset();
  if (DismissLevelUpScreen()) return Status::InProgress;
  const Status pressed = Press<CurrencyButton>({"Costbutton"});
  return pressed == Status::Complete ? ForceSmokeState("WaitForBattleStartSmokeState") : pressed;
}

// --- the battle

Status BattleSmokeState::WaitForBeamIn(float timeout) {
  const size_t bars = World::FindAll<CharacterHealthBar>().size();
  if (!_barsAtFirst) {
    _barsAtFirst = bars;
    _startedAt = Clock::SinceStart();
    return Status::InProgress;
  }
  if (bars == *_barsAtFirst && Clock::SinceStart() - _startedAt < timeout) return Status::InProgress;
  _barsAtFirst.reset();
  return Status::Complete;
}

Status BattleSmokeState::WaitForBattleToEnd() {
  return ForceSmokeState("WaitForBattleEndSmokeState");
}

Status BattleSmokeState::SetAutoMode(bool autoOn) {
  if (SkipCutscene() == Status::InProgress) return Status::InProgress;
  BattleUIController& controls = App().GetBattleUIController();
  constexpr auto control = BattleUIController::BattleControl::Auto;
  if (controls.GetBattleControl(control) != autoOn) controls.BattleControlToggle(control);
  return Status::Complete;
}

// --- its result

Status BattleRewardsSmokeState::ReplayBattle() {
  if (DismissLevelUpScreen()) return Status::InProgress;
  const Status pressed = Press<BattleButton>({"ReplayButton", "Button3"});
  return pressed == Status::Complete ? ForceSmokeState("SuperTeamSmokeState") : pressed;
}

Status BattleRewardsSmokeState::GoToHome() {
  if (DismissLevelUpScreen()) return Status::InProgress;
  const auto screen = World::FindFirst<RewardsV2UIController>();
  if (!screen) return Status::Failed;
  screen->OnGoHome();
  return ForceSmokeState("SkyholmSmokeState");
}

// --- states that wait

// A pop-up means that the fight was refused, because of the team, the price or a rule of the battle.
Status WaitForBattleStartSmokeState::WaitForObjectCreation(Text objectName) {
  if (TestAndDismissPopup()) {
    ForceSmokeState("SuperTeamSmokeState");
    return Status::Failed;
  }
  if (SkipCutscene() == Status::InProgress || !IsThere<EncounterNodes>(objectName)) return Status::InProgress;
  return ForceSmokeState("BattleSmokeState");
}

// A screen for a new level may already cover the result.
Status WaitForBattleEndSmokeState::WaitForObjectCreation(Text objectName) {
  if (DismissLevelUpScreen()) return Status::InProgress;
  if (SkipCutscene() == Status::InProgress || !IsThere<RewardsV2UIController>(objectName))
    return Status::InProgress;
  return ForceSmokeState("BattleRewardsSmokeState");
}

Status WaitForSkyholmLoadSmokeState::WaitForObjectCreation(Text objectName) {
  if (SkipCutscene() == Status::InProgress || !IsThere<CampaignSkyholmRoom>(objectName))
    return Status::InProgress;
  return ForceSmokeState("SkyholmSmokeState");
}
