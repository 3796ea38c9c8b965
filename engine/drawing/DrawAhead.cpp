#include "engine/drawing/DrawAhead.h"

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

void DrawAhead(const Renderer& renderer) {
  const auto* bent = dynamic_cast<const SkinnedRenderer*>(&renderer);
  const auto* plain = dynamic_cast<const MeshRenderer*>(&renderer);
  const Mesh* mesh = bent ? bent->mesh.Get() : plain ? plain->UsedMesh() : nullptr;
  if (!mesh) return;
  const Shader::Variant variant = bent ? Shader::Variant::Bones : Shader::Variant::One;
  for (const Ref<Material>& material : renderer.UsedMaterials()) {
    if (!material) continue;
    for (int32_t pass = 0; pass < material->PassCount(); ++pass) {
      if (material->Use(pass, variant, &renderer.Block())) mesh->Draw(0, 0);
    }
  }
}
