#include "game/app/GDPRAcceptPopupController.h"

#include "engine/device/Device.h"
#include "engine/toolkit/Label.h"
#include "game/app/LoggingManager.h"
#include "game/app/OstrelApp.h"
#include "game/app/SystemPopups.h"
#include "game/app/phases/PhaseGDPRAccept.h"
#include "game/app/services/LocalizationManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

const Json::Registered<GDPRAcceptPopupController> registered;

constexpr const char* termsVar = "GDPR_TERMS_OF_USE_URL";
constexpr const char* privacyVar = "GDPR_PRIVACY_POLICY_URL";
constexpr const char* usualTerms = "https://ostrel.example/terms";
constexpr const char* usualPrivacy = "https://ostrel.example/privacy";

std::string Address(const char* name) {
  return OstrelApp::Instance()->GetRuntimeVarsManager().GetVar(name).Text();
}

bool IsWebAddress(const std::string& address) {
  return address.starts_with("https://") || address.starts_with("http://");
}

}  // namespace

void GDPRAcceptPopupController::Describe(Type<GDPRAcceptPopupController>& type) {
  type.Base<PopupBehaviour>();
  type.Operation("OnClick", &GDPRAcceptPopupController::OnClick);
  type.Operation("OnTermsOfServiceClicked", &GDPRAcceptPopupController::OnTermsOfServiceClicked);
  type.Operation("OnPrivacyPolicyClicked", &GDPRAcceptPopupController::OnPrivacyPolicyClicked);
}

void GDPRAcceptPopupController::Show() {
  OstrelApp::Instance()->GetPopupManager().QueuePopup(UIKey, {}, UILayerEnums::DefaultScreenOverlayLayer,
                                                      PopupImportance::Normal, {}, false,
                                                      "skyholmPopupSequence");
}

void GDPRAcceptPopupController::OnCreated() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  // later: TrackingManager::TrackGDPRToSSeen
  std::string terms = Address(termsVar), privacy = Address(privacyVar);
  if (!IsWebAddress(terms) || !IsWebAddress(privacy)) {
    LoggingManager::LogWarning("GDPR URLS are invalid! Using default ones for now.");
    terms = usualTerms;
    privacy = usualPrivacy;
  }
  const LocalizationManager::Values addresses = {{"0", terms}, {"1", privacy}};
  for (const Ref<Label>& label : Owner().GetAllInTree<Label>(true))
    label->SetText(app->GetLocalizationManager().T(label->Text(), addresses));
}

void GDPRAcceptPopupController::OnClick() {
  const Profile::OnReply accepted(this, [this](const Json::Value&) {
    PhaseGDPRAccept::OnGDPRAccepted();
    Close();
  });
  const Profile::OnReply failed(this, [this](const Json::Value&) {
    const LocalizationManager& texts = OstrelApp::Instance()->GetLocalizationManager();
    SystemPopups::Queue({.title = texts.T("tf_retry_error_title"),
                         .body = texts.T("GDPR_server_error_text"),
                         .okButton = texts.T("tf_retry_error_button"),
                         .cancelButton = texts.T("tf_retry_error_cancel"),
                         .onOk = {this, &GDPRAcceptPopupController::OnClick}});
  });
  OstrelApp::Instance()->GetProfile().SendProfileTransaction("UserController", "SetTosAcceptanceTs", {},
                                                             accepted, failed);
}

void GDPRAcceptPopupController::OnTermsOfServiceClicked() {
  Device::OpenUrl(Address(termsVar));
}

void GDPRAcceptPopupController::OnPrivacyPolicyClicked() {
  Device::OpenUrl(Address(privacyVar));
}
