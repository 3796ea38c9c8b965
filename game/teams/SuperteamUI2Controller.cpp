#include "game/teams/SuperteamUI2Controller.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Sprite.h"
#include "game/alliance/AllianceController.h"
#include "game/analytics/TrackingManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/heroes/library/HeroLibraryHub.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/hub/SkyholmDoor.h"
#include "game/profile/BondManager.h"
#include "game/profile/Profile.h"
#include "game/profile/RemoteProfile.h"
#include "game/profile/SuperteamManager.h"
#include "game/teams/BondPopupHub.h"
#include "game/teams/SuperteamDragDropHero.h"
#include "game/teams/SuperteamHeroNameController.h"
#include "game/teams/TeamScreens.h"
#include "game/teams/TeamSynergyPopupHub.h"
#include "game/teams/VersusUIController.h"
#include "game/teams/room/SuperteamSkyholmRoom.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/cards/HeroList.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/MoveIcon.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

using namespace TeamScreens;

namespace {

const Json::Registered<SuperteamUI2Controller> registered;

const SkyholmDoor door("superteam", SkyholmDoor::AlsoByLink, [](const URLHandler::Arguments&) {
  App().GetHeroLibraryUIController().SetProfileToInspect(nullptr);
  SuperteamUI2Controller::Show();
});

Profile& Player() {
  return App().GetProfile();
}

void ShowMineAgain() {
  App().GetHeroLibraryUIController().CurrentTeamInspecting = 0;
  App().GetHeroLibraryUIController().SetProfileToInspect(nullptr);
}

}  // namespace

void SuperteamUI2Controller::Describe(Type<SuperteamUI2Controller>& type) {
  type.Base<BaseRoomUIController>();
  JSON_FIELDS(SuperteamUI2Controller, heroNames, bondButtons, teamButtons, heroList, teamPowerLabel,
              buttonLeft, buttonRight, statsPanel, HeroesButton);
  JSON_FIELDS(SuperteamUI2Controller, PlayerInspect, PlayerName, PlayerLevel, TrophiesCount, AllianceName,
              AllianceIcon, LeagueIcon, renameSign);
  type.Operation("OnLeftClicked", &SuperteamUI2Controller::OnLeftClicked);
  type.Operation("OnRightClicked", &SuperteamUI2Controller::OnRightClicked);
  type.Operation("OnTeamNameClicked", &SuperteamUI2Controller::OnTeamNameClicked);
  type.Operation("OnTeamSynergyClicked", &SuperteamUI2Controller::OnTeamSynergyClicked);
  type.Operation("OnStatsClick", &SuperteamUI2Controller::OnStatsClick);
  type.Operation("OnHeroesClicked", &SuperteamUI2Controller::OnHeroesClicked);
}

void SuperteamUI2Controller::Show() {
  FlowHelpers::CreateHandleUiUriChain(App().GetUIManager(), "Show Superteam UI",
                                      "ui://show?uikey=zozerev.superteam&uirollback=safe&"
                                      "uitransition=FadeOutInViaBlack&uilayer=DefaultScreenLayer",
                                      true)
      ->Commit();
}

void HeroLibraryUIController::ShowSuperTeamInspect(std::shared_ptr<IProfile> profile) {
  SetProfileToInspect(std::move(profile));
  SuperteamUI2Controller::Show();
}

IProfile& SuperteamUI2Controller::Shown() const {
  return App().GetHeroLibraryUIController().CurrentProfileInspecting();
}

bool SuperteamUI2Controller::IsMine() const {
  return App().GetHeroLibraryUIController().IsMyProfileInspecting();
}

// --- opening and closing

void SuperteamUI2Controller::OnEnter(int32_t, const std::any&) {
  SetRoom(SuperteamSkyholmRoom::RoomName, nullptr);
  _room = GetSkyholmRoom<SuperteamSkyholmRoom>();
  SetupTopBar();
  if (!_room) return;
  _room->SpawnDefault();
  Shown().SuperteamManager().UpdateLocalCopy();
  SetShown(heroList, IsMine());
  renameSign->SetActive(IsMine());
  PlayerInspect->SetActive(!IsMine());
  if (!IsMine()) ShowInspectedPlayer();
  Setup();
}

