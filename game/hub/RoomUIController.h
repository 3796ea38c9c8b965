#pragma once

#include "game/hub/BaseRoomUIController.h"

// The screen for all rooms that have none of their own.
class RoomUIController final : public BaseRoomUIController {
 public:
  static constexpr const char* UIKey = "room.ui";
  static void Describe(Type<RoomUIController>& type);

  struct RoomUIParam {
    std::string roomName;
    RoomParams roomParam;

    static std::shared_ptr<RoomUIParam> In(const std::any& param);  // null if it is something else
  };

  static void Show(const std::string& roomName, const RoomParams& roomParams, bool attemptUIHistoryRollback);
  void OnEnter(int32_t direction, const std::any& param) override;

 protected:
  void OnBackClicked() override;
};
