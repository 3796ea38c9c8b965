#include "game/hub/SkyholmState.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/World.h"
#include "game/app/OstrelApp.h"
#include "game/app/services/MusicManager.h"
#include "game/common/Files.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmUIController.h"
#include "game/hub/SkyholmV2Controller.h"
#include "game/ui/floaters/FloatersUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/popups/FadeToColorController.h"

namespace {

constexpr const char* hubMusic = "backgroundMusicAssetSkyholm";

// A room's screen is about to open: the hub's own would only flash up before it.
bool LeadsIntoRoom(const std::any& param) {
  const auto* params = std::any_cast<std::shared_ptr<SkyholmStateParams>>(&param);
  if (!params) return false;
  const auto* room =
      std::any_cast<std::shared_ptr<RoomUIController::RoomUIParam>>(&(*params)->startingRoomUIParam);
  return room && !(*room)->roomName.empty();
}

}  // namespace

std::string SkyholmState::SceneID() const {
  return Files::launchScene;
}

// --- entering and leaving

void SkyholmState::OnStateEntered(const std::any& param) {
  _camera = Camera::Main();
  if (_camera) {
    const Object& place = _camera->Owner();
    _overview = {place.Position(), place.Rotation(), _camera->fieldOfView, _camera->nearPlane,
                 _camera->farPlane};
  }
  _zoomed = false;
  App().SetDeviceCanSleep(true);

  UIManager& ui = App().GetUIManager();
  const Ref<Object> floaters = ui.ReplaceLayer(UILayerEnums::FloatersLayer, FloatersUIController::UIKey);
  _floatersUI = floaters ? floaters->Get<FloatersUIController>() : nullptr;
  if (_floatersUI) _floatersUI->EnableLayer(static_cast<int32_t>(FloatersUIController::FloaterType::Other));

  if (LeadsIntoRoom(param)) return Continue(param);
  const Action<> onShown(this, [this, param] { Continue(param); });
  ui.GoBackToUIWithNewDataOrCreate(SkyholmUIController::UIKey, param, 0, UILayerEnums::ZozErevTopBarLayer,
                                   true, nullptr, onShown);
}

void SkyholmState::Continue(std::any param) {
  MusicManager& music = App().GetMusicManager();
  if (music.HasMusicTrack(hubMusic)) music.PlayMusic(music.GetMusicTrack(hubMusic), true, 3, true);
  App().GetEventManager().AddListener(this, SkyholmUIController::SkyholmUICreatedEvent);
  // later: GenericServerMessageHandler::QueueMessagePopups
  InitRooms();
  // later: the links "vorsk://skyholm"
  // later: the return sequence: login rewards, refunds, map changes, what the tutorial wants
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
  const auto* params = std::any_cast<std::shared_ptr<SkyholmStateParams>>(&param);
  if (params && !(*params)->startingRoomUI.empty())
    GoToUI((*params)->startingRoomUI, (*params)->startingRoomUIParam, false, {});
}

void SkyholmState::InitRooms() {
  _rooms.clear();
  // later: the scene's CharacterSpawner
  for (const Ref<SkyholmRoom>& room : World::FindAll<SkyholmRoom>()) {
    if (_rooms.try_emplace(room->roomName, room).second) room->Setup(App());
  }
  CreateRoomLabels();
}

void SkyholmState::OnStateExited() {
  App().SetDeviceCanSleep(false);
  App().GetEventManager().DetachListener(this, SkyholmUIController::SkyholmUICreatedEvent);
  DestroyRoomLabels();
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::FloatersLayer);
  LeaveRoom();
  for (const auto& [name, room] : _rooms) {
    if (room) room->Teardown();
  }
  _rooms.clear();
  _camera = nullptr;
}

bool SkyholmState::HandleEvent(const IEvent& event) {
  if (event.Is(SkyholmUIController::SkyholmUICreatedEvent) && !_zoomed) CreateRoomLabels();
  return false;
}

// --- rooms

Ref<SkyholmRoom> SkyholmState::GetRoom(const std::string& roomName) const {
  const auto room = _rooms.find(roomName);
  return room == _rooms.end() ? nullptr : room->second;
}

std::string SkyholmState::GetActiveRoomName() const {
  return _activeRoom ? _activeRoom->Owner().Name() : "";
}

RoutineHandle SkyholmState::SwitchToRoom(const std::string& roomName, const std::any& param) {
  const Ref<SkyholmRoom> room = GetRoom(roomName);
  if (!room) return {};
  SnapToCameraNode(room->cameraNode, {});
  return App().CoroutineRunner().Start(EnterRoom(room, param), this);
}

Routine SkyholmState::EnterRoom(Ref<SkyholmRoom> room, std::any param) {
  if (const Ref<SkyholmRoom> previous = std::exchange(_activeRoom, nullptr)) previous->RoomExited(room);
  _activeRoom = room;
  co_await room->RoomEntered(std::move(param));
}

void SkyholmState::LeaveRoom() {
  if (const Ref<SkyholmRoom> room = std::exchange(_activeRoom, nullptr)) room->RoomExited(nullptr);
}

void SkyholmState::CreateRoomLabels() {
  DestroyRoomLabels();
  for (const auto& [name, room] : _rooms) {
    if (room) room->ShowLabel();
  }
}

void SkyholmState::DestroyRoomLabels() {
  App().GetSkyholmController().DestroyLabels();
}

// --- the camera

void SkyholmState::SnapToCameraNode(const Ref<CombatCameraNode>& node, const Action<>& callback) {
  if (!node || !_camera) return;
  _zoomed = true;
  Object& place = _camera->Owner();
  place.SetPosition(node->Owner().Position());
  place.SetRotation(node->Owner().Rotation());
  _camera->fieldOfView = node->fov;
  _camera->nearPlane = node->nearClipPlane;
  _camera->farPlane = node->farClipPlane;
  callback();
  DestroyRoomLabels();
  if (_floatersUI) _floatersUI->HideAll();
}

void SkyholmState::UnzoomFromTarget(const Action<>& callback) {
  // later: the event "ReturnToMainMenu", the sound "CameraTransition"
  if (!_camera) return;
  _zoomed = false;
  Object& place = _camera->Owner();
  place.SetPosition(_overview.position);
  place.SetRotation(_overview.rotation);
  _camera->fieldOfView = _overview.fieldOfView;
  _camera->nearPlane = _overview.nearPlane;
  _camera->farPlane = _overview.farPlane;
  callback();
  const Ref<FadeToColorController> fade = App().GetFullscreenFadeToColor();
  const Action<> showFloaters(_floatersUI.Get(), &FloatersUIController::ShowAll);
  if (fade && _floatersUI) fade->AddCallbackOnFadeComplete(showFloaters);
}

// --- navigation

void SkyholmState::ReturnToSkyholmUI() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const auto state = As<SkyholmState>(app->GetGameStateManager().GetCurrentState());
  if (!state) return app->SwitchToState(std::string(StateKey));
  FlowHelpers::CreateReturnToSkyholmChain(app->GetUIManager(), "Return to Skyholm",
                                          FlowHelpers::Transition::FadeOutInViaBlack)
      ->Commit();
}

void SkyholmState::GoToUI(const std::string& uiKey, const std::any& uiParam, bool attemptUIHistoryRollback,
                          Action<> onComplete) {
  FlowHelpers::CreateGoToUiChain(App().GetUIManager(), "SkyholmState - Go to UI " + uiKey, uiKey, uiParam,
                                 attemptUIHistoryRollback, std::move(onComplete), true)
      ->Commit();
}
