#include "game/system/account/ConsentPopup.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"

void ConsentPopup::Queue(std::string_view uiKey, Args args, PopupImportance importance, Action<> onClosed) {
  const auto data = std::make_shared<OptionsUIData>();
  data->Args = std::move(args);
  data->Importance = importance;
  App().GetPopupManager().QueuePopup(uiKey, data, UILayerEnums::DefaultScreenOverlayLayer, importance,
                                     std::move(onClosed), false, PopupManager::HubTendrilId);
}

void ConsentPopup::Tell(const std::string& popupGuid, const std::string& action, const Json::Value& body,
                        Action<> noted, Action<> again) {
  OstrelApp* app = OstrelApp::Instance().Get();
  const Profile::OnReply succeeded(app, [app, popupGuid, noted](const Json::Value&) {
    noted();
    app->GetPopupManager().CancelPopup(popupGuid);
  });
  const Profile::OnReply failed(app, [again](const Json::Value&) {
    SystemPopups::Queue({.title = T("tf_retry_error_title"),
                         .body = T("GDPR_server_error_text"),
                         .okButton = T("tf_retry_error_button"),
                         .cancelButton = T("tf_retry_error_cancel"),
                         .onOk = again,
                         .importance = PopupImportance::Error});  // otherwise it would wait behind the terms
  });
  app->GetProfile().SendProfileTransaction("UserController", action, body, succeeded, failed);
}
