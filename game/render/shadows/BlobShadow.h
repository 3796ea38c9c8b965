#pragma once

#include "engine/drawing/Mesh.h"
#include "game/render/shadows/FigureShadow.h"

class Renderer;

// A soft disk under a figure's hips, which shrinks and fades as they rise.
class BlobShadow final : public FigureShadow {
 public:
  static void Describe(Type<BlobShadow>& type);

  Ref<Shader> shadowShader;
  // The minimum applies when the hips are highest, the maximum when they are lowest.
  float minAlpha = 0.2f, maxAlpha = 0.8f;
  float minSize = 0.5f, maxSize = 1;
  float minHeight = 0.5f, maxHeight = 0.5f;  // how far these heights are below and above the hips at rest
  int32_t numSegments = 16;
  std::string centerBoneName = "Base_Hips";

  void Setup();
  void OnLateFrame() override;

 private:
  Ref<Object> _center;
  float _heightOffset = 0;  // of the hips at rest
  std::vector<Ref<Renderer>> _renderers;
  Mesh _shadowMesh;
  std::optional<Material> _shadowMaterial;
};