void SuperteamUI2Controller::SetupTopBar() {
  const std::string title =
      IsMine() ? T("tf_teamassembly") : T("tf_teamassembly_inspect", {{"name", Shown().ProfileData().Name}});
  _topBar = UITopBarHub::Show(
      *this,
      {.name = title, .includeNativeShare = true, .onBack = {this, &SuperteamUI2Controller::OnBackClicked}});
  if (!_topBar) return;
  _topBar->hideInfo();
  _topBar->OnHomePreFunction = [] { ShowMineAgain(); };
}

void SuperteamUI2Controller::ShowInspectedPlayer() {
  const ProfileData& player = Shown().ProfileData();
  PlayerName->SetText(TextBlock::StripMarkup(player.Name));
  // Players who are only known from a battle have no level.
  PlayerLevel->SetText(
      player.Level > 0 ? T("tf_herolevel_levelbar", {{"value", Culture::Format(player.Level)}}) : "");
  TrophiesCount->SetText(Culture::Format(player.GetCurrencyRaw(Currency::VictoryPoints)));
  const auto trophies =
      static_cast<int32_t>(std::min<int64_t>(player.GetCurrencyRaw(Currency::VictoryPoints), INT32_MAX));
  const auto* other = dynamic_cast<const RemoteProfile*>(&Shown());
  const auto league = App().GetProgressionDataManager().ArenaLadderData().GetLadderEntry(
      trophies, other ? other->GetArenaRank() : 0);
  SetShown(LeagueIcon, league != nullptr);
  if (league) LeagueIcon->SetSpriteName(league->Icon);
  AllianceName->SetText("");
  const auto showAlliance = [this](const AllianceInfoData& alliance) {
    AllianceName->SetText(alliance.name);
    if (alliance.emblem) Helpers::CreateEmblemUIElement(*AllianceIcon, *alliance.emblem);
  };
  _heard.On(App().GetEventManager(), AllianceController::OnGetUserAllianceInfo, {this, showAlliance});
  if (!Shown().GetID().empty()) App().GetAllianceController().GetUserAllianceInfo(Shown().GetID());
}

void SuperteamUI2Controller::Setup() {
  _superteamIndex = IsMine() ? Player().SuperteamManager().GetLastUsedOrFirstValidSuperteam(
                                   Player().CharacterManager().OwnedCharacters())
                             : App().GetHeroLibraryUIController().CurrentTeamInspecting;
  const int32_t total = Shown().SuperteamManager().TeamsTotal();
  teamButtons->Setup(IsMine() || total > 1 ? total : 0, {this, &SuperteamUI2Controller::OnTeamClicked});
  for (int32_t i = 0; i < std::ssize(bondButtons); ++i)
    bondButtons[i]->onClick.Set({this, [this, i] { OnBondClicked(i); }});
  HeroesButton->SetActive(!IsMine() && total > 1);
  buttonLeft->SetActive(total > 1);
  buttonRight->SetActive(total > 1);
  statsPanel->SetActive(_statsVisible);

  _superteamIndex = NormalizeSuperteamIndex(Shown(), _superteamIndex);
  PopulatePickerGrid();
  UpdateSuperTeam();
}

void SuperteamUI2Controller::OnBackClicked() {
  ShowMineAgain();
  Screens::Leave(PanelId);
}

void SuperteamUI2Controller::OnExit(int32_t direction) {
  if (!OstrelApp::Instance()) return;
  _textEntryWrapper.reset();  // keeps the name as far as it was typed
  RunExitTasks();
  BaseRoomUIController::OnExit(direction);
  TrackingManager::Current().SuperteamUIControllerDeActive();
  if (IsMine() && Player().Ready) Player().SuperteamManager().UpdateSuperteams();
}

void SuperteamUI2Controller::OnFrame() {
  changingTeam = false;
  if (!_textEntryWrapper) return;
  _textEntryWrapper->Update();
  if (!_textEntryWrapper->IsFinished()) return;
  _textEntryWrapper.reset();
  UpdateTeamPower();
}

// --- choosing a team

void SuperteamUI2Controller::OnTeamClicked(int32_t teamNum) {
  if (teamNum >= Shown().SuperteamManager().TeamsTotal() || teamNum == _superteamIndex) return;
  SwitchTeam(teamNum);
}

