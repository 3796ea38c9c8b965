#include "game/survival/SurvivalModeInfoPopupHub.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<SurvivalModeInfoPopupHub> registered;

void SurvivalModeInfoPopupHub::Show() {
  App().GetURLHandler().HandleURL(
      "ui://"
      "show?uikey=SurvivalModeInfoPopup&uirollback=safe&uiflags=Overlay+PreferBundled&uitransition=None&"
      "uilayer="
      "DefaultPopupLayer");
}
