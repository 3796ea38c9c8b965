#include "game/system/account/GDPROptionsUIController.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Toggle.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"

namespace {

const Json::Registered<GDPROptionsUIController> registered;

// Information that the support needs.
std::string DebugInfo(OstrelApp& app) {
  return T("options_debug_uuid", {{"uuid", app.GetNetworkManager().AccountID()}}) + "\n" +
         T("options_debug_version", {{"version", app.GetVersionNumber()}}) + " " +
         T("options_debug_client", {{"client", app.GetBuildNumber()}});
}

bool IsGiven(const ProfileData& player, const std::string& consent) {
  const auto value = player.GdprData.find(consent);
  return value != player.GdprData.end() && value->second == "Y";
}

Json::Value Detail(const Toggle& given, const Label& text) {
  return Json::Value::Object({{"consentValue", given.Value() ? "Y" : "N"},
                              {"consentText", text.Text()},
                              {"dataPrivacyPolicyURL", ""},
                              {"termsOfUseURL", ""}});
}

}  // namespace

void GDPROptionsUIController::Describe(Type<GDPROptionsUIController>& type) {
  type.Base<ConsentPopup>();
  type.Field("Consent1aToggle", &GDPROptionsUIController::Consent1aToggle);
  type.Field("Consent1aToggleOffText", &GDPROptionsUIController::Consent1aToggleOffText);
  type.Field("Consent1bToggle", &GDPROptionsUIController::Consent1bToggle);
  type.Field("Consent1bToggleOffText", &GDPROptionsUIController::Consent1bToggleOffText);
  type.Field("debugInfo", &GDPROptionsUIController::debugInfo);
  type.Operation("OnContinueClicked", &GDPROptionsUIController::OnContinueClicked);
  type.Operation("OnBackClicked", &GDPROptionsUIController::OnBackClicked);
}

void GDPROptionsUIController::Show(Args args, PopupImportance importance, Action<> onClosed) {
  Queue(UIKey, std::move(args), importance, std::move(onClosed));
}

void GDPROptionsUIController::OnEnter(int32_t direction, const std::any& param) {
  ConsentPopup::OnEnter(direction, param);
  OstrelApp& app = App();
  debugInfo->SetText(DebugInfo(app));
  Consent1aToggle->SetValue(IsGiven(app.GetProfile().ProfileData(), "1a"));
  Consent1bToggle->SetValue(IsGiven(app.GetProfile().ProfileData(), "1b"));
  app.GetRuntimeVarsManager().Reload();
  _country = app.GetProfile().GetCountry();
  TrackingManager::Current().TrackGDPRConsentsSeen(_country);
}

void GDPROptionsUIController::OnContinueClicked() {
  const Json::Value consents =
      Json::Value::Object({{"1a", Detail(*Consent1aToggle, *Consent1aToggleOffText)},
                           {"1b", Detail(*Consent1bToggle, *Consent1bToggleOffText)}});
  const Json::Value body = Json::Value::Object(
      {{"countryCode", _country}, {"consentDetail", consents}, {"gamePlatform", "android"}});
  const Action<> noted([country = _country, consents] {
    TrackingManager::Current().TrackGDPRConsentsChanged(country, consents["1a"]["consentValue"].Text(),
                                                        consents["1b"]["consentValue"].Text());
  });
  Tell(Guid, "UpdateGDPRData", body, noted, {this, &GDPROptionsUIController::OnContinueClicked});
}
