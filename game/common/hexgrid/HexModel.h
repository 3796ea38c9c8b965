#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/objects/Component.h"

// Gives the renderer beside it a flat hexagon with two corners along z.
class HexModel final : public Component {
 public:
  static void Describe(Type<HexModel>& type);

  float GridSize = 1;  // from the middle to a corner

  static std::unique_ptr<Mesh> CreateHexMesh(float size);

  void OnFirstFrame() override;
};
