#include "game/arena/PvpInfoPopupHub.h"

#include "engine/toolkit/Label.h"
#include "game/arena/PvPMatchManager.h"
#include "game/arena/PvpHub.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"

static const Json::Registered<PvpInfoPopupHub> registered;

void PvpInfoPopupHub::Describe(Type<PvpInfoPopupHub>& type) {
  type.Base<InfoPopupHub>();
  JSON_FIELDS(PvpInfoPopupHub, arenaTypeText);
}

void PvpInfoPopupHub::Show() {
  App().GetURLHandler().HandleURL(
      "ui://"
      "show?uikey=PvPInfoPopup&uirollback=safe&uiflags=Overlay+PreferBundled&uitransition=None&uilayer="
      "DefaultPopupLayer");
}

void PvpInfoPopupHub::OnEnter(int32_t direction, const std::any& param) {
  InfoPopupHub::OnEnter(direction, param);
  arenaTypeText->SetText(T("tf_pvp_info_page1_" + App().GetProfile().PvPMatchManager().GetArenaType()));
}

void PvpInfoPopupHub::OnExit(int32_t direction) {
  InfoPopupHub::OnExit(direction);
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !app->GetProfile().Ready) return;  // the game is restarting
  app->GetProfile().ProfileData().TryMarkAsSeen(PvPMatchManager::PvpFlagFirstTime);
  app->GetEventManager().QueueEvent(PvpHub::CheckPVPInspectFTUEEvent);
}
