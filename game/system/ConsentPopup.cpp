#include "game/system/ConsentPopup.h"

#include "game/cellar/LocalizationManager.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"

void ConsentPopup::Queue(std::string_view uiKey, Args args, PopupImportance importance, Action<> onClosed) {
  const auto data = std::make_shared<OptionsUIData>();
  data->Args = std::move(args);
  data->Importance = importance;
  OstrelApp::Instance()->GetPopupManager().QueuePopup(uiKey, data, UILayerEnums::DefaultScreenOverlayLayer,
                                                      importance, std::move(onClosed), false,
                                                      "skyholmPopupSequence");
}

void ConsentPopup::Tell(const std::string& popupGuid, const std::string& action, const Json::Value& body,
                        Action<> noted, Action<> again) {
  OstrelApp* app = OstrelApp::Instance().Get();
  const Profile::OnReply succeeded(app, [app, popupGuid, noted](const Json::Value&) {
    noted();
    app->GetPopupManager().CancelPopup(popupGuid);
  });
  const Profile::OnReply failed(app, [app, again](const Json::Value&) {
    const LocalizationManager& texts = app->GetLocalizationManager();
    SystemPopups::Queue({.title = texts.T("tf_retry_error_title"),
                         .body = texts.T("GDPR_server_error_text"),
                         .okButton = texts.T("tf_retry_error_button"),
                         .cancelButton = texts.T("tf_retry_error_cancel"),
                         .onOk = again,
                         .importance = PopupImportance::Error});  // or it would wait behind the terms
  });
  app->GetProfile().SendProfileTransaction("UserController", action, body, succeeded, failed);
}
