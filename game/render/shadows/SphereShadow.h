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

// A piece of ground that darkens under four spheres: a figure's hands and feet.
class SphereShadow final : public FigureShadow {
 public:
  static void Describe(Type<SphereShadow>& type);

  std::string shaderPath = "Vantor/VFX/Sphere Shadow";
  std::vector<ShadowSphereOccluder> sphereOccluders;
  bool rotateWithObject = false;
  SphereShadowPlaneType planeType = SphereShadowPlaneType::Disk;
  Vec2 size = Vec2(3);  // a disk's radius is the first
  int32_t widthSegments = 5, heightSegments = 11;

  void SetupSphereOccluders();  // with hands and feet
  void Setup();                 // with those of its layout; hands and feet if that names none
  void OnLateFrame() override;

 private:
  void BuildMesh();

  Mesh _shadowMesh;
  std::optional<Material> _shadowMaterial;
};
