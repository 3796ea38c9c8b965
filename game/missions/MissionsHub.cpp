#include "game/missions/MissionsHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/missions/MissionsDailiesExplanationHub.h"
#include "game/missions/MissionsItemHub.h"
#include "game/missions/MissionsUC.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"
#include "game/system/services/AndroidAchievementManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

namespace {

const Json::Registered<MissionsHub> registered;

using enum MissionsHub::MissionTabType;

// If no tab was asked for, they are tried in this order.
constexpr std::pair<MissionsHub::MissionTabType, std::string_view> typesToCategory[] = {
    {Achievements, "Achievement"}, {DailyMissions, "Daily"}, {StoryMissions, "Story"}};

std::string_view CategoryOf(MissionsHub::MissionTabType tab) {
  return std::ranges::find(typesToCategory, tab, [](const auto& entry) { return entry.first; })->second;
}

// An unknown name stands for the daily missions.
MissionsHub::MissionTabType TabOf(const std::string& name) {
  try {
    return Json::EnumFromName<MissionsHub::MissionTabType>(name);
  } catch (const std::invalid_argument& problem) {
    LoggingManager::LogWarning("No MissionTabType found for : " + name + " " + problem.what());
    return DailyMissions;
  }
}

void Tell(const char* title, const char* text) {
  Helpers::QueueBasicPopup(T(title), T(text), T("tf_okay"));
}

}  // namespace

void MissionsHub::MissionsTab::Describe(Type<MissionsTab>& type) {
  JSON_FIELDS(MissionsTab, tabType, button, enabledButton, disabledButton, emptyListLocKey);
}

void MissionsHub::Describe(Type<MissionsHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MissionsHub, tabs, missionItems, templateHub, scrollView, emptyListLabel, dailyTimeLeftLabel,
              androidAchievementsButton, missionsInfoButton, dailyBadge, storyBadge);
  type.Operation("OnAndroidAchivementsButtonClicked", &MissionsHub::OnAndroidAchivementsButtonClicked);
  type.Operation("InformationButtonClicked", &MissionsHub::InformationButtonClicked);
}

// --- opening and closing

void MissionsHub::OnEnter(int32_t, const std::any& param) {
  UITopBarHub::Show(*this, {.name = T("tf_mappve_storymission"), .onBack = {this, &MissionsHub::OnBack}});
  SetupTabs();
  const std::string* tab = Parameter::Read<std::string>(param);
  SelectTab(!IsFirstInstantiation() ? App().GetMissionsController().lastTab : tab ? *tab : "");
  UpdateTimeLeft();
  _newDay.Ask(Moment::EndOfDay(), {this, &MissionsHub::AskForNewDay});
  Listen();
  SetupBadges();
  ExplainDailies();
}

void MissionsHub::OnExit(int32_t) {
  _newDay.Cancel();
  dailyBadge->Teardown();
  storyBadge->Teardown();
}

void MissionsHub::OnBack() {
  App().GetEventManager().QueueEvent(MissionsUC::HideMissionsEventName);
}

void MissionsHub::Listen() {
  EventManager& events = App().GetEventManager();
  _heard.On(events, SelectTabEventName, {this, &MissionsHub::SelectTab});
  _heard.On(events, MissionsUC::UpdateMissionsEventName,
            {this, [this] { SelectTab(std::string(Json::NameOf(_currentTab))); }});
  _heard.On(events, MissionsUC::DailyMissionCollectedName,
            {this, &MissionsHub::TryDisplayDailyMissionTierPopup});
  _heard.On(events, MissionsUC::DailyMissionTimerEventName, {this, &MissionsHub::UpdateTimeLeft});
  _heard.On(events, Profile::ProfileLoadedEventName, {this, &MissionsHub::OnProfileLoaded});
}

void MissionsHub::SetupBadges() {
  const auto missions = [profile = &App().GetProfile()] { return profile->MissionManager().Missions(); };
  for (const Ref<BadgeBehaviour>& badge : {dailyBadge, storyBadge})
    badge->Setup(std::make_shared<MissionListBadgeContext>(missions));
}

void MissionsHub::ExplainDailies() {
  OptionsManager& options = App().GetOptionsManager();
  if (options.GetBoolSlow(MissionsUC::HasSeenDailyExplanationFlag, false)) return OfferToTutorial();
  MissionsDailiesExplanationHub::Show(PopupImportance::Action, "", {this, &MissionsHub::OfferToTutorial});
  options.SetBoolSlow(MissionsUC::HasSeenDailyExplanationFlag, true);
}

// The tutorial leads to a mission here. If the player has already collected it, that lesson is over.
void MissionsHub::OfferToTutorial() {
  if (!IsEntered() || !App().GetGlobalConfig().enableFTUE) return;
  const std::string& mission = KnownIds::Current().storyMission;
  if (!App().GetProfile().MissionManager().GetMissionByProtoID(mission)) {
    App().GetProfile().ProfileData().TryMarkAsSeen(FTUESeenFlags::FTUEExtraZelbruntStarted);
    App().GetProfile().ProfileData().TryMarkAsSeen(FTUESeenFlags::FTUEExtraZelbruntEnded);
    return;
  }
  App().GetFTUEManager().TriggerEvent(_currentTab == StoryMissions
                                          ? FTUESeenFlags::FTUEExtraZelbruntCollect
                                          : FTUESeenFlags::FTUEExtraZelbruntStoryMission);
}

// --- tabs

void MissionsHub::SetupTabs() {
  for (const MissionsTab& tab : tabs) {
    const auto select = [this, name = std::string(Json::NameOf(tab.tabType))] {
      App().GetEventManager().TriggerEvent(SelectTabEventName, name);
    };
    tab.button->onClick.Set({this, select});
  }
}

