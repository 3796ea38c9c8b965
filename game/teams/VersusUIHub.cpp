#include "game/teams/VersusUIHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tween.h"
#include "game/analytics/TrackingManager.h"
#include "game/arena/PvpUIController.h"
#include "game/battle/OutpostManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/teams/VersusHeroList.h"
#include "game/teams/VersusSlots.h"
#include "game/teams/VersusTutorial.h"
#include "game/teams/VersusUIController.h"
#include "game/teams/panels/VersusBondsInfoHub.h"
#include "game/teams/panels/VersusInfoPanel.h"
#include "game/teams/panels/VersusModifiersInfoHub.h"
#include "game/teams/panels/VersusPveHub.h"
#include "game/teams/panels/VersusPvpHub.h"
#include "game/teams/panels/VersusSpecialInfoHub.h"
#include "game/teams/panels/VersusTeamSynergyInfoHub.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/cards/HeroList.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<VersusUIHub> registered;

using namespace TeamScreens;
using InfoPanelType = VersusInfoPanel::InfoPanelType;

namespace {

Profile& OwnProfile() {
  return App().GetProfile();
}

// Empty if it is unknown.
std::string BattleOf(const VersusScreenParams& params, const BattleInstance* pvpBattle) {
  if (params.IsPvp()) return pvpBattle ? pvpBattle->ScriptedBattle : "";
  return params.scriptedBattleID;
}

std::vector<std::string> NamesOf(const std::vector<Currency>& cost) {
  std::vector<std::string> names;
  for (const Currency& price : cost) names.push_back(price.Type);
  return names;
}

// In the arena, this is the name of the event if it has one.
std::string TitleOf(const VersusScreenParams& params) {
  if (!params.IsPvp()) return T("tf_versus_topbartitle_pve");
  const ProtoDBManager& records = App().GetProtoDB();
  const auto event = records.GetPrototype<PvPEventDataPrototype>(params.scriptedBattleID);
  const auto campaign = event ? records.GetPrototype<CampaignPrototype>(event->campaignId) : nullptr;
  return campaign && !campaign->Maps.empty() ? T(campaign->Maps.front().Name)
                                             : T("tf_versus_topbartitle_pvp");
}

}  // namespace

void VersusUIHub::Describe(Type<VersusUIHub>& type) {
  type.Base<BaseVersusHub>();
  JSON_FIELDS(VersusUIHub, teamButtons, PlayerName, PveHub, PvpHub, TeamSynergyInfoHub, BondsInfoHub,
              SpecialInfoHub, fightCostButton, fightButtonContainer, VSIcon);
  type.Operation("OnFightClicked", &VersusUIHub::OnFightClicked);
}

// --- opening and closing

void VersusUIHub::OnEnter(const Json::Value& query) {
  _params = VersusScreenParams::FromQuery(query);
  OwnProfile().SuperteamManager().UpdateLocalCopy();
  _params.superteamIndex = NormalizeSuperteamIndex(OwnProfile(), _params.superteamIndex);

  SetTheStage(BattleOf(_params, PvpBattle().get()),
              UITopBarHub::Show(*this, {.name = TitleOf(_params),
                                        .includeNativeShare = true,
                                        .onBack = {this, &VersusUIHub::OnBack}}));
  fightButtonContainer->SetActive(_params.isBattle);
  teamButtons->Setup(OwnProfile().SuperteamManager().TeamsTotal(), {this, &VersusUIHub::OnTeamClicked});
  slots->onTapped = {this, &VersusUIHub::OnRemoveHeroFromSuperTeam};

  SetupSidePanel();
  SetupBattleButton();
  PopulatePickerGrid();
  UpdateSuperTeam();
  infoBar->CloseInfoPanels();
  const auto showWhetherToFight = [this] {
    SetupBattleButton();
    UpdateConditions();
  };
  _heard.OnAny(App().GetEventManager(),
               {Profile::CurrencyChangedEventName.name, Profile::StaminaEnergyUpdatedEventName.name,
                OutpostManager::StartBattleFailed.name},
               {this, showWhetherToFight});
}

void VersusUIHub::OnExit(int32_t) {
  if (!OstrelApp::Instance()) return;
  if (!_superTeamUpdated && OwnProfile().Ready) OwnProfile().SuperteamManager().UpdateSuperteams();
  TrackingManager::Current().SuperteamUIControllerDeActive();
}

// --- the enemies

std::shared_ptr<BattleInstance> VersusUIHub::PvpBattle() const {
  return _params.IsPvp() ? App().GetPvpUIController().GetBattleInstanceById(_params.pvpBattleInstanceID)
                         : nullptr;
}

