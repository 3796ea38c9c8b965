#include "game/render/shadows/BlobShadow.h"

#include "game/render/Body.h"
#include "game/render/GenerateMesh.h"
#include "game/render/motion/CharacterAnimationController.h"

static const Json::Registered<BlobShadow> registered;

void BlobShadow::Describe(Type<BlobShadow>& type) {
  type.Base<FigureShadow>();
  JSON_FIELDS(BlobShadow, shadowShader, minAlpha, maxAlpha, minSize, maxSize, minHeight, maxHeight,
              numSegments, centerBoneName);
  type.Operation("Setup", &BlobShadow::Setup);
}

void BlobShadow::Setup() {
  TakeOver();
  _shadowMaterial.emplace(shadowShader ? shadowShader : Shader::Find("Vantor/VFX/Blob Shadow"));
  GenerateMesh::Disk(_shadowMesh, {.ringSegments = 2,
                                   .thetaSegments = numSegments,
                                   .colors = {Color32(), Color32(), Color32(255, 255, 255, 0)}});
  const Ref<CharacterAnimationController> bones = Owner().Get<CharacterAnimationController>();
  _center = bones && !centerBoneName.empty() ? bones->GetBoneTransform(centerBoneName) : nullptr;
  _heightOffset = _center ? Distance(Owner().Position(), _center->Position()) : 0;
  _renderers = Body::Of(Owner());
}

void BlobShadow::OnLateFrame() {
  if (!_shadowVisible || !_shadowMaterial) return;
  const Bounds bounds = Body::BoundsOf(_renderers);
  if (bounds.Empty()) return;
  const Vec3 feet = Owner().Position(), half = bounds.Size() * 0.5f;
  // The bounds are parallel to the world's axes, and so must be the disk that fills them.
  const Quat unturned(1, 0, 0, 0);
  if (!_center) return Draw(_shadowMesh, feet, unturned, half, *_shadowMaterial);

  const Vec3 hips = _center->Position();
  const float risen = InverseLerp(_heightOffset - minHeight, _heightOffset + maxHeight, Distance(feet, hips));
  Draw(_shadowMesh, {hips.x, feet.y, hips.z}, unturned, half * Lerp(maxSize, minSize, risen),
       *_shadowMaterial, Lerp(maxAlpha, minAlpha, risen));
}
