#include "game/campaign/MapFrameUIController.h"

#include "engine/toolkit/Tweens.h"
#include "game/battle/OutpostManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapDebugOverlays.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapSkyholmRoom.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/hub/RoomUIController.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

namespace {

const Json::Registered<MapFrameUIController> registered;

constexpr float slideSeconds = 0.5f;

}  // namespace

void MapFrameUIController::Describe(Type<MapFrameUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MapFrameUIController, mapFrame, mapPanelPosition, mapPanelSlide, header);
}

void MapFrameUIController::Show(const CampaignPrototype& campaign, const std::string& mapId,
                                const std::string& nodeId, DifficultyLevel difficultyLevel) {
  if (!SkyholmState::Current()) return;
  const auto place = std::make_shared<MapSkyholmRoomParams>();
  place->campaignProtoId = campaign.ProtoID;
  place->mapProtoId = mapId;
  place->mapNodeId = nodeId;
  place->selectNode = true;
  place->difficulty = difficultyLevel;
  RoomUIController::Show(MapSkyholmRoom::RoomName, place, true);
}

// --- opening and closing

void MapFrameUIController::OnEnter(int32_t, const std::any& param) {
  _matchmakingDebug = MapDebugOverlay::Show<MatchmakingDebugScreenController>();
  UpdateMatchmakingDebugInfo();
  EventManager& events = App().GetEventManager();
  _heard.On(events, MapManager::MapNodeFocusEventName,
            {this, [this](bool snaps) { SlideIn(snaps ? 0 : slideSeconds); }});
  _heard.On(events, MapManager::MapNodeUnfocusEventName, {this, [this] { SlideOut(slideSeconds); }});
  _heard.On(events, MapPanelDebugUpdateName, {this, &MapFrameUIController::UpdateMatchmakingDebugInfo});
  RefreshMapFrame(Parameter::Record<MapFrameUIControllerParams>(param));
  ShowTopBar();
}

void MapFrameUIController::OnExit(int32_t) {
  _heard.End();
  MapDebugOverlay::Remove(_matchmakingDebug);
  _param = nullptr;
}

void MapFrameUIController::ShowTopBar() {
  // A player who has seen the first battle may have to leave, to make the heroes stronger for it.
  const bool mayLeave = App().GetFTUEManager().IsFTUEComplete() ||
                        App().GetProfile().ProfileData().HasSeen(FTUESeenFlags::Campaign);
  const CampaignMap* chapter = Chapter();
  const Ref<UITopBarHub> bar = UITopBarHub::Show(
      *this,
      {.name = T(header, {{"chapter", chapter ? T(chapter->Name) : ""}}),
       .includeNativeShare = true,
       .currencies = {Currency::AutoResolveTicket, Currency::Tempus, Currency::HeroPoints, Currency::Energy},
       .onBack = mayLeave ? Action<>(this, &MapFrameUIController::OnBackClicked) : Action<>()});
  if (bar) bar->Owner().SetName(bar->Owner().Name() + TopBarSuffix());
}

const CampaignMap* MapFrameUIController::Chapter() const {
  return _param && _param->campaign ? _param->campaign->GetCampaignMapForMapID(_param->mapId) : nullptr;
}

void MapFrameUIController::RefreshMapFrame(const Params& param) {
  _param = param;
  if (param && !param->campaign)
    param->campaign = App().GetCampaignManager().GetPrototypeForMap(param->mapId);
}

void MapFrameUIController::OnBackClicked() {
  Screens::Leave(RoomUIController::UIKey);
}

// --- the drawer

void MapFrameUIController::SlideIn(float duration) {
  if (!std::exchange(_isVisible, true)) {
    TweenPosition::Begin(mapFrame->Owner(), duration, Vec3(0)).method = TweenMethod::CubicOut;
    if (duration > 0) UISoundManager::Play("NodeInfoPanel");
  }
  UpdateMatchmakingDebugInfo();
}

void MapFrameUIController::SlideOut(float duration) {
  if (std::exchange(_isVisible, false))
    TweenPosition::Begin(mapFrame->Owner(), duration, {mapPanelSlide, 0, 0}).method = TweenMethod::CubicIn;
  UpdateMatchmakingDebugInfo();
}

void MapFrameUIController::UpdateMatchmakingDebugInfo() {
  if (!_matchmakingDebug) return;
  const OutpostManager::Battle battle = App().GetProfile().OutpostManager().CurrentBattleInstance;
  SetShown(_matchmakingDebug, _isVisible && battle);
  if (battle) _matchmakingDebug->Populate(*battle);
}
