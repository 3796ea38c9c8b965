#include "game/survival/SurvivalModeVersusUIHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/battle/OutpostManager.h"
#include "game/battle/VersusScreenParams.h"
#include "game/battle/hud/AffinityWheelPopup.h"
#include "game/cellar/Files.h"
#include "game/combat/rules/StatusEffectSnapshot.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalThreatViews.h"
#include "game/system/OnlineTroubles.h"
#include "game/teams/VersusHeroList.h"
#include "game/teams/VersusSlots.h"
#include "game/teams/VersusUIController.h"
#include "game/teams/panels/VersusInfoPanel.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/cards/HeroList.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Text.h"

using namespace TeamScreens;

namespace {

const Json::Registered<SurvivalModeVersusInfoHub> info;
const Json::Registered<SurvivalModeVersusUIHub> screen;

SurvivalModeManager& ThisRun() {
  return App().GetSurvivalModeManager();
}

const CharacterStatusData* StatusOf(const CharacterInstance& hero) {
  return ThisRun().PlayerData.TryGetCharacterStatus(hero.ID());
}

bool IsDead(const CharacterInstance& hero) {
  const CharacterStatusData* status = StatusOf(hero);
  return status && status->IsDead();
}

VersusScreenParams ThreatOf(const std::string& battleId) {
  return {.scriptedBattleID = battleId, .campaignType = CampaignType::SurvivalMode};
}

}  // namespace

// --- the enemies

void SurvivalModeVersusInfoHub::Describe(Type<SurvivalModeVersusInfoHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(SurvivalModeVersusInfoHub, enemyPositions, recommendedPowerScore, SubtitleLabel,
              DescriptionLabel);
  type.Operation("OnInformationClicked", &SurvivalModeVersusInfoHub::OnInformationClicked);
}

void SurvivalModeVersusInfoHub::Setup(const SurvivalModeManager::ThreatNode& node) {
  const ThreatEnemies threats(node.BattleJson);
  recommendedScore = threats.Power();
  for (size_t i = 0; i < enemyPositions.size(); ++i) {
    SetShown(enemyPositions[i], i < threats.enemies.size());
    if (i >= threats.enemies.size()) continue;
    const auto card =
        HeroPickerItemController::Place(Files::heroPrefab_95, *enemyPositions[i], *threats.enemies[i]);
    ShowWounds(*card, *threats.enemies[i], threats.StatusOf(*threats.enemies[i]));
  }
  const auto design = node.PrototypeNode();
  const auto* threat = node.PrototypeThreat();
  recommendedPowerScore->SetText(
      T("tf_recommended_power_score", {{"power", Culture::Format(recommendedScore)}}));
  SubtitleLabel->SetText(design ? T(design->Name) : "");
  DescriptionLabel->SetText(threat ? T(threat->Description) : "");
}

void SurvivalModeVersusInfoHub::OnInformationClicked() {
  AffinityWheelPopup::Show();
}

// --- opening and closing

void SurvivalModeVersusUIHub::Describe(Type<SurvivalModeVersusUIHub>& type) {
  type.Base<BaseVersusHub>();
  JSON_FIELDS(SurvivalModeVersusUIHub, survivalInfoHub, bonusTextLabel);
  type.Operation("StartBattle", &SurvivalModeVersusUIHub::StartBattle);
}

void SurvivalModeVersusUIHub::Show(const SurvivalModeManager::ThreatNode& node, int32_t nodeIndex) {
  TrackingManager::Current().TrackUINavigationEntered("game", "versusSurvival");
  Screens::Open(UIKey, UILayerEnums::DefaultScreenLayer,
                {{"nodeProtoID", node.NodeProtoId},
                 {"scriptedBattleID", node.ScriptedBattle()},
                 {"nodeIndex", std::to_string(nodeIndex)}});
}

