#include "game/system/options/OptionsUIController.h"

#include "engine/device/Culture.h"
#include "engine/device/Device.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Toggle.h"
#include "game/assets/audio/MusicManager.h"
#include "game/assets/audio/SoundManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/Unsaved.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmState.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"
#include "game/system/account/GDPROptionsUIController.h"
#include "game/system/options/CreditsUIHub.h"
#include "game/system/options/CustomerServiceController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

const Json::Registered<OptionsUIController> registered;
const SkyholmDoor door("options", SkyholmDoor::AlsoByLink,
                       [](const URLHandler::Arguments& query) { OptionsUIController::Show(query); });

struct OptionsUIData final : IPopupData {
  PopupImportance importance = PopupImportance::Notification;
};

}  // namespace

void OptionsUIController::Describe(Type<OptionsUIController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(OptionsUIController, musicToggle, soundToggle, _profileNameLabel, debugInfo,
              GooglePlaySignInText, qualityText, LanguageText, GDPRContainer, faqButton, eulaButton,
              lootBoxButton);
  type.Operation("OnMusicToggle", &OptionsUIController::OnMusicToggle);
  type.Operation("OnSoundToggle", &OptionsUIController::OnSoundToggle);
  type.Operation("OnEditNameButtonClicked", &OptionsUIController::OnEditNameButtonClicked);
  type.Operation("OnGooglePlayButtonClicked", &OptionsUIController::OnGooglePlayButtonClicked);
  type.Operation("OnGDPRClick", &OptionsUIController::OnGDPRClick);
  type.Operation("OnSupportClicked", &OptionsUIController::OnSupportClicked);
  type.Operation("OnFAQClicked", &OptionsUIController::OnFAQClicked);
  type.Operation("OnEULAClicked", &OptionsUIController::OnEULAClicked);
  type.Operation("OnLootBoxComplianceClicked", &OptionsUIController::OnLootBoxComplianceClicked);
  type.Operation("OnQualityClicked", &OptionsUIController::OnQualityClicked);
  type.Operation("OnLanguageClicked", &OptionsUIController::OnLanguageClicked);
  type.Operation("OnAboutClicked", &OptionsUIController::OnAboutClicked);
  type.Operation("OnBackClicked", &OptionsUIController::Close);
}

// Ignores links to the publisher's sign-in, because there is nothing to show.
void OptionsUIController::Show(const URLHandler::Arguments& args, PopupImportance importance,
                               Action<> onClosed) {
  if (URLHandler::FirstValue(args, "function") == "tollanid") return onClosed();
  const auto data = std::make_shared<OptionsUIData>();
  data->importance = importance;
  App().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::DefaultScreenOverlayLayer, importance,
                                     std::move(onClosed), false, SkyholmState::PopupSequence);
}

void OptionsUIController::Setup(const PopupData& data, bool) {
  if (const auto given = Expect<OptionsUIData>(data)) _importance = given->importance;
}

void OptionsUIController::OnEnter(int32_t direction, const std::any& param) {
  PopupBehaviour::OnEnter(direction, param);
  const GlobalConfigManager& config = App().GetGlobalConfig();
  musicToggle->SetValue(App().GetMusicManager().MusicEnabled());
  soundToggle->SetValue(App().GetSoundManager().SoundEnabled());
  ShowName();
  ShowQuality();
  ShowLanguage();
  debugInfo->SetText(T("options_debug_uuid", {{"uuid", App().GetNetworkManager().AccountID()}}) + "\n" +
                     T("options_debug_version", {{"version", App().GetVersionNumber()}}) + " " +
                     T("options_debug_client", {{"client", App().GetBuildNumber()}}));
  GooglePlaySignInText->SetText(T(App().GetNetworkManager().Social().IsSocialPlatformAuthenticated()
                                      ? "tf_google_play_sign_out_title"
                                      : "tf_google_play_sign_in_title"));
  SetShown(GDPRContainer, App().GetProfile().IsGDPRAccont());
  SetShown(faqButton, !config.faqURL.empty());
  SetShown(eulaButton, !config.eulaURL.empty());
  SetShown(lootBoxButton, !config.lootBoxComplianceURL.empty());
  App().GetRuntimeVarsManager().Reload();
  const auto onLoaded = [this] {
    ShowName();
    ShowLanguage();
  };
  _heard.On(App().GetEventManager(), Profile::ProfileLoadedEventName, {this, onLoaded});
}

