#include "game/analytics/SwrveGlobalMessageListener.h"

#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

void SwrveGlobalMessageListener::OnShow(const std::string&) {
  OstrelApp::Instance()->GetUIManager().ReplaceLayer(UILayerEnums::DebugLayer, ScrimUIKey);
}

void SwrveGlobalMessageListener::OnDismiss(const std::string&) {
  OstrelApp::Instance()->GetUIManager().DismissAllFromLayer(UILayerEnums::DebugLayer);
}