void VersusUIHub::SetupSidePanel() {
  const bool isPvp = _params.IsPvp();
  const bool hasConditions = App().GetVersusUIController().hasConditions(_params.scriptedBattleID);
  PlayerName->SetText(isPvp ? OwnProfile().ProfileData().Name : "");
  SetShown(PveHub, !isPvp);
  SetShown(PvpHub, isPvp);
  SetShown(infoBar->GetToggleButton(InfoPanelType::Modifiers),
           hasConditions || VersusModifiersInfoHub::HasBonusHeroes(_params.scriptedBattleID));
  SetShown(infoBar->GetToggleButton(InfoPanelType::SpecialInfo), hasConditions && isPvp);
  infoBar->onOpened = {this, &VersusUIHub::OnInfoPanelOpened};
  infoBar->onClosed = {this, &VersusUIHub::OnInfoPanelsClosed};

  const Action<int32_t> report(this, &VersusUIHub::SetRecommendedPowerScore);
  if (!isPvp) return PveHub->Setup(_params, report);
  if (const auto match = App().GetPvpUIController().GetMatchEntry(_params.pvpBattleInstanceID))
    PvpHub->Setup(_params, *match, report);
}

void VersusUIHub::SetRecommendedPowerScore(int32_t score) {
  _recommendedPowerScore = score;
  UpdateSuperteamLabelPowerLabel();
}

void VersusUIHub::OnInfoPanelOpened() {
  VSIcon->SetActive(false);
  VersusInfoPanel::FadeOut(_params.IsPvp() ? PvpHub->Owner() : PveHub->Owner());
  if (_params.IsPvp()) PvpHub->HideEnemyInfo();
}

void VersusUIHub::OnInfoPanelsClosed() {
  VSIcon->SetActive(_params.IsPvp());
  for (const Ref<Tween>& tween : VSIcon->GetAllInTree<Tween>()) {
    tween->ResetToBeginning();
    tween->PlayForward();
  }
  VersusInfoPanel::SlideIn(_params.IsPvp() ? PvpHub->Owner() : PveHub->Owner());
}

// --- the team

void VersusUIHub::PopulatePickerGrid() {
  heroList->isTaken = {this, [this](const HeroPickerItemController& card) {
                         return OwnProfile().SuperteamManager().IsCharacterInSuperteam(
                             card.CharacterID(), _params.superteamIndex);
                       }};
  VersusHeroList::Populate(*heroList, _params, {this, &VersusUIHub::OnAddHeroToSuperTeam});
}

void VersusUIHub::OnTeamClicked(int32_t teamNum) {
  if (teamNum >= OwnProfile().SuperteamManager().TeamsTotal() || teamNum == _params.superteamIndex) return;
  _params.superteamIndex = NormalizeSuperteamIndex(OwnProfile(), teamNum);
  UpdateSuperTeam();
  App().GetEventManager().TriggerEvent(VersusUIController::UpdateCurrentSuperteamIndexEvent, teamNum);
}

void VersusUIHub::OnAddHeroToSuperTeam(const std::string& characterID) {
  if (OwnProfile().SuperteamManager().IsCharacterInSuperteam(characterID, _params.superteamIndex)) return;
  const int32_t slot = FirstFreeSlot(SlotsOf(OwnProfile(), _params.superteamIndex));
  if (slot < 0) return SayThatItIsFull();
  AddHero(_params.superteamIndex, slot, characterID);
  OnTeamEdited();
}

void VersusUIHub::OnRemoveHeroFromSuperTeam(const std::string& characterID) {
  if (!OwnProfile().SuperteamManager().IsCharacterInSuperteam(characterID, _params.superteamIndex)) return;
  RemoveHero(_params.superteamIndex, characterID);
  OnTeamEdited();
}

void VersusUIHub::OnTeamEdited() {
  _superTeamUpdated = false;
  App().GetEventManager().TriggerEvent(VersusUIController::UpdateSuperteamCharacterEvent);
  UpdateSuperTeam();
}

void VersusUIHub::UpdateSuperTeam() {
  teamButtons->Select(_params.superteamIndex);
  heroList->Refresh();
  UpdateSuperteamDisplay();
  VersusTutorial::Guide(*heroList, *slots, _params.scriptedBattleID,
                        {this, &VersusUIHub::OnAddHeroToSuperTeam});
}

