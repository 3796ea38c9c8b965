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

namespace {

constexpr std::string_view heard[] = {OutpostManager::StartBattleSuccessEventName.name,
                                      OutpostManager::StartBattleFailEventName.name,
                                      HeroPickerItemController::CharacterUnlockCompleteEvent.name};

}  // namespace

void BaseVersusHub::Describe(Type<BaseVersusHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(BaseVersusHub, backdrop, slots, heroList, infoBar, TeamLeaderInfoHub, ModifiersInfoHub,
              teamPowerLabel, LeaderMoveDescription, Scrim);
}

// --- coming and going

void BaseVersusHub::SetTheStage(const std::string& battleId, const Ref<UITopBarHub>& topBar) {
  for (const std::string_view event : heard) App().GetEventManager().AddListener(this, event);
  _topBar = topBar;
  const auto arena = ArenaPrototype::OfBattle(App().GetProtoDB(), battleId);
  const std::string picture = arena ? arena->ScreenshotAsset : AssetId();
  SetShown(backdrop, !picture.empty());
  backdrop->SetTextureName(picture);
}

void BaseVersusHub::OnExit(int32_t) {
  for (const std::string_view event : heard) App().GetEventManager().DetachListener(this, event);
}

void BaseVersusHub::OnBack() {
  if (!_isFightStarted) Screens::Leave(PanelId);
}

bool BaseVersusHub::HandleEvent(const IEvent& event) {
  if (event.Is(OutpostManager::StartBattleSuccessEventName)) {
    App().GetUIManager().KillLastUI(PanelId);
  } else if (event.Is(OutpostManager::StartBattleFailEventName)) {
    SetFightStarted(false);
  } else if (event.Is(HeroPickerItemController::CharacterUnlockCompleteEvent)) {
    PopulatePickerGrid();
    UpdateSuperTeam();
  }
  return false;
}

void BaseVersusHub::SetFightStarted(bool started) {
  _isFightStarted = started;
  Scrim->SetActive(started);
}

// --- the team

void BaseVersusHub::ShowPower(const std::string& teamName, int32_t power, int32_t recommended) {
  teamPowerLabel->SetText(
      T("tf_versus_exp",
        {{"1", teamName}, {"2", (power < recommended ? "[FF0000]" : "") + Culture::Format(power)}}));
}

void BaseVersusHub::ShowLeaderAndModifiers(const TeamScreens::Slots& team, const std::string& battleId) {
  const CharacterInstance* leader = team.front().get();
  LeaderMoveDescription->SetText(VersusTeamLeaderInfoHub::SummaryOf(leader));
  infoBar->GetToggleButton(InfoPanelType::TeamLeader)->SetMarked(TeamLeaderInfoHub->SetLeader(leader));
  infoBar->GetToggleButton(InfoPanelType::Modifiers)
      ->SetMarked(ModifiersInfoHub->UpdateModifiers(team, battleId));
}
