#pragma once

#include "json/Value.h"

// The parameters for entering a room. As JSON they can be part of a "ui://show" address, where their keys
// begin with "room_".
struct BaseSkyholmRoomParams {
  virtual ~BaseSkyholmRoomParams() = default;

  std::string cutscene;  // played first when the hub is entered with these

  virtual Json::Value ToJsonObject() const { return Json::Value::Object({{"room_cutscene", cutscene}}); }
  virtual void FromJsonObject(const Json::Value& json) { cutscene = json["room_cutscene"].Text(); }

  // Null if the object contains no keys for a room.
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

// Parameters of any kind, or null. A room gets its own kind with std::dynamic_pointer_cast.
using RoomParams = std::shared_ptr<BaseSkyholmRoomParams>;
