#include "game/campaign/MapInputHandler.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Touch.h"
#include "game/campaign/MapManager.h"

static const Json::Registered<MapInputHandler> registered;

void MapInputHandler::Describe(Type<MapInputHandler>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapInputHandler, mapManager);
  type.Operation("OnClick", &MapInputHandler::OnClick);
  type.Operation("OnDrag", &MapInputHandler::OnDrag);
  type.Operation("OnDragEnd", &MapInputHandler::OnDragEnd);
  type.Operation("OnScroll", &MapInputHandler::OnScroll);
}

void MapInputHandler::OnClick() {
  mapManager->Tap(Touch::Now().position);
}

void MapInputHandler::OnDrag(Vec2) {
  mapManager->Drag(Touch::Now().position);
}

void MapInputHandler::OnDragEnd() {
  mapManager->EndDrag(Touch::Now().position);
}

void MapInputHandler::OnScroll(float amount) {
  mapManager->ScrollMap(mapManager->scrollFactors * amount);
}
