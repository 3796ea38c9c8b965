#include "game/heroes/prestige/PrestigeInfoPopupHub.h"

#include "game/cellar/URLHandler.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/ProgressionDataManager.h"

static const Json::Registered<PrestigeInfoPopupHub> registered;

void PrestigeInfoPopupHub::Describe(Type<PrestigeInfoPopupHub>& type) {
  type.Base<InfoPopupHub>();
  type.Field("whoMay", &PrestigeInfoPopupHub::whoMay);
}

void PrestigeInfoPopupHub::OnEnter(int32_t direction, const std::any& param) {
  InfoPopupHub::OnEnter(direction, param);
  const PrestigeConfigData& rules = App().GetProgressionDataManager().PrestigeConfigData();
  whoMay->SetText(T("prestige_page1", {{"level", std::to_string(rules.MinLevel())},
                                       {"times", std::to_string(rules.MaxPrestigeTimes())}}));
}

void PrestigeInfoPopupHub::Show() {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=PrestigeInfoPopup&uirollback=safe&uiflags=Overlay&uitransition=None&"
      "uilayer=DefaultPopupLayer");
}
