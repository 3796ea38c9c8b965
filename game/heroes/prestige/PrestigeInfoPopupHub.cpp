#include "game/heroes/prestige/PrestigeInfoPopupHub.h"

#include "game/cellar/URLHandler.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<PrestigeInfoPopupHub> registered;

void PrestigeInfoPopupHub::Show() {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=PrestigeInfoPopup&uirollback=safe&uiflags=Overlay&uitransition=None&"
      "uilayer=DefaultPopupLayer");
}
