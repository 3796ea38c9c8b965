#include "game/hub/screen/SkyholmUIController.h"

#include "engine/base/Utf8.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "game/alliance/chat/ChatManager.h"
#include "game/alliance/chat/ChatTickerHub.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/ServerTime.h"
#include "game/cellar/TimeHelpers.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/events/EventSeenTracking.h"
#include "game/events/EventUtils.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/hub/SkyholmState.h"
#include "game/inbox/letters/InboxManager.h"
#include "game/missions/MissionManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SkyholmInfo.h"
#include "game/render/vfx/VFXBase.h"
#include "game/store/StoreManagerV2.h"
#include "game/system/services/KTPlayManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

namespace {

const Json::Registered<SkyholmUIController> registered;

std::string Shortened(const std::string& name) {
  constexpr size_t longest = 14;
  const std::vector<size_t> letters = LetterBounds(name);
  return letters.size() <= longest + 1 ? name : name.substr(0, letters[longest]) + "...";
}

bool IsNewcomer(const OstrelApp& app) {
  return app.GetGlobalConfig().enableFTUE && !app.GetFTUEManager().IsFTUEComplete();
}

}  // namespace

void SkyholmUIController::Describe(Type<SkyholmUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(SkyholmUIController, usernameLabel, userLevelLabel, userLevelProgress,
              userLevelProgressPercentage, topBarHub, storeLabel, missionLabel, heroesLabel, teamsLabel,
              socialLabel, allianceLabel, missionRoomButton, allianceRoomButton, inboxButton, chatButton,
              optionsButton, pvpTop100Button, pvpTop100TimerLabel, specialOfferButton, specialOfferTimerLabel,
              ContainerButtons, Grids, heroesBadge, missionsBadge, chatTickerHub, ktplayButton, pvpLeagueIcon,
              userRenameIcon, userNameInput, leaderboardButton, allianceMissionsButton);
  DescribeActions(type);
}

Ref<SkyholmUIController> SkyholmUIController::GetActive() {
  return As<SkyholmUIController>(Current());
}

// --- opening and closing

void SkyholmUIController::OnEnter(int32_t, const std::any&) {
  _updateTask = App().AddTask({this, &SkyholmUIController::Refresh}, 1, true);
  Refresh();
  Listen();
  App().GetInboxManager().MarkDirty();

  SetVisibility(true);
  if (const Ref<SkyholmState> hub = SkyholmState::Current()) hub->UnzoomFromTarget();
  App().GetProfile().GetSkyholmInfo();
  const auto topBar = std::make_shared<UITopBarHub::UITopBarParams>();
  topBar->currencies = {"Tempus", "HeroPoints", "PvP", "Energy", "Stamina"};
  topBarHub->InvokeOnEnter(1, topBar);
  SetupChat();
  SetCaptions();
  ForgetPastEvents();
  App().GetEventManager().QueueEvent(SkyholmUICreatedEvent);
  UpdateName();
  CheckKTPlayAvailability();
  HideWhatIsNeverShown();
  MakeRoomForRoundCorners();
}

void SkyholmUIController::OnExit(int32_t) {
  TeardownBadges();
  chatTickerHub->Teardown();
  if (const Ref<VFXBase> effect = std::exchange(_cardRoomVFXInstance, nullptr)) effect->EndEffect();
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  app->GetEventManager().TriggerEvent(SkyholmUIRemovedEvent);
  _heard.End();
  app->CancelTask(std::exchange(_updateTask, -1));
}

void SkyholmUIController::Listen() {
  EventManager& events = App().GetEventManager();
  _heard.On(events, Profile::ProfileLoadedEventName, {this, &SkyholmUIController::OnPlayerChanged});
  _heard.On(events, Profile::CurrencyChangedEventName, {this, &SkyholmUIController::OnPlayerChanged});
  _heard.On(events, InboxManager::MessageDataRefreshedEvent,
            {this, &SkyholmUIController::ShowLeagueRewardNotice});
  _heard.On(events, SkyholmInfo::Received, {this, &SkyholmUIController::SetupChat});
  _heard.On(events, KTPlayManager::SdkAvailabilityChanged,
            {this, &SkyholmUIController::CheckKTPlayAvailability});
  _heard.On(events, KTPlayManager::LoggedInStatusChanged,
            {this, &SkyholmUIController::CheckKTPlayAvailability});
  const auto resumed = [this] {
    if (_performingSocialAuth) App().Relaunch();
  };
  _heard.On(events, OstrelApp::ApplicationResumeEventName, {this, resumed});
  // While one cutscene fades out, the next may have begun.
  const auto sceneEnded = [this] { SetSceneOn(App().GetCutsceneManager().CurrentCutscene()); };
  _heard.On(events, CutsceneUIController::EVENT_CUTSCENE_STARTED, {this, [this] { SetSceneOn(true); }});
  _heard.On(events, CutsceneUIController::EVENT_CUTSCENE_ENDED, {this, sceneEnded});
}

void SkyholmUIController::OnPlayerChanged() {
  UpdateCurrencies();
  if (!_isSceneOn) SetVisibility(true);
}

