#include "game/render/shadows/SphereShadow.h"

#include "game/render/GenerateMesh.h"

namespace {

const Json::Registered<SphereShadow> registered;

Ref<Object> FindChildRecursive(Object& parent, const std::string& name) {
  Ref<Object> found;
  parent.VisitTree([&](Object& object) {
    if (!found && (name.empty() || object.Name() == name)) found = &object;
    return !found;
  });
  return found;
}

}  // namespace

void ShadowSphereOccluder::Describe(Type<ShadowSphereOccluder>& type) {
  JSON_FIELDS(ShadowSphereOccluder, boneName, radius);
}

void SphereShadow::Describe(Type<SphereShadow>& type) {
  type.Base<FigureShadow>();
  JSON_FIELDS(SphereShadow, shaderPath, sphereOccluders, rotateWithObject, planeType, size, widthSegments,
              heightSegments);
  type.Operation("Setup", &SphereShadow::Setup);
}

void SphereShadow::SetupSphereOccluders() {
  sphereOccluders = {{"Base_LeftHand", 0.25f},
                     {"Base_RightHand", 0.25f},
                     {"Base_LeftFoot", 0.35f},
                     {"Base_RightFoot", 0.35f}};
  Setup();
}

void SphereShadow::Setup() {
  if (sphereOccluders.empty()) return SetupSphereOccluders();
  TakeOver();
  _shadowMaterial.emplace(Shader::Find(shaderPath));
  BuildMesh();
  // Search its own bones first: other figures below its parent may have bones with the same names.
  for (ShadowSphereOccluder& occluder : sphereOccluders) {
    occluder.transform = FindChildRecursive(Owner(), occluder.boneName);
    if (!occluder.transform && Owner().Parent()) {
      occluder.transform = FindChildRecursive(*Owner().Parent(), occluder.boneName);
    }
  }
}

void SphereShadow::BuildMesh() {
  if (planeType == SphereShadowPlaneType::Disk) {
    GenerateMesh::Disk(_shadowMesh, {.radius = size.x,
                                     .ringSegments = widthSegments,
                                     .thetaSegments = heightSegments,
                                     .halfRotation = true});
  } else {
    GenerateMesh::Plane(_shadowMesh, {.width = size.x,
                                      .height = size.y,
                                      .widthSegments = widthSegments,
                                      .heightSegments = heightSegments});
  }
}

void SphereShadow::OnLateFrame() {
  static const PropertyName names[] = {"_Sphere0", "_Sphere1", "_Sphere2", "_Sphere3"};
  if (!_shadowVisible || !_shadowMaterial) return;
  Vec4 sphere(0);  // a missing one repeats the one before
  for (size_t i = 0; i < std::size(names); ++i) {
    const Ref<Object> bone = i < sphereOccluders.size() ? sphereOccluders[i].transform : nullptr;
    if (bone && bone->Active()) sphere = Vec4(bone->Position(), sphereOccluders[i].radius);
    _props.SetVector(names[i], sphere);
  }
  Draw(_shadowMesh, Owner().Position(), rotateWithObject ? Owner().Rotation() : Quat(1, 0, 0, 0), Vec3(1),
       *_shadowMaterial);
}
