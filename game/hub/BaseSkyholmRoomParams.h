#pragma once

#include "json/Value.h"

// What a room is entered with. As JSON it travels in a "ui://show" address, where its keys begin with
// "room_".
struct BaseSkyholmRoomParams {
  virtual ~BaseSkyholmRoomParams() = default;

  std::string cutscene;  // is played first, when the hub is entered with it

  virtual Json::Value ToJsonObject() const { return Json::Value::Object({{"room_cutscene", cutscene}}); }
  virtual void FromJsonObject(const Json::Value& json) { cutscene = json["room_cutscene"].Text(); }

  // Null when the object says nothing of a room.
  template <class T>
  static std::shared_ptr<T> FromJsonObject(const Json::Value& json) {
    for (const auto& [key, value] : json.Members()) {
      if (!key.starts_with("room_")) continue;
      const auto params = std::make_shared<T>();
      static_cast<BaseSkyholmRoomParams&>(*params).FromJsonObject(json);
      return params;
    }
    return nullptr;
  }
};

// Of any kind, or none. A room finds its own kind with std::dynamic_pointer_cast.
using RoomParams = std::shared_ptr<BaseSkyholmRoomParams>;