void SurvivalModeVersusUIHub::OnEnter(const Json::Value& query) {
  _scriptedBattleID = query["scriptedBattleID"].Text();
  _nodeIndex = static_cast<int32_t>(Json::ParseInteger(query["nodeIndex"].Text(), 0, 1000).value_or(-1));
  SetTheStage(_scriptedBattleID,
              UITopBarHub::Show(*this, {.name = T("tf_versus_topbartitle_survival"),
                                        .includeNativeShare = true,
                                        .currencies = {Currency::HeroPoints},
                                        .onBack = {this, &SurvivalModeVersusUIHub::OnBack}}));
  _heard.On(App().GetEventManager(), SurvivalModeManager::SurvivalModeRolledOverMessage,
            {this, &SurvivalModeVersusUIHub::SayThatTheDayIsOver});

  const auto* node = ThisRun().GetNodeByIndex(_nodeIndex);
  const auto design = node ? node->PrototypeNode() : nullptr;
  if (node) survivalInfoHub->Setup(*node);
  const std::string bonus = design ? ThreatLook::Of(design->Type).bonus : "";
  bonusTextLabel->SetText(bonus.empty() ? "" : T(bonus));

  ThisRun().PlayerData.LockLocalTeam = true;
  slots->onTapped = {this, &SurvivalModeVersusUIHub::OnRemoveHeroFromSuperTeam};
  infoBar->onOpened = {this, [this] { VersusInfoPanel::FadeOut(survivalInfoHub->Owner()); }};
  infoBar->onClosed = {this, [this] { VersusInfoPanel::SlideIn(survivalInfoHub->Owner()); }};
  SetShown(infoBar->GetToggleButton(VersusInfoPanel::InfoPanelType::Modifiers),
           !App().GetProfile().OutpostManager().GetBattleAttackerEffects(_scriptedBattleID).empty());
  PopulatePickerGrid();
  UpdateSuperTeam();
  infoBar->CloseInfoPanels();
}

// The team is sent to the server even if the screen closes because a battle begins.
void SurvivalModeVersusUIHub::OnExit(int32_t) {
  if (!OstrelApp::Instance()) return;
  if (ThisRun().PlayerData.LockLocalTeam && App().GetProfile().Ready) ThisRun().FlushTeam();
  ThisRun().PlayerData.LockLocalTeam = false;
}

void SurvivalModeVersusUIHub::SayThatTheDayIsOver() {
  if (std::exchange(_rolloverPopupShown, true)) return;
  Helpers::QueueBasicPopup(
      T("tf_survival_mode_rollover_popup_title"), T("tf_survival_mode_rollover_popup_desc"),
      T("tf_survival_mode_rollover_popup_back"), {this, &SurvivalModeVersusUIHub::OnBack});
}

// --- the team

Slots SurvivalModeVersusUIHub::Team() const {
  Slots team;
  for (const std::string& id : ThisRun().PlayerData.LocallyModifiedTeam)
    team.push_back(id.empty() ? nullptr : App().GetProfile().CharacterManager().GetCharacterById(id));
  team.resize(App().GetGlobalConfig().PlacesInTeam());
  return team;
}

void SurvivalModeVersusUIHub::PopulatePickerGrid() {
  heroList->isTaken = {this, [](const HeroPickerItemController& card) {
                         const auto& team = ThisRun().PlayerData.LocallyModifiedTeam;
                         const std::string& id = card.CharacterID();  // empty before it is unlocked
                         return !id.empty() && std::ranges::find(team, id) != team.end();
                       }};
  VersusHeroList::Populate(*heroList, ThreatOf(_scriptedBattleID),
                           {this, &SurvivalModeVersusUIHub::OnAddHeroToSuperTeam}, &IsDead);
  for (const Ref<HeroPickerItemController>& card : heroList->ShownCards()) {
    const auto hero = App().GetProfile().CharacterManager().GetCharacterById(card->CharacterID());
    if (hero) ShowWounds(*card, *hero, StatusOf(*hero));
  }
}

