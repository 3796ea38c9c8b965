#include "game/render/Ring.h"

#include "engine/drawing/Renderer.h"
#include "game/render/GenerateMesh.h"

static const Json::Registered<Ring> registered;

void Ring::Describe(Type<Ring>& type) {
  type.Base<Component>();
  JSON_FIELDS(Ring, material, color);
  type.Operation("SetRingEnabled", &Ring::SetRingEnabled);
  type.Operation("SetRingColor", &Ring::SetRingColor);
}

void Ring::OnCreated() {
  GenerateMesh::Plane(_mesh, {});
}

void Ring::OnLateFrame() {
  static const PropertyName colorName("_Color");
  _properties.SetColor(colorName, color);
  DrawOnce::Mesh(&_mesh, Trs(Owner().Position(), Quat(1, 0, 0, 0), Owner().LocalScale()), material,
                 Owner().Layer(), nullptr, 0, &_properties);
}
