#pragma once

#include "game/cellar/Event.h"
#include "json/Value.h"

// What the server sends whenever the player returns to the hub. Features read their own parts of it.
struct SkyholmInfo {
  static const EventName<SkyholmInfo> Received;

  Json::Value reply;
  int64_t askedAt = 0;  // by the server's time
};

inline constexpr EventName<SkyholmInfo> SkyholmInfo::Received{"SkyholmInfo"};