void SkyholmUIController::SetSceneOn(bool isOn) {
  _isSceneOn = isOn;
  SetButtonsVisible(!isOn);
  UpdateSpecialOfferButton();
}

void SkyholmUIController::OnFrame() {
  MakeRoomForRoundCorners();
  if (IsEntered() && std::exchange(App().GetProfile().PlayerMaxLevelFlag, false)) ShowMaximumLevelNotice();
}

void SkyholmUIController::Refresh() {
  UpdateCurrencies();
  UpdateName();
  UpdatePvPTop100Button();
  UpdateSpecialOfferButton();
}

void SkyholmUIController::SetCaptions() {
  const std::pair<Ref<Label>, const char*> captions[] = {
      {storeLabel, "tf_storeButton"},   {missionLabel, "tf_missionsButton"},
      {heroesLabel, "tf_heroesButton"}, {teamsLabel, "tf_teamsButton"},
      {socialLabel, "tf_socialButton"}, {allianceLabel, "tf_allianceButton"}};
  for (const auto& [label, id] : captions) label->SetText(T(id));
}

// Runs again when the server has told whether the player is in an alliance.
void SkyholmUIController::SetupChat() {
  const bool hasChat = App().GetProfile().ChatManager().IsChatProfileEnable();
  SetShown(chatButton, hasChat);
  if (hasChat) chatTickerHub->Setup(ChatGroup::Alliance);
  RepositionGrids();
}

void SkyholmUIController::HideWhatIsNeverShown() {
  SetShown(pvpLeagueIcon, false);
  SetShown(leaderboardButton, false);
  if (userRenameIcon) userRenameIcon->SetEnabled(false);
  if (userNameInput) userNameInput->SetEnabled(false);
}

void SkyholmUIController::ForgetPastEvents() {
  constexpr std::pair<CampaignType, CampaignSubType> kinds[] = {
      {CampaignType::PvP, CampaignSubType::PvP},
      {CampaignType::LiveEvent, CampaignSubType::None},
      {CampaignType::LiveEvent, CampaignSubType::CharacterEvent},
      {CampaignType::LiveEvent, CampaignSubType::LegendaryEvent}};
  EventScheduleManager& schedule = App().GetCampaignManager().ScheduleManager();
  for (const auto& [type, subType] : kinds) {
    const auto events = schedule.GetCachedSortedScheduledEvents(EventUtils::CacheIdForCampaign(subType, type),
                                                                ServerTime::Now, type, subType);
    EventSeenTracking::GarbageCollectSeenData(App().GetOptionsManager(), ServerTime::Now, events, subType);
  }
}

// Runs again in case the window has changed its shape.
void SkyholmUIController::MakeRoomForRoundCorners() {
  const bool isWide = AspectRatio::OfWindow() == AspectRatio::Ratio::r_20_9;
  if (std::exchange(_hasRoomForCorners, isWide) == isWide) return;
  const Vec3 inwards(isWide ? 40 : -40, 0, 0);
  Object &left = Grids.at(0)->Owner(), &right = Grids.at(1)->Owner();
  left.SetLocalPosition(left.LocalPosition() + inwards);
  right.SetLocalPosition(right.LocalPosition() - inwards);
}

// --- the player

void SkyholmUIController::UpdateName() {
  usernameLabel->SetText(Shortened(App().GetProfile().ProfileData().Name));
}

void SkyholmUIController::UpdateCurrencies() {
  if (!App().GetProfile().IsLoaded()) return;
  const ProfileData& player = App().GetProfile().ProfileData();
  userLevelLabel->SetText(T("tf_simple_level_only_pattern", {{"1", std::to_string(player.Level)}}));

  const HeroLevelCostData& levels = App().GetProgressionDataManager().HeroLevelCostData();
  const auto level = levels.GetPlayerLevelData(player.Level);
  if (!level) return;
  const int64_t total = player.XP + level->PlayerTotalXP;
  if (std::exchange(_lastUserXP, total) == total) return;

  if (player.Level == levels.HeroMaxLevel() || level->PlayerXPtoLevel <= 0) {
    userLevelProgressPercentage->SetText(T("tf_max"));
    userLevelProgress->SetValue(1);
    return;
  }
  const float ratio = static_cast<float>(player.XP) / static_cast<float>(level->PlayerXPtoLevel);
  const int32_t percent = player.XP < level->PlayerXPtoLevel ? FloorToInt(ratio * 100) : 99;
  userLevelProgressPercentage->SetText(std::to_string(percent) + "%");
  userLevelProgress->SetValue(ratio);
}

// --- which buttons there are

void SkyholmUIController::SetVisibility(bool visible, const Action<>& callback) {
  visible ? SetupBadges() : TeardownBadges();
  SetButtonsVisible(visible);
  callback();
}

