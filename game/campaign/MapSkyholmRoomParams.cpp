#include "game/campaign/MapSkyholmRoomParams.h"

#include "json/Converter.h"

Json::Value MapSkyholmRoomParams::ToJsonObject() const {
  const Json::Value json = BaseSkyholmRoomParams::ToJsonObject();
  json.SetItem("room_campaignProtoId", campaignProtoId);
  json.SetItem("room_mapProtoId", mapProtoId);
  json.SetItem("room_mapNodeId", mapNodeId);
  json.SetItem("room_difficulty", std::string(Json::NameOf(difficulty)));
  json.SetItem("room_comingBackToMap", std::string(Json::NameOf(comingBackToMap)));
  return json;
}

void MapSkyholmRoomParams::FromJsonObject(const Json::Value& json) {
  BaseSkyholmRoomParams::FromJsonObject(json);
  campaignProtoId = json["room_campaignProtoId"].Text();
  mapProtoId = json["room_mapProtoId"].Text();
  mapNodeId = json["room_mapNodeId"].Text();
  selectNode = json["room_selectNode"].AsBoolean();
  difficulty = Json::Converter::AsEnum(json["room_difficulty"], DifficultyLevel::Easy);
  comingBackToMap = Json::Converter::AsEnum(json["room_comingBackToMap"], ReturningToMapType::None);
}
