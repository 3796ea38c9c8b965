#include "game/analytics/SwrveGlobalMessageListener.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

void SwrveGlobalMessageListener::OnShow(const std::string&) {
  App().GetUIManager().ReplaceLayer(UILayerEnums::DebugLayer, ScrimUIKey);
}

void SwrveGlobalMessageListener::OnDismiss(const std::string&) {
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DebugLayer);
}
