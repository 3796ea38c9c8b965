#include "game/campaign/MapSkyholmRoom.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/CampaignSkyholmRoom.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/campaign/MapPanelPvEUIController.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/ServerTime.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraOffsetStrategy.h"
#include "game/common/OstrelApp.h"
#include "game/hub/RoomUIController.h"
#include "game/profile/MapStateManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"

namespace {

const Json::Registered<MapSkyholmRoom> registered;

constexpr float offsetSeconds = 0.3f;
constexpr float curtainSeconds = FadeToColorController::STANDARD_FADE_DURATION;
constexpr Color black{0, 0, 0, 1};

bool IsWayBack(ReturningToMapType reason) {
  return reason != ReturningToMapType::None && reason != ReturningToMapType::FromFind;
}

}  // namespace

void MapSkyholmRoom::Describe(Type<MapSkyholmRoom>& type) {
  type.Base<SkyholmRoom>();
  JSON_FIELDS(MapSkyholmRoom, MapBGQuad, mapManager, inside, outside);
}

// --- opening

Routine MapSkyholmRoom::RoomEnterCoroutine(RoomParams param) {
  const MapSkyholmRoomParams wish = WhereTo(param);
  Listen();
  outside->SetActive(false);
  inside->SetActive(true);
  _state->SkyholmCamera()->ForceUpdate();  // the nodes turn towards the camera
  mapManager->MapCamera = _state->SkyholmCamera()->CachedCamera();
  mapManager->Setup(MapBGQuad);

  if (IsWayBack(wish.comingBackToMap) && wish.mapNodeId.empty()) {
    const auto showPrevious = [this, willAnimate = wish.comingBackToMap == ReturningToMapType::FromBattle] {
      SetLastViewedMapMode();
      // The player may have left the map before a node was selected.
      if (!willAnimate && !mapManager->SelectedNode()) SelectLastAvailableNode();
    };
    mapManager->ViewPreviousMap({this, showPrevious}, wish.comingBackToMap);
  } else {
    const auto showNode = [this, wish] { ShowNode(wish); };
    mapManager->ViewMap(wish.campaignProtoId, wish.mapProtoId, {this, showNode});
  }
  while (mapManager->IsLoading()) co_await NextFrame();
  for (const char* view : {"FirstMapPvEView", "SecondMapPvEView", "ThirdMapPvEView"}) {
    if (_app->GetFTUEManager().TriggerEvent(view)) break;
  }
  if (wish.comingBackToMap != ReturningToMapType::FromBattle) TellWhatHasOpened();
}

// After a battle, the node tells the tutorial itself when its lock breaks. In all other cases, this does.
void MapSkyholmRoom::TellWhatHasOpened() {
  const CampaignPrototype& campaign = *mapManager->CurrentCampaign();
  const MapPrototype& map = *mapManager->CurrentMap();
  const std::string node = mapManager->Progress().GetLastAvailableNode(campaign, map);
  if (mapManager->Progress().GetNodeState(map, node) == MapNodeState::Available)
    _app->GetFTUEManager().TriggerEvent(
        "NodeActivated", FTUENodeActivationParam{mapManager, node, map.ProtoID, campaign.ProtoID});
}

// If no map was asked for, or it does not exist any more, this is the map to play next.
MapSkyholmRoomParams MapSkyholmRoom::WhereTo(const RoomParams& param) const {
  if (const auto wish = std::dynamic_pointer_cast<MapSkyholmRoomParams>(param)) {
    const bool isPrevious = IsWayBack(wish->comingBackToMap) && wish->mapNodeId.empty();
    const std::string previous = _app->GetOptionsManager().GetStringSlow(MapManager::PreviousMapKey, "");
    if (_app->GetCampaignManager().GetPrototypeForMap(isPrevious ? previous : wish->mapProtoId)) return *wish;
  }
  return *CampaignSkyholmRoom::NextMap();
}

void MapSkyholmRoom::ShowNode(const MapSkyholmRoomParams& wish) {
  SetLastViewedMapMode();
  if (wish.comingBackToMap == ReturningToMapType::FromFind) _lastViewedMode = -1;
  if (!mapManager->CenterMapOnNode(wish.mapNodeId, wish.selectNode, wish.difficulty, true))
    return SelectLastAvailableNode();
  if (const auto choice = mapManager->ChoiceOfBattles()) choice->ChooseBattle(wish.chosenBattle);
  if (IsWayBack(wish.comingBackToMap))
    MapManager::RememberPlace(wish.campaignProtoId, wish.mapProtoId, wish.mapNodeId);
}

void MapSkyholmRoom::SelectLastAvailableNode() {
  const std::string node =
      mapManager->Progress().GetLastAvailableNode(*mapManager->CurrentCampaign(), *mapManager->CurrentMap());
  mapManager->CenterMapOnNode(node, true, DifficultyLevel::Easy, true);
}

void MapSkyholmRoom::OnSkyholmOpenExtraAction(Action<> completionCallback) {
  mapManager->TryPlayMapChangeAnimations(completionCallback);
}

// --- closing

