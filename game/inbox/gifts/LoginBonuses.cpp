#include "game/inbox/gifts/LoginBonuses.h"

#include "engine/objects/References.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/inbox/gifts/LoginBonusesContentHub.h"
#include "game/ui/framework/flow/Screens.h"

static const Json::Registered<LoginBonuses> registered;
static const SkyholmDoor bonuses("loginbonuses", SkyholmDoor::AlsoByLink,
                                 [](const URLHandler::Arguments&) { LoginBonuses::Show(); });
static const SkyholmReturnPopup popup(SkyholmReturnPopup::LoginBonuses, [] {
  const bool hasGift = LoginBonusesContentHub::HasGift();
  if (hasGift) LoginBonuses::Show();
  return hasGift;
});

void LoginBonuses::Describe(Type<LoginBonuses>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(LoginBonuses, content);
  type.Operation("Close", &LoginBonuses::Close);
}

void LoginBonuses::Show() {
  Screens::Open(UIKey, UILayerEnums::DefaultScreenLayer);
}

void LoginBonuses::OnEnter(int32_t, const std::any&) {
  content->Setup({});
  content->SetActive(true);
}

void LoginBonuses::OnExit(int32_t) {
  content->SetActive(false);
}

void LoginBonuses::Close() {
  if (!content->MayClose()) return;
  Screens::Leave(UIKey);
}
