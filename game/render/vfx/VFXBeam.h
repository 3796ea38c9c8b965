#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "game/render/vfx/VFXBase.h"

// A strip that grows from the start to the end in `life / speed` seconds, and changes its color meanwhile.
//
//   {"class": "VFXBeam", "type": "WorldStart", "life": 0.5, "speed": 4, "fadeOutWhenDead": true,
//    "beamMaterial": "Materials/Beam", "beamWidth": 0.3, "beamHeight": 0.3, "endCap": "Head"}
class VFXBeam final : public VFXBase {
 public:
  static void Describe(Type<VFXBeam>& type);

  bool trackPoints = true;  // follows the attachments
  Ref<Material> beamMaterial;
  float beamWidth = 1, beamHeight = 1;
  int32_t beamNumSegments = 1;
  float speed = 1;
  Ref<Object> startCap, endCap;  // placed at the start and at the growing end
  Color startColor, endColor;

  void Dye(Color dye);

 private:
  void OnStartEffect(Vec3 start, Vec3 end) override;
  void OnUpdate() override;

  void Follow();
  void Fade();
  void UpdateGeometry();
  void RenderGeometry();
  void PlaceCaps();

  Vec3 _startPos = Vec3(0), _endPos = Vec3(0);
  float _grown = 0;                 // the part of the way that it has grown
  std::optional<float> _fadeTimer;  // remaining seconds
  Mesh _mesh;
  Properties _materialProperties;
};