void SkyholmUIController::SetButtonsVisible(bool visible) {
  for (const Ref<Object>& container : ContainerButtons) {
    if (container) container->SetActive(visible);
  }
  SetShown(missionRoomButton, visible);
  SetShown(allianceRoomButton, visible);
  SetShown(allianceMissionsButton, visible);
  SetShown(optionsButton, visible);
  SetShown(inboxButton, visible);
  if (!IsEntered()) return RepositionGrids();
  const bool isNewcomer = IsNewcomer(App());
  if (isNewcomer) {
    for (const Ref<Component>& button : std::initializer_list<Ref<Component>>{
             missionRoomButton, allianceRoomButton, allianceMissionsButton, leaderboardButton, inboxButton})
      SetShown(button, false);
  }
  SetPvPTop100ButtonVisible(visible && !isNewcomer);
  if (!visible) return;
  if (!isNewcomer) UpdatePvPTop100Button();
  if (App().GetUIManager().PeekAtStackPanel(0) != PanelId) return;
  if (const Ref<SkyholmState> hub = SkyholmState::Current(); hub && hub->IsShowingRoom()) return;
  App().GetFTUEManager().TriggerEvent("Skyholm");
  if (isNewcomer && App().GetFTUEManager().IsFTUEComplete()) SetButtonsVisible(true);  // the tutorial is over
}

void SkyholmUIController::RepositionGrids() {
  for (const Ref<Grid>& grid : Grids) {
    if (grid) grid->Reposition();
  }
}

// Of the open tournaments, the one that ends first.
std::optional<ScheduledEvent> SkyholmUIController::GetFirstPvpSchedule() const {
  if (!App().GetProfile().ProfileData().IsRoomUnlocked("MapTerminalRoom")) return std::nullopt;
  std::vector<ScheduledEvent> events = App().GetCampaignManager().ScheduleManager().GetScheduledEvents(
      ServerTime::Now, CampaignType::PvP, CampaignSubType::PvP);
  std::erase_if(events, [](const ScheduledEvent& event) { return !event.IsEventOpen(ServerTime::Now); });
  if (events.empty()) return std::nullopt;
  return std::ranges::min(events, {}, &ScheduledEvent::EndTime);
}

void SkyholmUIController::SetPvPTop100ButtonVisible(bool visible) {
  if (visible) _firstEventScheduleInfo = GetFirstPvpSchedule();
  SetShown(pvpTop100Button, visible && _firstEventScheduleInfo);
  RepositionGrids();
}

void SkyholmUIController::UpdatePvPTop100Button() {
  if (_firstEventScheduleInfo && _firstEventScheduleInfo->BelongsToPast(ServerTime::Now)) {
    SetPvPTop100ButtonVisible(pvpTop100Button->Owner().ActiveSelf());
  }
  if (!_firstEventScheduleInfo) return pvpTop100TimerLabel->SetText("");
  const int64_t remaining = _firstEventScheduleInfo->GetTimeRemainingForCurrentState(ServerTime::Now);
  pvpTop100TimerLabel->SetText(DurationText(remaining));
}

void SkyholmUIController::UpdateSpecialOfferButton() {
  const std::vector<SpecialOffer> offers = App().GetStoreManagerV2().GetActiveSpecialOffers();
  const int64_t remaining = offers.empty() ? -1 : offers.front().expireTimestamp - ServerTime::Now;
  SetShown(specialOfferButton, remaining >= 0 && !_isSceneOn && !IsNewcomer(App()));
  specialOfferTimerLabel->SetText(remaining >= 0 ? DurationText(remaining) : "");
}

void SkyholmUIController::CheckKTPlayAvailability() {
  SetShown(ktplayButton, App().GetKTPlayManager().KTPlayAvailable());
  RepositionGrids();
}

// --- badges

// Only the badges for missions and heroes need data from the hub. All others find theirs by themselves.
BadgeContext SkyholmUIController::ContextOf(const BadgeBehaviour& badge) const {
  Profile& profile = App().GetProfile();
  if (&badge == missionsBadge.Get()) {
    return std::make_shared<MissionListBadgeContext>(
        [&profile] { return profile.MissionManager().Missions(); });
  }
  if (&badge != heroesBadge.Get()) return nullptr;
  const CharacterManager& characters = profile.CharacterManager();
  CharacterListBadgeContext::Characters heroes = characters.OwnedCharacters();
  for (const std::string& id : App().GetCharacterAttributeIndex().GetOwnableCharacterProtoIDs()) {
    if (!characters.OwnsCharacter(id) && App().GetHeroRankUpController().CanUnlockCharacter(id, profile))
      heroes.push_back(characters.GetCharacterByProtoId(id));
  }
  return std::make_shared<CharacterListBadgeContext>(std::move(heroes));
}

void SkyholmUIController::SetupBadges() {
  if (!IsEntered() || std::exchange(_badgesSetup, true)) return;
  for (const Ref<BadgeBehaviour>& badge : Owner().GetAllInTree<BadgeBehaviour>(true))
    badge->Setup(ContextOf(*badge));
}

void SkyholmUIController::TeardownBadges() {
  if (!std::exchange(_badgesSetup, false)) return;
  for (const Ref<BadgeBehaviour>& badge : Owner().GetAllInTree<BadgeBehaviour>(true)) badge->Teardown();
}
