#pragma once

#include "game/cellar/Listening.h"
#include "game/cellar/URLHandler.h"
#include "game/hub/SkyholmRoom.h"
#include "game/shell/GameStateManager.h"
#include "json/OrderedMap.h"

class CombatCamera;
class FloatersUIController;

// Optional parameters for entering the hub. They are passed as a shared pointer.
struct SkyholmStateParams {
  std::string startingRoomUI;  // a screen to open at once
  std::any startingRoomUIParam;
  bool UnlockNewChapter = false;
};

// Why the player comes back to the campaign map.
JSON_ENUM(ReturningToMapType, None, BackButton, FromBattle, FromPvPBattle, FromFind);

// The hub, from which the player reaches every feature. This state knows the rooms, moves the camera into one
// of them and back, and shows what has waited for the player's return.
class SkyholmState final : public OstrelGameState {
 public:
  static constexpr std::string_view StateKey = "SkyholmState";
  static const char* const PopupSequence;  // for the pop-ups that wait for the player here
  static constexpr EventName<> ReturnToMainMenuEventName{"ReturnToMainMenu"};

  static Ref<SkyholmState> Current();  // null while the game is somewhere else

  std::string Name() const override { return std::string(StateKey); }
  std::string SceneID() const override;
  void OnStateEntered(const std::any& param) override;  // screen/SkyholmStateReturn.cpp
  void OnStateExited() override;
  void OnUpdate() override;  // in the same file

  // --- rooms
  Ref<SkyholmRoom> GetRoom(const std::string& roomName) const;
  Ref<SkyholmRoom> GetActiveRoom() const { return _activeRoom; }
  std::string GetActiveRoomName() const;  // the name of its object in the scene
  RoutineHandle SwitchToRoom(const std::string& roomName, const RoomParams& param);
  void LeaveRoom();  // the camera stays
  void CreateRoomLabels();
  void DestroyRoomLabels();

  // --- the camera
  Ref<CombatCamera> SkyholmCamera() const { return _camera; }
  void SnapToCameraNode(const Ref<CombatCameraNode>& node, const Action<>& callback = {});
  void UnzoomFromTarget(const Action<>& callback = {});  // back to the overview

  // --- returning to show a room (screen/SkyholmStateReturn.cpp)
  static void ReturnToLookAt(const std::string& roomName);  // even if it is beyond the edge of the screen
  bool IsShowingRoom() const;                               // since then, until the hub's screen is left

  // --- the ways to the features (SkyholmStateFeatures.cpp), each of which has registered its SkyholmDoor
  static void ReturnToSkyholmUI();
  void GoToUI(const std::string& uiKey, const std::any& uiParam, bool attemptUIHistoryRollback,
              Action<> onComplete = {});
  void OpenHeroes();
  void OpenSuperteams();
  void OpenStore(const URLHandler::Arguments& arguments = {});
  void OpenOptions(const URLHandler::Arguments& arguments = {});
  void OpenNews();
  void OpenAlliance();
  void OpenAllianceMission();
  void OpenPvP(const URLHandler::Arguments& arguments = {});

 private:
  using Params = std::shared_ptr<SkyholmStateParams>;

  void Continue(const Params& params);  // screen/SkyholmStateReturn.cpp
  void Listen();
  void InitRooms();
  void ShowOverview();
  Routine EnterRoom(Ref<SkyholmRoom> room, RoomParams param);

  void HandleURL(const std::string& url, const URLHandler::Arguments& query, bool& shouldSwallowURL);
  bool IsReadyForAlliances();

  // --- coming back (screen/SkyholmStateReturn.cpp)
  Routine OnReturnToSkyholm(Params params);
  Routine OpenStartingScreen(Params params);
  void ShowReturnPopups(const Params& params, const Ref<SkyholmRoom>& initialRoom);
  void QueueRoomFollowUp();
  void OnSkyholmUICreated();
  void OnSkyholmUIRemoved() { _skyholmUIPresent = _calledLoginRewardsShow = _isShowingRoom = false; }
  bool IsTutorialOver() const;
  bool MayInterrupt() const;
  void OpenSpecialOffers();
  void AutoShowLoginBonuses();
  void OnReturnToSkyholmShowNewAlliance();
  void ShowMissionAlerts();
  void ProcessRefundablesInEscrow();
  void LookAtRoom();

  Ref<CombatCamera> _camera;
  Ref<FloatersUIController> _floatersUI;
  Json::OrderedMap<Ref<SkyholmRoom>> _rooms;
  Ref<SkyholmRoom> _activeRoom;
  Vec2 _window = Vec2(0);  // the size for which the camera was placed
  RoutineHandle _entering, _returning;
  URLHandler::URLConfigHandle _urlHandle;
  Listening _heard;
  bool _skyholmUIPresent = false, _switchingOutToStartingRoom = false, _isShowingRoom = false;
  bool _calledLoginRewardsShow = false;  // since the hub's screen was made
  bool _showingEscrowRefundDialog = false;
};
