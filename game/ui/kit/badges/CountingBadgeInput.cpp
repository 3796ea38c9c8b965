#include "game/ui/kit/badges/CountingBadgeInput.h"

#include "game/common/OstrelApp.h"

void CountingBadgeInput::Recount() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  SetValue(ClampValue(app ? Count(*app) : 0));
}

void CountingBadgeInput::OnEvent(const IEvent& event) {
  if (!Concerns(event)) return;
  Recount();
  OnUpdated();
}
