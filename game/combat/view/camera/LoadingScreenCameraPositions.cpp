#include "game/combat/view/camera/LoadingScreenCameraPositions.h"

#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"

static const Json::Registered<LoadingScreenCameraPositions> registered;

void LoadingScreenCameraPositions::Backdrop::Describe(Type<Backdrop>& type) {
  JSON_FIELDS(Backdrop, position, mesh, material);
}

void LoadingScreenCameraPositions::Describe(Type<LoadingScreenCameraPositions>& type) {
  type.Base<Component>();
  JSON_FIELDS(LoadingScreenCameraPositions, targetCamera, normal, wide, threeByTwo, widest, TestRatio, Reset);
}

const LoadingScreenCameraPositions::Backdrop& LoadingScreenCameraPositions::BackdropFor(
    AspectRatio::Ratio ratio) const {
  using enum AspectRatio::Ratio;
  if (ratio == r_16_9 || ratio == r_16_10) return wide;
  return ratio == r_20_9 ? widest : ratio == r_3_2 ? threeByTwo : normal;
}

void LoadingScreenCameraPositions::Select(AspectRatio::Ratio ratio) {
  Unselect();
  const Backdrop& backdrop = BackdropFor(ratio);
  if (targetCamera && backdrop.position) targetCamera->Owner().SetPosition(backdrop.position->Position());
  if (!backdrop.mesh) return;
  backdrop.mesh->Owner().SetActive(true);
  backdrop.mesh->SetSharedMaterials({Resources::Load<Material>(backdrop.material)});
}

void LoadingScreenCameraPositions::Unselect() {
  for (const Backdrop* backdrop : {&normal, &wide, &threeByTwo, &widest}) {
    if (!backdrop->mesh) continue;
    backdrop->mesh->SetSharedMaterials({});
    backdrop->mesh->Owner().SetActive(false);
  }
}

void LoadingScreenCameraPositions::OnFrame() {
  if (TestRatio != AspectRatio::Ratio::r_unset) Select(std::exchange(TestRatio, AspectRatio::Ratio::r_unset));
  if (std::exchange(Reset, false)) Unselect();
}
