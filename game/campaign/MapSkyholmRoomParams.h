#pragma once

#include "game/hub/SkyholmState.h"

// The place of a battle in the list of its node.
JSON_ENUM(DifficultyLevel, Easy, Medium, Hard);

// Which map the map room shows, and which node. Without a node, it is the one to fight next, or, if the
// player comes back from somewhere, the one that was shown last.
struct MapSkyholmRoomParams final : BaseSkyholmRoomParams {
  std::string campaignProtoId, mapProtoId, mapNodeId;
  bool selectNode = false;  // read from JSON, but not written to it
  DifficultyLevel difficulty = DifficultyLevel::Easy;
  std::string chosenBattle;  // for the way back to a node with several; never in JSON
  ReturningToMapType comingBackToMap = ReturningToMapType::None;

  Json::Value ToJsonObject() const override;
  void FromJsonObject(const Json::Value& json) override;
};
