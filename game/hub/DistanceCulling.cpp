#include "game/hub/DistanceCulling.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"

static const Json::Registered<DistanceCulling> registered;

void DistanceCulling::Describe(Type<DistanceCulling>& type) {
  type.Base<Component>();
  JSON_FIELDS(DistanceCulling, camera, DistanceMin, DistanceMax);
}

void DistanceCulling::OnFirstFrame() {
  _renderers = Owner().GetAllInTree<Renderer>();
}

void DistanceCulling::OnFrame() {
  if (!camera) return;
  const float distance = Distance(camera->Owner().Position(), Owner().Position());
  const bool isWithin = distance >= DistanceMin && distance <= DistanceMax;
  if (std::exchange(_shouldBeVisible, isWithin) == isWithin) return;
  for (const Ref<Renderer>& renderer : _renderers) {
    if (renderer) renderer->SetEnabled(isWithin);
  }
}