void SurvivalModeVersusUIHub::OnAddHeroToSuperTeam(const std::string& characterID) {
  const int32_t slot = FirstFreeSlot(Team());
  if (slot < 0) return SayThatItIsFull();
  if (!ThisRun().PlayerData.AddCharacterToTeamLocally(characterID, slot)) return;
  const bool leads = slot == App().GetGlobalConfig().slotSignificanceTeamLeader;
  App().GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName,
                                     leads ? "AddCharacterToLeadSlot" : "AddCharacterToNormalSlot");
  OnTeamEdited();
}

void SurvivalModeVersusUIHub::OnRemoveHeroFromSuperTeam(const std::string& characterID) {
  if (!ThisRun().PlayerData.RemoveCharacterFromTeamLocally(characterID)) return;
  App().GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "RemoveCharacter");
  App().GetEventManager().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
  OnTeamEdited();
}

void SurvivalModeVersusUIHub::OnTeamEdited() {
  _unsaved.Changed({this, &SurvivalModeVersusUIHub::SaveTeam});
  UpdateSuperTeam();
}

void SurvivalModeVersusUIHub::SaveTeam() {
  const auto answered = [this](bool isSaved) {
    if (!isSaved) _unsaved.Keep({this, &SurvivalModeVersusUIHub::SaveTeam});
  };
  ThisRun().FlushTeam({this, answered}, false);
}

void SurvivalModeVersusUIHub::UpdateSuperTeam() {
  const Slots team = Team();
  heroList->Refresh();
  slots->ShowSuperteam(team, ThreatOf(_scriptedBattleID));
  const auto cards = slots->Cards();
  for (size_t i = 0; i < cards.size(); ++i) {
    if (!team[i] || !cards[i]) continue;
    ShowWounds(*cards[i], *team[i], StatusOf(*team[i]));
    if (IsDead(*team[i])) cards[i]->addRedWarning();
  }
  ShowPower(T("longafternoon_team"), PowerOf(team), survivalInfoHub->RecommendedScore());
  ShowLeaderAndModifiers(team, _scriptedBattleID);
}

// --- the fight

void SurvivalModeVersusUIHub::StartBattle() {
  if (IsLeaving()) return;
  const Slots heroes = HeroesIn(Team());
  if (heroes.empty())
    return void(Helpers::QueueBasicPopup(T("tf_superteam_error_title"), T("tf_superteam_error")));
  if (std::ranges::any_of(heroes, [](const auto& hero) { return IsDead(*hero); })) {
    Helpers::QueueBasicPopup(T("tf_survival_versus_popup_dead_char_title"),
                             T("tf_survival_versus_popup_dead_char_desc"));
    return;
  }
  SetFightStarted(true);
  _unsaved.Saved();
  ThisRun().FlushTeam({this, &SurvivalModeVersusUIHub::OnTeamAnswered});
  ThisRun().PlayerData.LockLocalTeam = false;
}

// The server uses its own copy of the team for the battle, so it must accept this team first.
void SurvivalModeVersusUIHub::OnTeamAnswered(bool isTaken) {
  if (isTaken) return ThisRun().StartBattle(_nodeIndex, {this, &SurvivalModeVersusUIHub::OnFightAnswered});
  SetFightStarted(false);
  if (!App().GetOnlineTroubles().IsAskingToReconnect())
    OnFightAnswered(SurvivalModeManager::StartBattleResultCode::BattleCouldNotBeStarted);
}

// If the connection was lost, the player already knows.
void SurvivalModeVersusUIHub::OnFightAnswered(SurvivalModeManager::StartBattleResultCode code) {
  using enum SurvivalModeManager::StartBattleResultCode;
  if (code == Success || code == TransactionFailure) return;
  // This screen still shows the day before.
  if (code == SurvivalModeExpired)
    SayThatTheDayIsOver();
  else
    Helpers::QueueBasicPopup(T("longafternoon_refused_title"), T("longafternoon_refused_text"));
  ThisRun().RefetchData();
}

void SurvivalModeVersusUIHub::SetFightStarted(bool started) {
  BaseVersusHub::SetFightStarted(started);
  if (!started) ThisRun().PlayerData.LockLocalTeam = true;
}
