#include "game/system/account/GDPRAcceptPopupController.h"

#include "engine/device/Device.h"
#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/profile/Profile.h"

namespace {

const Json::Registered<GDPRAcceptPopupController> registered;

constexpr const char* termsVar = "GDPR_TERMS_OF_USE_URL";
constexpr const char* privacyVar = "GDPR_PRIVACY_POLICY_URL";
constexpr const char* usualTerms = "https://ostrel.example/terms";
constexpr const char* usualPrivacy = "https://ostrel.example/privacy";

std::string Address(const char* name) {
  return App().GetRuntimeVarsManager().GetVar(name).Text();
}

bool IsWebAddress(const std::string& address) {
  const size_t host = address.starts_with("https://") ? 8 : address.starts_with("http://") ? 7 : 0;
  const auto isBlank = [](unsigned char letter) { return letter <= ' '; };
  return host > 0 && host < address.size() && address[host] != '/' && std::ranges::none_of(address, isBlank);
}

}  // namespace

void GDPRAcceptPopupController::Describe(Type<GDPRAcceptPopupController>& type) {
  type.Base<ConsentPopup>();
  type.Field("_gdprFtueWarningLabel", &GDPRAcceptPopupController::_gdprFtueWarningLabel);
  type.Operation("OnClick", &GDPRAcceptPopupController::OnClick);
  type.Operation("OnTermsOfServiceClicked", &GDPRAcceptPopupController::OnTermsOfServiceClicked);
  type.Operation("OnPrivacyPolicyClicked", &GDPRAcceptPopupController::OnPrivacyPolicyClicked);
}

void GDPRAcceptPopupController::Show(Args args, PopupImportance importance, Action<> onClosed) {
  Queue(UIKey, std::move(args), importance, std::move(onClosed));
}

void GDPRAcceptPopupController::OnCreated() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  TrackingManager::Current().TrackGDPRToSSeen(Profile::GetCountry());
  std::string terms = Address(termsVar), privacy = Address(privacyVar);
  if (!IsWebAddress(terms) || !IsWebAddress(privacy)) {
    LoggingManager::LogWarning("GDPR URLS are invalid! Using default ones for now.");
    terms = usualTerms;
    privacy = usualPrivacy;
  }
  _gdprFtueWarningLabel->SetText(T(_gdprFtueWarningLabel->Text(), {{"0", terms}, {"1", privacy}}));
}

void GDPRAcceptPopupController::Accept(const std::string& popupGuid) {
  Tell(popupGuid, "SetTosAcceptanceTs", {}, onAccepted, [popupGuid] { Accept(popupGuid); });
}

void GDPRAcceptPopupController::OnTermsOfServiceClicked() {
  Device::OpenUrl(Address(termsVar));
}

void GDPRAcceptPopupController::OnPrivacyPolicyClicked() {
  Device::OpenUrl(Address(privacyVar));
}