void OptionsUIController::OnExit(int32_t direction) {
  if (!OstrelApp::Instance()) return;
  _textEntryWrapper.reset();  // keeps the name as it was typed so far
  PopupBehaviour::OnExit(direction);
}

// --- sound and graphics

void OptionsUIController::OnMusicToggle() {
  App().GetMusicManager().SetMusicEnabled(musicToggle->Value());
}

// Plays a sound when the player turns the sound on.
void OptionsUIController::OnSoundToggle() {
  const bool wasOn = App().GetSoundManager().SoundEnabled();
  App().GetSoundManager().SetSoundEnabled(soundToggle->Value());
  if (soundToggle->Value() && !wasOn) UISoundManager::Play("Default");
}

void OptionsUIController::ShowQuality() {
  qualityText->SetText(
      T("options_quality",
        {{"level", T("quality_" + App().GetQualitySettingsManager().QualitySettingsLevel())}}));
}

void OptionsUIController::OnQualityClicked() {
  QualitySettingsManager& quality = App().GetQualitySettingsManager();
  const std::vector<std::string> levels = quality.GetSupportedQualityLevels();
  const auto present = std::ranges::find(levels, quality.QualitySettingsLevel());
  const size_t index = present == levels.end() ? 0 : present - levels.begin();
  quality.ChooseQualityLevel(levels[(index + 1) % levels.size()]);
  ShowQuality();
}

// --- the player

// Shows the stored name, because the server may have refused the new one.
void OptionsUIController::ShowName() {
  if (_textEntryWrapper && !_textEntryWrapper->IsFinished()) return;
  _profileNameLabel->SetText(T("tf_user_name_welcome", {{"0", App().GetProfile().ProfileData().Name}}));
}

void OptionsUIController::OnEditNameButtonClicked() {
  if (_textEntryWrapper) return;
  _textEntryWrapper = std::make_unique<TextEntryWrapper>(
      *_profileNameLabel, Action<const std::string&>(this, &OptionsUIController::OnProfileRenamed), true,
      App().GetGlobalConfig().maxProfileNameLength);
}

void OptionsUIController::OnFrame() {
  if (!_textEntryWrapper) return;
  _textEntryWrapper->Update();
  if (_textEntryWrapper->IsFinished()) _textEntryWrapper.reset();
}

void OptionsUIController::OnProfileRenamed(const std::string& name) {
  Profile& player = App().GetProfile();
  if (!Culture::IsBlank(name) && player.Ready) player.ProfileData().SetName(name);
  ShowName();
}

// Signing in and out both restart the game, which then asks the player to sign in, unless they have declined.
void OptionsUIController::OnGooglePlayButtonClicked() {
  Unsaved::SaveAll();  // the restart does not wait for changes to a team that were just made
  const bool isSignedIn = App().GetNetworkManager().Social().IsSocialPlatformAuthenticated();
  const auto goOn = [](PopupBehaviour& popup) {
    popup.Close();
    App().GetNetworkManager().Social().SignOutOfSocialAuth();
  };
  Helpers::QueueConfirmPopup(
      {.title = T(isSignedIn ? "tf_google_play_sign_out_title" : "tf_google_play_sign_in_title"),
       .body = T(isSignedIn ? "tf_google_play_sign_out_body" : "tf_google_play_sign_in_body"),
       .okButton = T("tf_continue"),
       .onOk = goOn,
       .cancelButton = T("tf_cancel"),
       .onCancel = &PopupManager::ClosePopup,
       .hasXButton = false,
       .importance = PopupImportance::Important,
       .uiGroup = SkyholmState::PopupSequence});
}

// --- buttons that open other screens

void OptionsUIController::OnGDPRClick() {
  GDPROptionsUIController::Show();
  Close();
}

void OptionsUIController::OnSupportClicked() {
  const auto importance = static_cast<PopupImportance>(static_cast<int32_t>(_importance) + 1);
  Close();
  CustomerServiceController::Show(importance, SkyholmState::PopupSequence);
}

void OptionsUIController::OnFAQClicked() {
  Device::OpenUrl(App().GetGlobalConfig().faqURL);
}

void OptionsUIController::OnEULAClicked() {
  Device::OpenUrl(App().GetGlobalConfig().eulaURL);
}

void OptionsUIController::OnLootBoxComplianceClicked() {
  Device::OpenUrl(App().GetGlobalConfig().lootBoxComplianceURL);
}

void OptionsUIController::OnAboutClicked() {
  CreditsUIHub::Show();
}
