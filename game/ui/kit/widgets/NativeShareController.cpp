#include "game/ui/kit/widgets/NativeShareController.h"

#include "game/cellar/Statistics.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/widgets/NativeShare.h"

static const Json::Registered<NativeShareController> registered;

void NativeShareController::Describe(Type<NativeShareController>& type) {
  type.Base<Component>();
  type.Field("_name", &NativeShareController::_name);
  type.Operation("OnShareClicked", &NativeShareController::OnShareClicked);
}

void NativeShareController::OnCreated() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (app && !app->GetGlobalConfig().enableNativeShare) Object::Destroy(Ref<Object>(&Owner()));
}

void NativeShareController::OnShareClicked() {
  const Ref<NativeShare> share = Owner().Get<NativeShare>();
  (share ? *share : Owner().Add<NativeShare>()).ShareScreenshot();
  if (!_name.empty()) Statistics::Current().TrackNativeShare(_name);
}