void MapSkyholmRoom::OnRoomExited(const Ref<SkyholmRoom>& nextRoom) {
  _heardInside.End();
  if (!_app || !mapManager->Enabled()) return;
  SetLastUsedCampaignMode(_app->GetOptionsManager(), _lastViewedMode);
  if (!nextRoom) RememberWayBack();  // the next room's screen keeps its own place
  EndSwitch();
  mapManager->Teardown();
  mapManager->MapCamera = nullptr;
  inside->SetActive(false);
  outside->SetActive(true);
}

// Going back to this screen leads to the same node again.
void MapSkyholmRoom::RememberWayBack() {
  const auto place = std::make_shared<MapSkyholmRoomParams>();
  if (mapManager->CurrentCampaign()) place->campaignProtoId = mapManager->CurrentCampaign()->ProtoID;
  if (mapManager->CurrentMap()) place->mapProtoId = mapManager->CurrentMap()->ProtoID;
  if (mapManager->SelectedNode()) place->mapNodeId = mapManager->SelectedNode()->NodeId();
  if (const auto choice = mapManager->ChoiceOfBattles()) place->chosenBattle = choice->ChosenBattle();
  place->selectNode = true;
  _app->GetUIManager().SetNewDataForLastUI(RoomUIController::UIKey,
                                           std::make_shared<RoomUIController::RoomUIParam>(roomName, place));
}

// --- normal or heroic

void MapSkyholmRoom::SetLastViewedMapMode() {
  const std::string& mapId = mapManager->CurrentMap()->ProtoID;
  const CampaignMap* chapter = mapManager->CurrentCampaign()->GetCampaignMapForMapID(mapId);
  _lastViewedMode = chapter ? chapter->GetModeForMapID(mapId) : -1;
}

int32_t MapSkyholmRoom::GetLastUsedCampaignMode(OptionsManager& options) {
  const int32_t normal = options.GetIntSlow(CampaignModeLastUsed[CampaignMap::NormalMode], -1);
  const int32_t hard = options.GetIntSlow(CampaignModeLastUsed[CampaignMap::HardMode], -1);
  if (hard > 0 && hard > normal) return CampaignMap::HardMode;
  if (normal <= 0) SetLastUsedCampaignMode(options, CampaignMap::NormalMode);
  return CampaignMap::NormalMode;
}

void MapSkyholmRoom::SetLastUsedCampaignMode(OptionsManager& options, int32_t mode) {
  if (mode < 0 || mode >= std::ssize(CampaignModeLastUsed)) return;
  // This mode must count as the newer one, even if the server's time has gone back since the other was used.
  const int32_t other = options.GetIntSlow(CampaignModeLastUsed[1 - mode], -1);
  options.SetIntSlow(CampaignModeLastUsed[mode], std::max(static_cast<int32_t>(ServerTime::Now), other + 1));
}

// --- while the player is here

void MapSkyholmRoom::Listen() {
  EventManager& events = _app->GetEventManager();
  const auto showNode = [this](bool snap) { OffsetCamera(mapManager->mapCameraOffset(), snap); };
  const auto showAll = [this](bool snap) { OffsetCamera(Vec2(0), snap); };
  const auto change = [this](const std::array<std::string, 2>& ids) { SwitchMap(ids[0], ids[1]); };
  _heardInside.On(events, MapManager::MapNodeFocusEventName, {this, showNode});
  _heardInside.On(events, MapManager::MapNodeUnfocusEventName, {this, showAll});
  _heardInside.On(events, MapManager::ViewMapEventName, {this, change});
}

void MapSkyholmRoom::OffsetCamera(Vec2 offset, bool snap) {
  const auto strategy =
      As<CombatCameraOffsetStrategy>(_state->SkyholmCamera()->SwitchMode(CombatCamera::Key::Offset));
  if (!strategy) return;
  snap ? strategy->SnapOffsetCamera(offset) : strategy->OffsetCamera(offset, offsetSeconds);
}

void MapSkyholmRoom::SwitchMap(const std::string& campaignId, const std::string& mapId) {
  if (_switchingMap || mapManager->IsLoading()) {
    return LoggingManager::LogWarning(
        std::string(
            "MapSkyholmRoom: Trying to load another room but we either switichingMap or MapManager is "
            "loading ") +
        (_switchingMap ? "True " : "False ") + (mapManager->IsLoading() ? "True" : "False"));
  }
  _switchingMap = _app->GetUIManager().BlockPump();
  const auto show = [this] {
    if (_lastViewedMode >= 0) SetLastViewedMapMode();
    SelectLastAvailableNode();
    EndSwitch();
  };
  const auto change = [=, this] {
    if (!_switchingMap) return;  // the player has left the room
    OffsetCamera(Vec2(0), true);
    mapManager->ViewMap(campaignId, mapId, {this, show});
  };
  _app->GetFullscreenFadeToColor()->FadeOut(black, curtainSeconds, {this, change});
}

void MapSkyholmRoom::EndSwitch() {
  if (!_switchingMap) return;
  _app->GetUIManager().UnblockPump(*std::exchange(_switchingMap, std::nullopt));
  if (const Ref<FadeToColorController> fade = _app->GetFullscreenFadeToColor())
    fade->FadeIn(black, curtainSeconds, {});
}
