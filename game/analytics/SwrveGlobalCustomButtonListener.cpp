#include "game/analytics/SwrveGlobalCustomButtonListener.h"

#include "game/app/OstrelApp.h"

void SwrveGlobalCustomButtonListener::OnAction(const std::string& customAction) {
  OstrelApp::Instance()->GetURLHandler().HandleURL(customAction);
}
