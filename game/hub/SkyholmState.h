#pragma once

#include "game/app/EventManager.h"
#include "game/app/GameStateManager.h"
#include "game/hub/SkyholmRoom.h"

class Camera;
class FloatersUIController;

// What may be said to the hub when it is entered.
struct SkyholmStateParams {
  std::string startingRoomUI;  // a screen to open at once
  std::any startingRoomUIParam;
  bool UnlockNewChapter = false;
};

// The hub: the player stands in the hall above the clouds, from where every feature is reached. It knows the
// rooms of the hall, and moves the camera into one of them and back.
class SkyholmState final : public OstrelGameState, public IEventListener {
 public:
  static constexpr std::string_view StateKey = "SkyholmState";
  std::string Name() const override { return std::string(StateKey); }
  std::string SceneID() const override;
  void OnStateEntered(const std::any& param) override;
  void OnStateExited() override;
  bool HandleEvent(const IEvent& event) override;

  // --- rooms
  Ref<SkyholmRoom> GetRoom(const std::string& roomName) const;
  Ref<SkyholmRoom> GetActiveRoom() const { return _activeRoom; }
  std::string GetActiveRoomName() const;  // of its object in the scene
  RoutineHandle SwitchToRoom(const std::string& roomName, const std::any& param);
  void LeaveRoom();  // the camera stays
  void CreateRoomLabels();
  void DestroyRoomLabels();

  // --- the camera
  void SnapToCameraNode(const Ref<CombatCameraNode>& node, const Action<>& callback);
  void UnzoomFromTarget(const Action<>& callback);  // back to where it sees the whole hall

  // --- navigation
  static void ReturnToSkyholmUI();
  void GoToUI(const std::string& uiKey, const std::any& uiParam, bool attemptUIHistoryRollback,
              Action<> onComplete);

 private:
  // How the scene's camera looks at the hall.
  struct Overview {
    Vec3 position = Vec3(0);
    Quat rotation = Quat(1, 0, 0, 0);
    float fieldOfView = 60, nearPlane = 0.3f, farPlane = 1000;
  };
  void Continue(std::any param);
  void InitRooms();
  Routine EnterRoom(Ref<SkyholmRoom> room, std::any param);

  Ref<Camera> _camera;  // later: CombatCamera, with the strategies Dolly and Zoom
  Overview _overview;
  bool _zoomed = false;
  Ref<FloatersUIController> _floatersUI;
  std::map<std::string, Ref<SkyholmRoom>> _rooms;
  Ref<SkyholmRoom> _activeRoom;
};
