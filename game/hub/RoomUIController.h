#pragma once

#include "engine/toolkit/Label.h"
#include "game/hub/SkyholmRoom.h"
#include "game/ui/framework/UIElement.h"

// A screen that belongs to a room: opening it moves the hub into the room, closing it leads out again.
class BaseRoomUIController : public UIElement {
 public:
  static void Describe(Type<BaseRoomUIController>& type);

  void SetRoom(std::string roomName, std::any roomParam);
  void LeaveRoom();
  static Ref<SkyholmState> GetSkyholmState();
  Ref<SkyholmRoom> GetSkyholmRoom() const;

  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override { OnBackClicked(); }

 protected:
  virtual void OnEnteredRoom() {}
  virtual void OnBackClicked() = 0;

 private:
  Routine EnterRoom(std::string roomName, std::any roomParam);
  std::string _roomName;  // once the room has been asked for
};

// The screen of every room that has none of its own.
class RoomUIController final : public BaseRoomUIController {
 public:
  static constexpr const char* UIKey = "room.ui";
  struct RoomUIParam {
    std::string roomName;
    std::any roomParam;
  };
  static void Describe(Type<RoomUIController>& type);

  Ref<Label> title, note;

  static void Show(const std::string& roomName, const std::any& roomParams, bool attemptUIHistoryRollback);
  void OnEnter(int32_t direction, const std::any& param) override;

 protected:
  void OnEnteredRoom() override;
  void OnBackClicked() override;
};
