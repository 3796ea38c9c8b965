#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Component.h"

// A colored square on the ground, which is as large as its object's scale, and never rotates. The material
// makes it look like a ring.
class Ring final : public Component {
 public:
  static void Describe(Type<Ring>& type);

  Ref<Material> material;
  Color color;

  void SetRingEnabled(bool enabled) { SetEnabled(enabled); }
  void SetRingColor(Color ringColor) { color = ringColor; }

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  Mesh _mesh;
  Properties _properties;
};