void MissionsHub::SelectTab(const std::string& tabName) {
  _currentTab = tabName.empty() ? TabToBeginWith() : TabOf(tabName);
  App().GetMissionsController().lastTab = Json::NameOf(_currentTab);
  for (const Ref<Widget>& ofToday : {Ref<Widget>(missionsInfoButton), Ref<Widget>(dailyTimeLeftLabel)})
    ofToday->Owner().SetActive(_currentTab == DailyMissions);
  for (const MissionsTab& tab : tabs) {
    const bool isChosen = tab.tabType == _currentTab;
    tab.button->isClickEnabled = !isChosen;
    tab.enabledButton->Owner().SetActive(isChosen);
    if (tab.tabType == DailyMissions) UpdateDailyTab(tab);
  }
  if (_currentTab == DailyMissions)
    App().GetFTUEManager().TriggerEvent(FTUETrigger::LegendaryDailyMissionsTrigger);
  DrawItems();
}

MissionsHub::MissionTabType MissionsHub::TabToBeginWith() const {
  for (const auto& [tab, category] : typesToCategory) {
    if (App().GetMissionsController().HasACompletedMissionInCategory(category)) return tab;
  }
  return DailyMissions;
}

// After the first tier, the tab gets the look for legends.
void MissionsHub::UpdateDailyTab(const MissionsTab& tab) {
  const bool isLegendary = App().GetProfile().MissionManager().IsMissionTierCompleted(1);
  tab.enabledButton->SetSpriteName(isLegendary ? "tab_dailymission_legend" : "store_tab_selected_001");
  tab.disabledButton->SetSpriteName(isLegendary ? "tab_dailymission_legend_unselected"
                                                : "store_tab_unselected_001");
}

// --- the list

void MissionsHub::DrawItems() {
  ClearItems();
  const std::string_view category = CategoryOf(_currentTab);
  const MissionManager& held = App().GetProfile().MissionManager();
  const MissionsUC::Missions missions = App().GetMissionsController().GetMissions(category);
  SetupEmptyState(missions.empty());
  for (const MissionManager::Mission& mission : missions) {
    const std::string& before =
        mission->GetPrototype(App().GetProtoDB())->CompletedMissionProtoIDForVisibility;
    if (before.empty() || held.IsMissionCompleted(before)) AddItem(mission->ProtoID, false);
  }
  if (_currentTab == DailyMissions) {
    for (const std::string& id : held.CompletedMissions()) {
      const auto design = App().GetProtoDB().GetPrototype<MissionPrototype>(id);
      if (design->Category == category && design->IsEnabled >= 1) AddItem(id, true);
    }
  }
  missionItems->order = ChildOrder::Custom;
  missionItems->before = [](const Object& a, const Object& b) {
    return a.Get<MissionsItemHub>()->ComesBefore(*b.Get<MissionsItemHub>());
  };
  missionItems->Reposition();
  scrollView->ShowStart();
}

void MissionsHub::ClearItems() {
  while (missionItems->Owner().ChildCount() > 0) Object::Destroy(&missionItems->Owner().Child(0));
}

void MissionsHub::SetupEmptyState(bool isEmpty) {
  androidAchievementsButton->SetActive(isEmpty && _currentTab == Achievements);
  emptyListLabel->Owner().SetActive(isEmpty && _currentTab == StoryMissions);
  for (const MissionsTab& tab : tabs) {
    if (tab.tabType == _currentTab && !tab.emptyListLocKey.empty())
      emptyListLabel->SetText(T(tab.emptyListLocKey));
  }
}

void MissionsHub::AddItem(const std::string& missionProtoID, bool completedMission) {
  const Ref<Object> item = Object::Copy(templateHub->Owner(), &missionItems->Owner());
  item->ResetLocalPlace();
  item->SetName(missionProtoID);
  item->SetActive(true);
  item->Get<MissionsItemHub>()->Setup(App(), missionProtoID, completedMission);
}

// --- the day, and its explanation

// A new day has new missions.
void MissionsHub::AskForNewDay() {
  _waitsForNewDay = true;
  App().GetProfile().GetSkyholmInfo();
}

void MissionsHub::OnProfileLoaded() {
  if (!std::exchange(_waitsForNewDay, false)) return;
  DrawItems();
  _newDay.Ask(Moment::EndOfDay(), {this, &MissionsHub::AskForNewDay});
}

void MissionsHub::UpdateTimeLeft() {
  dailyTimeLeftLabel->SetText(App().GetMissionsController().DailyTimeLeftText());
}

void MissionsHub::TryDisplayDailyMissionTierPopup(const std::shared_ptr<const MissionPrototype>& collected) {
  if (!collected || collected->Category != CategoryOf(DailyMissions)) return;
  if (!App().GetProfile().MissionManager().IsMissionTierCompleted(collected->Tier)) return;
  if (App().GetMissionsController().GetMissions(CategoryOf(DailyMissions)).empty()) return;
  Tell("tf_legendary_missions_rollover_title", "tf_legendary_missions_rollover_desc");
}

void MissionsHub::InformationButtonClicked() {
  Tell("tf_legendary_missions_info_title", "tf_legendary_missions_info_desc");
}

void MissionsHub::OnAndroidAchivementsButtonClicked() {
  if (App().GetNetworkManager().Social().IsSocialPlatformAuthenticated()) {
    App().GetAndroidAchievementManager().ShowAchievementUI();
  } else {
    App().GetNetworkManager().Social().ReLaunchWithSocialAuth();
  }
}
