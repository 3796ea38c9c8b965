#include "game/ui/kit/widgets/UINavigationCue.h"

#include "game/assets/AssetManager.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<UINavigationCue> registered;

void UINavigationCue::Describe(Type<UINavigationCue>& type) {
  type.Base<Component>();
  type.Field("navigationPointUIKey", &UINavigationCue::navigationPointUIKey);
}

void UINavigationCue::OnFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (_triggered || navigationPointUIKey.empty() || !app || !app->GetAssetManager().IsSetup()) return;
  _triggered = true;
  app->GetUIManager().AppendToLayer(UILayerEnums::DefaultScreenLayer, navigationPointUIKey);
}
