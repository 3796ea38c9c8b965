#include "game/common/HelpersScreen.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/Layers.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tweens.h"

namespace {

constexpr const char* initialLaunchPrefsKey = "IsInitialRun";

}  // namespace

void Helpers::MoveVFXToUI(Component& particleEffect) {
  constexpr int32_t queueOfWidgets = 3000;
  Object& effect = particleEffect.Owner();
  effect.SetLayerOfTree(Layers::UI);
  for (const Ref<ParticleSystem>& particles : effect.GetAllInTree<ParticleSystem>(true)) {
    for (const Ref<Material>& material : particles->OwnMaterials()) {
      if (material) material->SetQueue(queueOfWidgets);
    }
  }
}

Ref<Camera> Helpers::GetCameraInHierarchy(const Object& object) {
  return object.GetInParents<Camera>();
}

Vec3 Helpers::UIWidgetToWorld(const Camera& camera, const Widget& widget) {
  const Ref<Camera> drawnBy = GetCameraInHierarchy(widget.Owner());
  const Vec2 onScreen(drawnBy->WorldToScreen(widget.Owner().Position()));
  return camera.ScreenToWorld(Vec3(onScreen, drawnBy->farPlane));
}

Vec3 Helpers::RaycastPlane(const Ray& ray, const Plane& plane) {
  const Vec3 direction = Normalize(ray.direction);
  const float slope = Dot(plane.normal, direction);
  if (Near(slope, 0)) return Vec3(0);
  const float way = (-Dot(plane.normal, ray.origin) - plane.distance) / slope;
  return way > 0 ? ray.origin + way * direction : Vec3(0);
}

Vec3 Helpers::ScreenToPlane(Vec2 screenPoint, const Camera& camera, const Plane& plane) {
  return RaycastPlane(camera.ScreenToRay(screenPoint), plane);
}

float Helpers::FaceCameraAngle(Vec3 objectCenter, Vec3 objectForward, Vec3 cameraPosition) {
  const Vec3 view = Normalize(objectCenter - cameraPosition);
  const float along = std::clamp(Dot(Normalize(objectForward), view), -1.0f, 1.0f);
  return Degrees(std::acos(along));
}

float Helpers::RepeatAngle(float degrees) {
  const float turned = degrees + 180;
  return turned - std::floor(turned / 360) * 360 - 180;
}

Vec3 Helpers::RepeatEulerAngle(Vec3 degrees) {
  return {RepeatAngle(degrees.x), RepeatAngle(degrees.y), RepeatAngle(degrees.z)};
}

void Helpers::ScaleInUIObject(Object& object) {
  constexpr float duration = 0.3f;
  for (const Ref<Label>& label : object.GetAllInTree<Label>()) {
    label->SetAlpha(0);
    TweenAlpha::Begin(label->Owner(), duration, 1);
  }
  object.SetLocalScale(Vec3(0));
  TweenScale::Begin(object, duration, Vec3(1));
}

void Helpers::SimpleHorizontalCenterOnGridItemInScrollView(ScrollView& scroll, const Grid& grid,
                                                           int32_t itemIndex) {
  if (scroll.disableDragIfFits && !scroll.ShouldMoveHorizontally()) return;
  const float margin = (scroll.UsedPanel()->Width() - grid.cellWidth) / 2;
  scroll.MoveRelative({margin - static_cast<float>(itemIndex) * grid.cellWidth, 0, 0});
  if (scroll.restrictWithinPanel) scroll.RestrictWithinBounds(true);
}

float Helpers::NormalizedHorizontalPosition(const Ref<ScrollView>& scroll) {
  if (!scroll) return -1;
  if (scroll->horizontalBar) return scroll->horizontalBar->Value();
  if (!scroll->CanMoveHorizontally()) return -1;
  return Clamp01(scroll->DragAmount().x);
}

// Checks only the beginning of the domain.
bool Helpers::IsValidEmail(std::string_view email) {
  const auto isPlain = [](char sign) { return std::isalnum(static_cast<unsigned char>(sign)) != 0; };
  const auto isOfName = [&](char sign) {
    return isPlain(sign) || (sign != 0 && std::strchr(".!#$%&'*+/=?^_`{|}~-", sign));
  };
  const auto at = std::ranges::find_if_not(email, isOfName);
  if (at == email.begin() || at == email.end() || *at != '@') return false;
  const auto dot = std::find_if_not(at + 1, email.end(), isPlain);
  return dot != at + 1 && dot != email.end() && *dot == '.' && dot + 1 != email.end() && isPlain(dot[1]);
}

void Helpers::QuoncesSetFirstRun() {
  Preferences::SetInt(initialLaunchPrefsKey, 1);
}

std::string Helpers::QuoncesGetAppLaunchEventName() {
  return Preferences::GetInt(initialLaunchPrefsKey) == 0 ? "AppLaunchInitial" : "AppLaunch";
}