void VersusUIHub::UpdateSuperteamDisplay() {
  const Slots team = SlotsOf(OwnProfile(), _params.superteamIndex);
  UpdateSuperteamLabelPowerLabel();
  slots->ShowSuperteam(team, _params);
  ShowLeaderAndModifiers(team, _params.scriptedBattleID);
  infoBar->GetToggleButton(InfoPanelType::Bonds)->SetMarked(BondsInfoHub->UpdateBonds(team));
  infoBar->GetToggleButton(InfoPanelType::TeamSynergy)
      ->SetMarked(TeamSynergyInfoHub->UpdateTeamSynergy(team));
  UpdateConditions();
}

void VersusUIHub::UpdateSuperteamLabelPowerLabel() {
  ShowPower(TextBlock::StripMarkup(NameOf(OwnProfile(), _params.superteamIndex)),
            PowerOf(SlotsOf(OwnProfile(), _params.superteamIndex)), _recommendedPowerScore);
}

// The button can be tapped even while it is gray. Then it says what is wrong.
void VersusUIHub::UpdateConditions() {
  const auto rules = App().GetVersusUIController().GetRules(
      _params.scriptedBattleID, HeroesIn(SlotsOf(OwnProfile(), _params.superteamIndex)));
  _params.IsPvp() ? SpecialInfoHub->UpdateSpecialInfo(rules) : PveHub->UpdateConditions(rules);
  const bool isBroken = std::ranges::any_of(rules, &VersusUIController::Rule::isBroken);
  if (const auto panel = infoBar->GetToggleButton(InfoPanelType::SpecialInfo)) panel->SetBroken(isBroken);
  fightCostButton->SetEnableState(!isBroken, false);
}

// --- the fight

void VersusUIHub::SetupBattleButton() {
  if (!_params.isBattle) return;
  const std::shared_ptr<BattleInstance> pvpBattle = PvpBattle();
  const auto design =
      App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(BattleOf(_params, pvpBattle.get()));
  TrackingManager::Current().SuperteamUIControllerActive(
      {.isBattle = true,
       .scriptedBattleID = design ? design->ProtoID : "",
       .pvpBattleInstanceID = pvpBattle ? pvpBattle->ID : "",
       .matchmakingBand = pvpBattle ? pvpBattle->MatchmakingBand : ""});
  const std::vector<Currency> cost =
      design ? Helpers::GetBattleCost(*design, pvpBattle.get()) : std::vector<Currency>();

  const std::vector<std::string> currencies = _params.IsPvp() && !Helpers::UseNewPvpCost()
                                                  ? std::vector<std::string>{Currency::Stamina}
                                                  : NamesOf(cost);
  if (_topBar && _topBar->Params->currencies != currencies) {
    _topBar->Params->currencies = currencies;
    _topBar->RebuildCurrencies(App(), *_topBar->Params);
  }
  fightCostButton->UpdateCurrency(design && _params.isRevenge ? Helpers::GetPvpRevengeCost(*design) : cost,
                                  T("tf_battle"),
                                  pvpBattle ? TrackingManager::st1Pvp
                                  : design  ? TrackingManager::st1Battle
                                            : "",
                                  pvpBattle ? pvpBattle->MatchmakingBand
                                  : design  ? _params.scriptedBattleID
                                            : "",
                                  {.showInvalidClickMessage = false, .currencyPrompt = true});
}

// The server uses its own copy of the team for the battle, so it must accept this team first.
void VersusUIHub::OnFightClicked() {
  if (IsLeaving()) return;
  const Action<> start(this, &VersusUIHub::StartFight);
  OwnProfile().SuperteamManager().UpdateSuperteams(IsTeamReady() ? start : Action<>());
  _superTeamUpdated = true;
}

void VersusUIHub::StartFight() {
  if (IsLeaving()) return;
  SetFightStarted(
      _params.IsPvp()
          ? App().GetPvpUIController().StartPvpBattle(_params.superteamIndex, _params.pvpBattleInstanceID)
          : OwnProfile().OutpostManager().StartPvEFight(_params.scriptedBattleID, _params.superteamIndex));
}

// If it is not ready, this tells the player why.
bool VersusUIHub::IsTeamReady() const {
  if (HeroesIn(SlotsOf(OwnProfile(), _params.superteamIndex)).empty()) {
    Helpers::QueueBasicPopup(T("tf_superteam_error_title"), T("tf_superteam_error"));
    return false;
  }
  const VersusUIController& rules = App().GetVersusUIController();
  if (rules.isFillingRequirementsAndRestrictions(_params.scriptedBattleID, _params.superteamIndex))
    return true;
  const std::string missing =
      rules.GetTextRequirementMissing(_params.scriptedBattleID, _params.superteamIndex);
  Helpers::QueueBasicPopup(T("tf_superteam_error_requirement_title"),
                           T("tf_superteam_requirement_error", {{"requirement", missing}}));
  return false;
}
