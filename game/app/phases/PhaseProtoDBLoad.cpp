#include "engine/base/Clock.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/system/loading/BootScreenHub.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "json/Text.h"

namespace {

// Loads the database of design records.
class PhaseProtoDBLoad final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override { hostApp.GetProtoDB().Teardown(); }
  PhaseResponse Update(BaseApp&) override { return _response; }

 private:
  void ProtoDBLoaded(const std::string& error);
  void OnProtoDBError();

  OstrelApp* _app = nullptr;
  PhaseResponse _response = PhaseResponse::Normal;
  double _timeStart = 0;
};
const Json::Registered<PhaseProtoDBLoad> registered;

void PhaseProtoDBLoad::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  _timeStart = Clock::SinceStart();
  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Loading prototypes...");
  _app->GetProtoDB().Load(_app->GetDataManager().TextLoader(), Files::protoDBFile,
                          {this, &PhaseProtoDBLoad::ProtoDBLoaded}, false,
                          {this, &PhaseProtoDBLoad::OnProtoDBError});
  _app->GetEventManager().QueueEvent(BootScreenHub::SetStatusMessageEventName, "tf_loading_protoDB");
}

void PhaseProtoDBLoad::ProtoDBLoaded(const std::string& error) {
  if (error.empty()) {
    LoggingManager::Log("ProtoDB Load: " +
                        Json::FormatFloat(static_cast<float>(Clock::SinceStart() - _timeStart)));
  }
  _response = error.empty() ? PhaseResponse::Finished : PhaseResponse::Abort;
}

void PhaseProtoDBLoad::OnProtoDBError() {
  const LocalizationManager& texts = _app->GetLocalizationManager();
  SystemPopups::Queue({.title = texts.T("tf_asset_problem_title"),
                       .body = texts.T("tf_asset_problem_body"),
                       .okButton = texts.T("tf_okay"),
                       .cancelButton = texts.T("tf_close"),
                       .onOk = {_app, &BaseApp::Relaunch},
                       .importance = PopupImportance::Notification,
                       .looksLikeError = true});
}

}  // namespace
