#include "game/hub/SkyholmState.h"

#include "engine/objects/World.h"
#include "game/cellar/Files.h"
#include "game/combat/view/camera/CombatCameraNode.h"
#include "game/combat/view/camera/CombatCameraZoomStrategy.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/CombatCameraDollyStrategy.h"
#include "game/hub/SkyholmScreen.h"
#include "game/hub/SkyholmV2Controller.h"
#include "game/profile/LoginRewardManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SkyholmInfo.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"

static const Json::Registered<SkyholmState> registered;

const char* const SkyholmState::PopupSequence = PopupManager::HubTendrilId;

Ref<SkyholmState> SkyholmState::Current() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  return app ? As<SkyholmState>(app->GetGameStateManager().GetCurrentState()) : nullptr;
}

std::string SkyholmState::SceneID() const {
  return Files::launchScene;
}

// --- entering and leaving

void SkyholmState::Listen() {
  _heard.End();  // this runs twice if the player leaves and comes back at once
  EventManager& events = App().GetEventManager();
  _heard.On(events, Profile::TransactionSuccessfulEventName, {this, &SkyholmState::ShowMissionAlerts});
  _heard.On(events, LoginRewardManager::LoginRewardProfileDataUpdatedEvent,
            {this, &SkyholmState::AutoShowLoginBonuses});
  _heard.On(events, SkyholmScreen::SkyholmUICreatedEvent, {this, &SkyholmState::OnSkyholmUICreated});
  _heard.On(events, SkyholmScreen::SkyholmUIRemovedEvent, {this, &SkyholmState::OnSkyholmUIRemoved});
  _heard.On(events, SkyholmInfo::Received, {this, &SkyholmState::OnReturnToSkyholmShowNewAlliance});
  const auto sceneEnded = [this] {
    if (_skyholmUIPresent && !_activeRoom) CreateRoomLabels();
  };
  _heard.On(events, CutsceneUIController::EVENT_CUTSCENE_ENDED, {this, sceneEnded});
}

void SkyholmState::InitRooms() {
  _rooms.clear();
  const Ref<CharacterSpawner> spawner = World::FindFirst<CharacterSpawner>();
  for (const Ref<SkyholmRoom>& room : World::FindAll<SkyholmRoom>()) {
    if (_rooms.contains(room->roomName)) continue;
    room->Setup(App(), spawner);
    _rooms[room->roomName] = room;
  }
  ShowOverview();
  if (const auto dolly = _camera ? As<CombatCameraDollyStrategy>(_camera->CurrentStrategy()) : nullptr)
    dolly->Setup();
}

void SkyholmState::OnStateExited() {
  App().SetDeviceCanSleep(false);
  _returning.Stop();
  _skyholmUIPresent = _switchingOutToStartingRoom = false;
  _calledLoginRewardsShow = _showingEscrowRefundDialog = false;
  App().GetURLHandler().RemoveURLConfig(_urlHandle);
  _heard.End();
  DestroyRoomLabels();
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::FloatersLayer);
  LeaveRoom();
  for (const auto& [name, room] : std::exchange(_rooms, {})) {
    if (room) room->Teardown();
  }
  if (const Ref<CombatCamera> camera = std::exchange(_camera, nullptr)) camera->Teardown();
}

// --- rooms

Ref<SkyholmRoom> SkyholmState::GetRoom(const std::string& roomName) const {
  return _rooms.contains(roomName) ? _rooms.at(roomName) : nullptr;
}

std::string SkyholmState::GetActiveRoomName() const {
  return _activeRoom ? _activeRoom->Owner().Name() : "";
}

RoutineHandle SkyholmState::SwitchToRoom(const std::string& roomName, const RoomParams& param) {
  const Ref<SkyholmRoom> room = GetRoom(roomName);
  if (!room) return {};
  SnapToCameraNode(room->cameraNode);
  _entering.Stop();
  return _entering = App().CoroutineRunner().Start(EnterRoom(room, param), room.Get());
}

Routine SkyholmState::EnterRoom(Ref<SkyholmRoom> room, RoomParams param) {
  if (const Ref<SkyholmRoom> previous = std::exchange(_activeRoom, nullptr)) previous->RoomExited(room);
  _activeRoom = room;
  co_await room->RoomEntered(std::move(param));
}

void SkyholmState::LeaveRoom() {
  _entering.Stop();  // otherwise the room would be marked as entered after the player has left
  if (const Ref<SkyholmRoom> room = std::exchange(_activeRoom, nullptr)) room->RoomExited(nullptr);
}

// A cutscene is shown without labels. When it ends, they come back.
void SkyholmState::CreateRoomLabels() {
  DestroyRoomLabels();
  if (App().GetCutsceneManager().CurrentCutscene()) return;
  for (const auto& [name, room] : _rooms) {
    if (room) room->ShowLabel();
  }
}

void SkyholmState::DestroyRoomLabels() {
  App().GetSkyholmController().DestroyLabels();
}

// --- the camera

void SkyholmState::ShowOverview() {
  if (_camera) _camera->SwitchMode(CombatCamera::Key::Dolly);
}

void SkyholmState::SnapToCameraNode(const Ref<CombatCameraNode>& node, const Action<>& callback) {
  if (!node || !_camera) return;
  if (const auto zoom = As<CombatCameraZoomStrategy>(_camera->GetStrategy(CombatCamera::Key::Zoom))) {
    zoom->Snap(*node, callback);
    _camera->SwitchMode(CombatCamera::Key::Zoom);
  }
  if (_floatersUI) _floatersUI->HideAll();
}

void SkyholmState::UnzoomFromTarget(const Action<>& callback) {
  EventManager& events = App().GetEventManager();
  events.QueueEvent(ReturnToMainMenuEventName);
  if (!_camera || !_camera->GetStrategy(CombatCamera::Key::Zoom)) return;
  events.QueueEvent(UISoundManager::PlayUISoundEventName, "CameraTransition");
  ShowOverview();
  for (const auto& [name, room] : _rooms) {
    if (room) room->SpawnAmbientCharacters();  // a hero may have joined, or have a new rank
  }
  callback();
  const Ref<FadeToColorController> fade = App().GetFullscreenFadeToColor();
  if (fade && _floatersUI)
    fade->AddCallbackOnFadeComplete({_floatersUI.Get(), &FloatersUIController::ShowAll});
}
