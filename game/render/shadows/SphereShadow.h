#pragma once

#include "engine/drawing/Mesh.h"
#include "game/render/shadows/FigureShadow.h"

JSON_ENUM(SphereShadowPlaneType, Disk, Plane);

struct ShadowSphereOccluder {
  static void Describe(Type<ShadowSphereOccluder>& type);

  std::string boneName;
  float radius = 0;
  Ref<Object> transform;  // the bone, once it has been found
};

// A piece of ground that gets dark under four spheres, which stand for a figure's hands and feet.
class SphereShadow final : public FigureShadow {
 public:
  static void Describe(Type<SphereShadow>& type);

  std::string shaderPath = "Vantor/VFX/Sphere Shadow";
  std::vector<ShadowSphereOccluder> sphereOccluders;
  bool rotateWithObject = false;
  SphereShadowPlaneType planeType = SphereShadowPlaneType::Disk;
  Vec2 size = Vec2(3);  // for a disk, x is the radius
  int32_t widthSegments = 5, heightSegments = 11;

  void SetupSphereOccluders();  // uses hands and feet
  void Setup();                 // uses the layout's spheres; hands and feet if it has none
  void OnLateFrame() override;

 private:
  void BuildMesh();

  Mesh _shadowMesh;
  std::optional<Material> _shadowMaterial;
};
