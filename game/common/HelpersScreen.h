#pragma once

#include "engine/objects/Object.h"

class Camera;
class Grid;
class ScrollView;
class Widget;

// Positions on the screen, and other small things.
namespace Helpers {

struct Plane {  // holds the points p with normal * p + distance = 0
  Vec3 normal;
  float distance;
};

void MoveVFXToUI(Component& particleEffect);
Ref<Camera> GetCameraInHierarchy(const Object& object);
// A point in the world that the camera shows at the same place on the screen as the widget.
Vec3 UIWidgetToWorld(const Camera& camera, const Widget& widget);
// (0, 0, 0) if the ray does not hit the plane.
Vec3 RaycastPlane(const Ray& ray, const Plane& plane);
inline Vec3 RaycastPlane(Vec3 origin, Vec3 direction, const Plane& plane) {
  return RaycastPlane({origin, direction}, plane);
}
Vec3 ScreenToPlane(Vec2 screenPoint, const Camera& camera, const Plane& plane);
// In degrees; 180 for an object that faces the camera.
float FaceCameraAngle(Vec3 objectCenter, Vec3 objectForward, Vec3 cameraPosition);
float RepeatAngle(float degrees);  // from -180 up to 180
Vec3 RepeatEulerAngle(Vec3 degrees);

void ScaleInUIObject(Object& object);
void SimpleHorizontalCenterOnGridItemInScrollView(ScrollView& scroll, const Grid& grid, int32_t itemIndex);
float NormalizedHorizontalPosition(const Ref<ScrollView>& scroll);  // -1 if it cannot scroll that way

// Shows this many items in a list. Items from the pool are used first, and those left over are hidden.
template <class T>
void CreateReusableItemsWithPool(int32_t count, std::vector<Ref<T>>& pool, Object& parent,
                                 const std::function<Ref<T>()>& instantiator,
                                 const std::function<void(int32_t, const Ref<T>&)>& initializer) {
  for (int32_t i = 0; i < count; ++i) {
    if (i == static_cast<int32_t>(pool.size())) pool.push_back(instantiator());
    const Ref<T> item = pool.at(i);
    item->Owner().SetActive(true);
    item->Owner().SetParent(&parent);
    item->Owner().SetLocalScale(Vec3(1));
    initializer(i, item);
  }
  for (size_t i = std::max(count, 0); i < pool.size(); ++i) pool[i]->Owner().SetActive(false);
}

bool IsValidEmail(std::string_view email);

// These remember whether the game has been started on this device before.
void QuoncesSetFirstRun();
std::string QuoncesGetAppLaunchEventName();

// This platform has no built-in prompt for ratings.
inline bool NativeIOSRateAccess() {
  return false;
}

}  // namespace Helpers
