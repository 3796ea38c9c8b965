#include "game/common/hexgrid/Hex.h"

#include "engine/drawing/Renderer.h"

static const Json::Registered<Hex> registered;

void Hex::Describe(Type<Hex>& type) {
  type.Base<Component>();
  type.Field("GridSize", &Hex::GridSize);
  type.Field("MaterialToUse", &Hex::MaterialToUse);
}

void Hex::OnFirstFrame() {
  const Ref<Object> model = Object::Create("HexModel", &Owner());
  model->ResetLocalPlace();
  auto& renderer = model->Add<MeshRenderer>();
  renderer.SetSharedMaterials({MaterialToUse});
  renderer.castsShadows = false;
  _model = &model->Add<HexModel>();
  _model->GridSize = GridSize;
}
