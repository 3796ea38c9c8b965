#pragma once

#include "game/cellar/Event.h"
#include "json/Value.h"

// What the server tells at every return to the hub, for the features that keep a part of it.
struct SkyholmInfo {
  static constexpr EventName<Json::Value> Received{"SkyholmInfo"};
};
