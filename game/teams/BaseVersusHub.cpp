#include "game/teams/BaseVersusHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/battle/OutpostManager.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/teams/VersusSlots.h"
#include "game/teams/panels/VersusInfoPanel.h"
#include "game/teams/panels/VersusModifiersInfoHub.h"
#include "game/teams/panels/VersusTeamLeaderInfoHub.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/cards/HeroList.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

using InfoPanelType = VersusInfoPanel::InfoPanelType;

void BaseVersusHub::Describe(Type<BaseVersusHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(BaseVersusHub, backdrop, slots, heroList, infoBar, TeamLeaderInfoHub, ModifiersInfoHub,
              teamPowerLabel, LeaderMoveDescription, Scrim);
}

// --- opening and closing

void BaseVersusHub::SetTheStage(const std::string& battleId, const Ref<UITopBarHub>& topBar) {
  EventManager& events = App().GetEventManager();
  const auto onUnlocked = [this] {
    PopulatePickerGrid();
    UpdateSuperTeam();
  };
  _heard.On(events, OutpostManager::StartBattleSuccessEventName,
            {this, [this] { App().GetUIManager().KillLastUI(PanelId); }});
  _heard.On(events, OutpostManager::StartBattleFailEventName, {this, [this] { SetFightStarted(false); }});
  _heard.On(events, HeroPickerItemController::CharacterUnlockCompleteEvent, {this, onUnlocked});
  _topBar = topBar;
  const auto arena = ArenaPrototype::OfBattle(App().GetProtoDB(), battleId);
  const std::string picture = arena ? arena->ScreenshotAsset : AssetId();
  SetShown(backdrop, !picture.empty());
  backdrop->SetTextureName(picture);
}

void BaseVersusHub::OnBack() {
  if (!_isFightStarted) Screens::Leave(PanelId);
}

void BaseVersusHub::SetFightStarted(bool started) {
  _isFightStarted = started;
  Scrim->SetActive(started);
}

// --- the team

void BaseVersusHub::ShowPower(const std::string& teamName, int32_t power, int32_t recommended) {
  // The name is filled in last. If it contains a number in braces, that must stay as it is.
  teamPowerLabel->SetText(
      T("tf_versus_exp",
        {{"2", (power < recommended ? "[FF0000]" : "") + Culture::Format(power)}, {"1", teamName}}));
}

void BaseVersusHub::ShowLeaderAndModifiers(const TeamScreens::Slots& team, const std::string& battleId) {
  const CharacterInstance* leader = team.front().get();
  LeaderMoveDescription->SetText(VersusTeamLeaderInfoHub::SummaryOf(leader));
  infoBar->GetToggleButton(InfoPanelType::TeamLeader)->SetMarked(TeamLeaderInfoHub->SetLeader(leader));
  infoBar->GetToggleButton(InfoPanelType::Modifiers)
      ->SetMarked(ModifiersInfoHub->UpdateModifiers(team, battleId));
}
