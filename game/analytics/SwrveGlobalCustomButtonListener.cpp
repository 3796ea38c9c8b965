#include "game/analytics/SwrveGlobalCustomButtonListener.h"

#include "game/ui/framework/flow/OutsideLink.h"

void SwrveGlobalCustomButtonListener::OnAction(const std::string& customAction) {
  OutsideLink::Open(customAction);
}
