#include "game/combat/view/camera/ChoreographyCamera.h"

#include "engine/objects/DescribedAsset.h"

static const DescribedAsset::Loader<ChoreographyCamera> loader(ChoreographyCamera::Extension);

void ChoreographyCamera::Describe(Type<ChoreographyCamera>& type) {
  JSON_FIELDS(ChoreographyCamera, translateX, translateY, translateZ, eulerRotateX, eulerRotateY,
              eulerRotateZ, fov, totalFrames);
}

Vec3 ChoreographyCamera::PositionAt(float progress) const {
  return {translateX.At(progress), translateY.At(progress), translateZ.At(progress)};
}

Quat ChoreographyCamera::RotationAt(float progress) const {
  return FromEuler({eulerRotateX.At(progress), eulerRotateY.At(progress), eulerRotateZ.At(progress)});
}