void SuperteamUI2Controller::SwitchTeam(int32_t index) {
  if (std::ranges::any_of(exitTasks, &Action<>::operator bool)) return;
  _textEntryWrapper.reset();  // the name that is being typed belongs to the old team
  _superteamIndex = NormalizeSuperteamIndex(Shown(), index);
  App().GetHeroLibraryUIController().CurrentTeamInspecting = _superteamIndex;
  UpdateSuperTeam();
  App().GetEventManager().TriggerEvent(VersusUIController::UpdateCurrentSuperteamIndexEvent, _superteamIndex);
}

void SuperteamUI2Controller::UpdateSuperTeam() {
  teamButtons->Select(_superteamIndex);
  if (IsMine()) heroList->Refresh();
  // If the list does not scroll, cards can be dragged in every direction.
  const auto pickedUp = heroList->CanScroll() ? DragRestriction::Vertical : DragRestriction::None;
  for (const auto& card : heroList->ShownCards())
    card->Owner().Get<SuperteamDragDropHero>()->restriction = pickedUp;
  UpdateSuperteamDisplay();
}

// --- the other heroes

void SuperteamUI2Controller::PopulatePickerGrid() {
  if (!IsMine()) return;
  heroList->isTaken = {this, [this](const HeroPickerItemController& card) {
                         return Player().SuperteamManager().IsCharacterInSuperteam(card.CharacterID(),
                                                                                   _superteamIndex);
                       }};
  SuperteamInstance::Characters heroes = Player().CharacterManager().OwnedCharacters();
  std::erase_if(heroes, [](const auto& hero) { return !hero->IsUnlocked(); });
  std::ranges::sort(heroes,
                    [](const auto& one, const auto& other) { return HeroList::ComesBefore(*one, *other); });
  const bool takesTaps = Player().ProfileData().HasSeen(FTUESeenFlags::FTUEEnd);
  heroList->Clear();
  for (const auto& hero : heroes) {
    const Ref<HeroPickerItemController> card = heroList->Add(*hero);
    card->Owner().Add<SuperteamDragDropHero>();
    if (!takesTaps) continue;
    card->SetTapActions({this, [this, id = hero->ID()] { OnAddHeroToSuperTeam(id); }},
                        {this, [this, id = hero->ID()] {
                           if (!heroList->IsScrolling()) OpenHero(id);
                         }});
  }
}

// --- the places of the team

void SuperteamUI2Controller::UpdateSuperteamDisplay() {
  const auto team = Shown().SuperteamManager().GetSuperteamInstanceByIndex(_superteamIndex);
  UpdateTeamPower();
  UpdateBondButtons();
  if (team) _room->SpawnSuperteam(*team);

  const Slots slots = SlotsOf(Shown(), _superteamIndex);
  for (; heroNames.size() > slots.size(); heroNames.pop_back()) Object::Destroy(&heroNames.back()->Owner());
  for (int32_t slot = 0; slot < std::ssize(heroNames); ++slot) {
    heroNames[slot]->SetCharacter(slots.at(slot) ? slots[slot]->ID() : "", slot,
                                  {this, &SuperteamUI2Controller::OnRemoveHeroFromSuperTeam},
                                  {this, &SuperteamUI2Controller::OpenHero});
    const bool hasNeighbor = slot + 1 < std::ssize(heroNames) && slots[slot] && slots[slot + 1];
    heroNames[slot]->ShowDividerTo(hasNeighbor ? heroNames[slot + 1] : nullptr);
  }
}

void SuperteamUI2Controller::UpdateTeamPower() {
  if (_textEntryWrapper) return;  // a name is being typed there
  // The name is filled in last. If it contains a number in braces, that must stay as it is.
  teamPowerLabel->SetText(
      T("tf_versus_exp", {{"2", Culture::Format(PowerOf(SlotsOf(Shown(), _superteamIndex)))},
                          {"1", TextBlock::StripMarkup(NameOf(Shown(), _superteamIndex))}}));
}

void SuperteamUI2Controller::UpdateBondButtons() {
  const auto pairs = App().GetBondManager().GetPairs(SlotsOf(Shown(), _superteamIndex));
  for (size_t i = 0; i < bondButtons.size(); ++i) {
    SetShown(bondButtons[i], i < pairs.size());
    if (i >= pairs.size()) continue;
    const std::optional<Bond>& bond = pairs[i].bond;
    bondButtons[i]->Owner().GetInTree<MoveIcon>()->Show(IconOf(bond), bond && bond->IsActive);
  }
}

