#pragma once

#include "game/hub/SkyholmRoom.h"
#include "game/ui/framework/UIElement.h"

// A screen that belongs to a room. Opening it moves the hub into the room, and closing it leads out again.
class BaseRoomUIController : public UIElement {
 public:
  static void Describe(Type<BaseRoomUIController>& type);

  void SetRoom(std::string roomName, RoomParams roomParam);
  void LeaveRoom();
  static Ref<SkyholmState> GetSkyholmState();
  Ref<SkyholmRoom> GetSkyholmRoom() const;
  template <class T>
  Ref<T> GetSkyholmRoom() const {
    return As<T>(GetSkyholmRoom());
  }

  using UIElement::OnExit;
  void OnExit(int32_t direction) override;
  void OnBack() override { OnBackClicked(); }

 protected:
  virtual void OnEnteredRoom() {}
  virtual void OnBackClicked() = 0;

 private:
  Routine EnterRoom(std::string roomName, RoomParams roomParam);
  std::string _roomName;  // set once the room has been requested
};
