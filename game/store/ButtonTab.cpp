#include "game/store/ButtonTab.h"

#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/store/StoreHub.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<ButtonTab> registered;

void ButtonTab::Describe(Type<ButtonTab>& type) {
  type.Base<Component>();
  JSON_FIELDS(ButtonTab, storeProductType, visibleName, store, button, label, selectedBackground,
              badgeTexture, badgeLabel);
  type.Operation("HandleClick", &ButtonTab::HandleClick);
}

void ButtonTab::OnFirstFrame() {
  label->SetText(T(visibleName));
}

void ButtonTab::HandleClick() {
  if (store) store->SwitchCategory(storeProductType);
}

void ButtonTab::SetOn(bool on) {
  SetShown(button, !on);
  SetShown(selectedBackground, on);
}

void ButtonTab::SetBadge(const std::string& name) {
  SetShown(badgeTexture, !name.empty());
  if (badgeLabel) badgeLabel->SetText(name);
}
