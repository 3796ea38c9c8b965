#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Object.h"
#include "game/common/hexgrid/HexModel.h"

// A tile that shows one cell of the grid. Its size may be set until its first frame.
class Hex final : public Component {
 public:
  static void Describe(Type<Hex>& type);

  float GridSize = 1;
  Ref<Material> MaterialToUse;

  Ref<HexModel> Model() const { return _model; }

  void OnFirstFrame() override;

 private:
  Ref<HexModel> _model;
};
