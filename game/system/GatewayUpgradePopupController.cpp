#include "game/system/GatewayUpgradePopupController.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<GatewayUpgradePopupController> registered;

void GatewayUpgradePopupController::Describe(Type<GatewayUpgradePopupController>& type) {
  type.Base<UIElement>();
  type.Operation("OnCloseButton", &GatewayUpgradePopupController::OnCloseButton);
}

void GatewayUpgradePopupController::OnCloseButton() {
  App().GetUIManager().QueueRemoveFromLayer(UILayerEnums::DefaultPopupLayer, &Owner());
}
