#include "game/ui/framework/popups/BusyConnectionPopup.h"

#include "engine/toolkit/Panel.h"
#include "engine/toolkit/Tweens.h"
#include "game/common/OstrelApp.h"
#include "game/net/session/NetworkManager.h"

static const Json::Registered<BusyConnectionPopup> registered;

namespace {

void FadeInLater(Area& area) {
  const float shown = area.Alpha();
  area.SetAlpha(0);
  TweenAlpha& tween = TweenAlpha::Begin(area.Owner(), 0.22f, shown);
  tween.delay = 1;
}

}  // namespace

void BusyConnectionPopup::Describe(Type<BusyConnectionPopup>& type) {
  type.Base<UIElement>();
  type.Field("scrim", &BusyConnectionPopup::scrim);
  type.Field("spinnerLocation", &BusyConnectionPopup::spinnerLocation);
  type.Field("spinnerPrefab", &BusyConnectionPopup::spinnerPrefab);
  type.Field("connectionErrorContainer", &BusyConnectionPopup::connectionErrorContainer);
}

void BusyConnectionPopup::OnFirstFrame() {
  const Ref<Object> spinner = Object::Copy(*spinnerPrefab, &spinnerLocation->Owner());
  spinner->ResetLocalPlace();
  const Ref<Panel> panel = spinner->Get<Panel>();
  panel->SetDepth(Depth() + 1);
  FadeInLater(*scrim);
  FadeInLater(*panel);
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _heard.On(app->GetEventManager(), NetworkManager::PoorNetworkConditionEventName,
              {this, &BusyConnectionPopup::ShowNetworkConnectionError});
}

void BusyConnectionPopup::ShowNetworkConnectionError() {
  if (!std::exchange(_poorConnection, true)) TweenAlpha::Begin(connectionErrorContainer->Owner(), 0.14f, 1);
}
