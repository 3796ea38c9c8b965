#include "game/ui/kit/badges/BadgeBehaviour.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/badges/BadgeManager.h"

static const Json::Registered<BadgeBehaviour> registered;

void BadgeBehaviour::Describe(Type<BadgeBehaviour>& type) {
  type.Base<Component>();
  JSON_FIELDS(BadgeBehaviour, nodeName, root, label);
}

void BadgeBehaviour::Setup(const BadgeContext& context) {
  label->SetText("");
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->GetBadgeManager().ActivateBadge(*this, context);
}

void BadgeBehaviour::Refresh(const BadgeContext& context) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->GetBadgeManager().RefreshBadge(*this, context);
}

void BadgeBehaviour::Teardown() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->GetBadgeManager().DeactivateBadge(*this);
  onEnabledStateChanged = nullptr;
  onValueChanged = nullptr;
}

void BadgeBehaviour::SetEnabled(bool enabled) {
  root->SetActive(enabled);
  onEnabledStateChanged(enabled);
}

void BadgeBehaviour::SetValue(const std::string& text) {
  label->SetText(text);
  onValueChanged(text);
}
