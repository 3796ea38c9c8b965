#include "game/hub/SkyholmUIController.h"

#include "engine/objects/World.h"
#include "engine/toolkit/Tweens.h"
#include "game/app/OstrelApp.h"
#include "game/app/SystemPopups.h"
#include "game/app/services/LocalizationManager.h"
#include "game/common/AspectRatio.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"

namespace {

constexpr size_t longestName = 14;
constexpr float noticeFade = 0.2f, noticeTime = 2.5f;
constexpr float wideScreenShift = 40;

const Json::Registered<SkyholmUIController> registered;

// 12345 as "12,345".
std::string Grouped(int64_t number) {
  const std::string digits = std::to_string(number);
  std::string text;
  for (size_t i = 0; i < digits.size(); ++i) {
    if (i > 0 && (digits.size() - i) % 3 == 0) text += ',';
    text += digits[i];
  }
  return text;
}

}  // namespace

void SkyholmUIController::Describe(Type<SkyholmUIController>& type) {
  type.Base<UIElement>();
  type.Field("usernameLabel", &SkyholmUIController::usernameLabel);
  type.Field("userLevelLabel", &SkyholmUIController::userLevelLabel);
  type.Field("userLevelProgress", &SkyholmUIController::userLevelProgress);
  type.Field("userLevelProgressPercentage", &SkyholmUIController::userLevelProgressPercentage);
  type.Field("energyLabel", &SkyholmUIController::energyLabel);
  type.Field("heroPointsLabel", &SkyholmUIController::heroPointsLabel);
  type.Field("tempusLabel", &SkyholmUIController::tempusLabel);
  type.Field("heroesLabel", &SkyholmUIController::heroesLabel);
  type.Field("teamsLabel", &SkyholmUIController::teamsLabel);
  type.Field("missionLabel", &SkyholmUIController::missionLabel);
  type.Field("storeLabel", &SkyholmUIController::storeLabel);
  type.Field("eventsLabel", &SkyholmUIController::eventsLabel);
  type.Field("allianceLabel", &SkyholmUIController::allianceLabel);
  type.Field("socialLabel", &SkyholmUIController::socialLabel);
  type.Field("chatLabel", &SkyholmUIController::chatLabel);
  type.Field("optionsButton", &SkyholmUIController::optionsButton);
  type.Field("ContainerButtons", &SkyholmUIController::ContainerButtons);
  type.Field("Grids", &SkyholmUIController::Grids);
  type.Field("notice", &SkyholmUIController::notice);
  type.Field("noticeLabel", &SkyholmUIController::noticeLabel);
  type.Operation("OnHeroesClick", &SkyholmUIController::OnHeroesClick);
  type.Operation("OnSuperteamClick", &SkyholmUIController::OnSuperteamClick);
  type.Operation("OnTournamentsAchievementClick", &SkyholmUIController::OnTournamentsAchievementClick);
  type.Operation("OnShopClick", &SkyholmUIController::OnShopClick);
  type.Operation("OnEventsButtonClick", &SkyholmUIController::OnEventsButtonClick);
  type.Operation("OnAllianceClick", &SkyholmUIController::OnAllianceClick);
  type.Operation("OnInboxClick", &SkyholmUIController::OnInboxClick);
  type.Operation("OnChatClick", &SkyholmUIController::OnChatClick);
  type.Operation("OnOptionsClick", &SkyholmUIController::OnOptionsClick);
}

Ref<SkyholmUIController> SkyholmUIController::GetActive() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return nullptr;
  UILayer& layer = app->GetUIManager().GetLayer(UILayerEnums::ZozErevTopBarLayer);
  const std::vector<Ref<SkyholmUIController>> open = layer.GetElementsByType<SkyholmUIController>();
  return open.empty() ? nullptr : open.front();
}

void SkyholmUIController::OnEnter(int32_t, const std::any&) {
  _app = OstrelApp::Instance();
  if (!_app) return;
  // later: and UpdateSpecialOfferButton and UpdatePvPTop100Button
  _updateTask = _app->AddTask({this, &SkyholmUIController::UpdateCurrencies}, 1, true);
  UpdateCurrencies();
  _app->GetEventManager().AddListener(this, Profile::ProfileLoadedEventName);
  _app->GetEventManager().AddListener(this, Profile::CurrencyChangedEventName);
  // later: the cutscenes' events; InboxManager::MarkDirty
  // later: SetupBadges, with BadgeBehaviour
  SetButtonsVisible(true);
  if (const auto state = As<SkyholmState>(_app->GetGameStateManager().GetCurrentState()))
    state->UnzoomFromTarget({});
  _app->GetProfile().GetSkyholmInfo();
  // later: the chat's button and ticker, by ChatManager's IsChatProfileEnable
  SetCaptions();
  // later: EventSeenTracking::GarbageCollectSeenData
  _app->GetEventManager().QueueEvent(SkyholmUICreatedEvent);
  UpdateName(_app->GetProfile().ProfileData().Name);
  if (AspectRatio::GetAspectRatio() != AspectRatio::Ratio::r_20_9 || Grids.size() < 2) return;
  const auto shift = [](const Ref<Grid>& grid, float by) {
    grid->Owner().SetLocalPosition(grid->Owner().LocalPosition() + Vec3(by, 0, 0));
  };
  shift(Grids[0], wideScreenShift);
  shift(Grids[1], -wideScreenShift);
}

void SkyholmUIController::OnExit(int32_t) {
  if (!_app) return;
  _app->GetEventManager().TriggerEvent(SkyholmUIRemovedEvent);
  _app->GetEventManager().DetachListener(this, Profile::ProfileLoadedEventName);
  _app->GetEventManager().DetachListener(this, Profile::CurrencyChangedEventName);
  _app->CancelTask(_updateTask);
  _app = nullptr;
}

