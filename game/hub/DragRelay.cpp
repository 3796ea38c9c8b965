#include "game/hub/DragRelay.h"

#include "engine/drawing/Camera.h"
#include "engine/toolkit/Touch.h"

static const Json::Registered<DragRelay> registered;

void DragRelay::Describe(Type<DragRelay>& type) {
  type.Base<Component>();
  type.Operation("OnDrag", &DragRelay::OnDrag);
  type.Operation("OnDragEnd", &DragRelay::OnDragEnd);
}

void DragRelay::OnDrag(Vec2 delta) {
  if (const Ref<Camera> camera = Camera::Main()) camera->Owner().Send(TouchMessage::Drag, delta);
}

void DragRelay::OnDragEnd() {
  if (const Ref<Camera> camera = Camera::Main()) camera->Owner().Send(TouchMessage::DragEnd);
}