// --- changes

// Does not work before the end of the tutorial. Until then, the cards below cannot be tapped, so a hero who
// was removed by a tap could not be added again by one.
bool SuperteamUI2Controller::MayEditByTap() {
  return IsMine() && Player().ProfileData().HasSeen(FTUESeenFlags::FTUEEnd) &&
         !std::exchange(changingTeam, true);
}

void SuperteamUI2Controller::OnAddHeroToSuperTeam(const std::string& characterID) {
  if (!MayEditByTap()) return;
  RunExitTasks();
  if (Player().SuperteamManager().IsCharacterInSuperteam(characterID, _superteamIndex)) return;
  const int32_t slot = FirstFreeSlot(SlotsOf(Player(), _superteamIndex));
  if (slot < 0) return SayThatItIsFull();
  AddHero(_superteamIndex, slot, characterID);
  OnTeamEdited();
}

void SuperteamUI2Controller::OnRemoveHeroFromSuperTeam(const std::string& characterID) {
  if (!IsMine()) return OpenHero(characterID);
  if (!MayEditByTap()) return;
  RunExitTasks();
  if (!Player().SuperteamManager().IsCharacterInSuperteam(characterID, _superteamIndex)) return;
  RemoveHero(_superteamIndex, characterID);
  OnTeamEdited();
}

void SuperteamUI2Controller::OnDragStarted(Action<> exitTask) {
  exitTasks.push_back(std::move(exitTask));
}

void SuperteamUI2Controller::RunExitTasks() {
  for (const Action<>& task : std::exchange(exitTasks, {})) task();
}

void SuperteamUI2Controller::OnDropHeroOn(const std::string& characterID, const Ref<Object>& surface) {
  if (!IsMine()) return;
  RunExitTasks();
  const auto team = Player().SuperteamManager().GetSuperteamInstanceByIndex(_superteamIndex);
  if (!team || characterID.empty()) return;
  const auto target = std::ranges::find_if(
      heroNames, [&](const auto& card) { return surface && &card->DragTarget()->Owner() == surface; });
  const auto slot = static_cast<int32_t>(target - heroNames.begin());
  const int32_t place = team->GetIndexForCharacter(characterID);
  if (target != heroNames.end() && slot != place) {
    AddHero(_superteamIndex, slot, characterID);
  } else if (place >= 0) {
    RemoveHero(_superteamIndex, characterID);
  } else {
    return;
  }
  OnTeamEdited();
}

void SuperteamUI2Controller::OnTeamEdited() {
  App().GetEventManager().TriggerEvent(VersusUIController::UpdateSuperteamCharacterEvent);
  UpdateSuperTeam();
}

// --- the team's name

void SuperteamUI2Controller::OnTeamNameClicked() {
  if (!IsMine() || _textEntryWrapper) return;
  _textEntryWrapper.emplace(*teamPowerLabel,
                            Action<const std::string&>(this, &SuperteamUI2Controller::OnSuperteamRename),
                            true, App().GetGlobalConfig().maxProfileNameLength);
}

void SuperteamUI2Controller::OnSuperteamRename(const std::string& name) {
  if (!Culture::IsBlank(name)) Player().SuperteamManager().ChangeSuperteamName(_superteamIndex, name);
}

// --- other screens

void SuperteamUI2Controller::OnBondClicked(int32_t index) {
  BondPopupHub::Show(_superteamIndex, index);
}

void SuperteamUI2Controller::OnTeamSynergyClicked() {
  TeamSynergyPopupHub::Show(_superteamIndex);
}

void SuperteamUI2Controller::OnStatsClick() {
  _statsVisible = !_statsVisible;
  statsPanel->SetActive(_statsVisible);
}

void SuperteamUI2Controller::OnHeroesClicked() {
  HeroLibraryHub::Show(App().GetHeroLibraryUIController().InspectedProfile());
}

// On the page of a hero from this team, the arrows stay within the team.
void SuperteamUI2Controller::OpenHero(const std::string& characterID) {
  const bool inTeam = Shown().SuperteamManager().IsCharacterInSuperteam(characterID, _superteamIndex);
  App().GetHeroLibraryUIController().CurrentTeamInspecting = _superteamIndex;
  UIHeroProfileHub::Show(characterID, false, inTeam);
}