void SkyholmUIController::SetCaptions() {
  const LocalizationManager& texts = _app->GetLocalizationManager();
  const std::pair<Ref<Label>, const char*> captions[] = {
      {storeLabel, "tf_storeButton"},     {missionLabel, "tf_missionsButton"},
      {heroesLabel, "tf_heroesButton"},   {teamsLabel, "tf_teamsButton"},
      {socialLabel, "tf_socialButton"},   {allianceLabel, "tf_allianceButton"},
      {eventsLabel, "hub_events_button"}, {chatLabel, "hub_chat_button"}};
  for (const auto& [label, id] : captions) {
    if (label) label->SetText(texts.T(id));
  }
}

void SkyholmUIController::SetButtonsVisible(bool visible) {
  for (const Ref<Object>& container : ContainerButtons) {
    if (container) container->SetActive(visible);
  }
  if (optionsButton) optionsButton->Owner().SetActive(visible);
  for (const Ref<Grid>& grid : Grids) {
    if (grid) grid->Reposition();
  }
}

// --- the player

void SkyholmUIController::UpdateCurrencies() {
  const Profile& profile = _app->GetProfile();
  if (!profile.IsLoaded()) return;
  energyLabel->SetText(Grouped(profile.GetCurrency(Currency::Energy)));
  heroPointsLabel->SetText(Grouped(profile.GetCurrency(Currency::HeroPoints)));
  tempusLabel->SetText(Grouped(profile.GetCurrency(Currency::Tempus)));
  UpdateLevel(profile.ProfileData().Level, profile.ProfileData().XP);
}

bool SkyholmUIController::HandleEvent(const IEvent&) {
  UpdateCurrencies();
  UpdateName(_app->GetProfile().ProfileData().Name);
  return false;
}

// Only plain letters, and not too many of them.
void SkyholmUIController::UpdateName(const std::string& name) {
  std::string shown;
  std::ranges::copy_if(name, std::back_inserter(shown),
                       [](char c) { return static_cast<uint8_t>(c) < 0x80; });
  if (shown.size() > longestName) {
    shown.resize(longestName);
    shown += "...";
  }
  usernameLabel->SetText(shown);
}

void SkyholmUIController::UpdateLevel(int32_t level, int64_t xp) {
  const LocalizationManager& texts = _app->GetLocalizationManager();
  userLevelLabel->SetText(texts.T("tf_simple_level_only_pattern", {{"1", std::to_string(level)}}));
  const HeroLevelCostData& levels = _app->GetProgressionDataManager().HeroLevelCostData();
  const std::shared_ptr<const PlayerLevel> row = levels.GetPlayerLevelData(level);
  if (level == levels.HeroMaxLevel() || !row || row->PlayerXPtoLevel <= 0) {
    userLevelProgressPercentage->SetText(texts.T("tf_max"));
    userLevelProgress->SetValue(1);
    return;
  }
  const float ratio = static_cast<float>(xp) / static_cast<float>(row->PlayerXPtoLevel);
  const int32_t percent = xp < row->PlayerXPtoLevel ? static_cast<int32_t>(ratio * 100) : 99;
  userLevelProgressPercentage->SetText(std::to_string(percent) + "%");
  userLevelProgress->SetValue(ratio);
}

// --- the buttons

// Asks before the game ends.
void SkyholmUIController::OnBack() {
  if (!_app) return;
  const LocalizationManager& texts = _app->GetLocalizationManager();
  SystemPopups::Queue({.title = texts.T("tf_android_quit_title"),
                       .body = texts.T("tf_android_quit_description"),
                       .okButton = texts.T("tf_android_quit_ok_button"),
                       .cancelButton = texts.T("tf_android_quit_cancel_button"),
                       .onOk = &World::Quit,
                       .xButton = false});
}

void SkyholmUIController::ShowNotice(const std::string& text) {
  if (!notice || !noticeLabel) return;
  noticeLabel->SetText(text);
  notice->SetAlpha(1);
  TweenAlpha& tween = TweenAlpha::Begin(notice->Owner(), noticeFade, 0);
  tween.delay = noticeTime;
}

void SkyholmUIController::SayNotYet(const Ref<Label>& feature) {
  const std::string name = feature ? feature->Text() : "";
  if (_app) ShowNotice(_app->GetLocalizationManager().T("hub_not_yet", {{"feature", name}}));
}

void SkyholmUIController::OnHeroesClick() {
  SayNotYet(heroesLabel);  // later: HeroLibraryHub::Show
}
void SkyholmUIController::OnSuperteamClick() {
  SayNotYet(teamsLabel);  // later: SuperteamUI2Controller::Show
}
void SkyholmUIController::OnTournamentsAchievementClick() {
  SayNotYet(missionLabel);  // later: the event "ShowMissions"
}
void SkyholmUIController::OnShopClick() {
  SayNotYet(storeLabel);  // later: SkyholmState::OpenStore
}
void SkyholmUIController::OnEventsButtonClick() {
  SayNotYet(eventsLabel);  // later: EventSelectionMenuUIController::Show
}
void SkyholmUIController::OnAllianceClick() {
  SayNotYet(allianceLabel);  // later: SkyholmState::OpenAlliance
}
void SkyholmUIController::OnInboxClick() {
  SayNotYet(socialLabel);  // later: InboxUIHub::Show
}
void SkyholmUIController::OnChatClick() {
  SayNotYet(chatLabel);  // later: ChatPopup::Show, or the notice that chat is off
}
void SkyholmUIController::OnOptionsClick() {
  // later: SkyholmState::OpenOptions
  if (_app) ShowNotice(_app->GetLocalizationManager().T("hub_options_not_yet"));
}
