#include "game/inbox/LoginBonuses.h"

#include "engine/objects/References.h"
#include "engine/objects/World.h"
#include "game/app/OstrelApp.h"
#include "game/common/App.h"
#include "game/hub/SkyholmDoor.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/inbox/LoginBonusesContentHub.h"
#include "game/ui/floaters/FloatersUIController.h"

static const Json::Registered<LoginBonuses> registered;
static const SkyholmDoor door("loginbonuses", [](const URLHandler::Arguments&) { LoginBonuses::Show(); });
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
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=login.bonuses.ui&uirollback=safe&uitransition=FadeOutInViaBlack&uilayer="
      "DefaultScreenLayer");
}

void LoginBonuses::OnEnter(int32_t, const std::any&) {
  if (const auto floaters = World::FindFirst<FloatersUIController>()) floaters->HideAll();
  content->Setup({});
  content->SetActive(true);
}

void LoginBonuses::OnExit(int32_t) {
  content->SetActive(false);
  if (const auto floaters = World::FindFirst<FloatersUIController>()) floaters->ShowAll();
}

void LoginBonuses::Close() {
  if (!content->MayClose()) return;
  App().GetURLHandler().HandleURL(
      "ui://gobackpast?uikey=login.bonuses.ui&n=1&uirollback=destructive&uitransition=FadeOutInViaBlack");
}
