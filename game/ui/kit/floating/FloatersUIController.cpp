#include "game/ui/kit/floating/FloatersUIController.h"

#include "engine/drawing/Camera.h"
#include "engine/toolkit/UIRoot.h"
#include "engine/toolkit/Widget.h"
#include "game/cellar/LoggingManager.h"

static const Json::Registered<FloatersUIController> registered;

void FloatersUIController::Describe(Type<FloatersUIController>& type) {
  type.Base<UIElement>();
}

void FloatersUIController::OnEnter(int32_t, const std::any&) {
  _mask = 0;
}

// --- layers

void FloatersUIController::EnableLayer(int32_t layer) {
  _mask |= Bit(layer);
  ApplyMask();
}

void FloatersUIController::DisableLayer(int32_t layer) {
  _mask &= ~Bit(layer);
  ApplyMask();
}

void FloatersUIController::ApplyMask() {
  for (const TrackedObject& tracked : _floaters) {
    if (tracked.floater) tracked.floater->SetActive((tracked.mask & _mask) != 0);
  }
}

// --- binding

int32_t FloatersUIController::BindFloaterToObject(const Ref<Object>& followed, const Ref<Object>& floater,
                                                  int32_t layer, bool isTimed) {
  if (!followed || !floater) {
    LoggingManager::LogError("Unable to bind null floater to null object");
    return noHandle;
  }
  floater->SetParent(&Owner());
  floater->SetLocalScale(Vec3(1));
  floater->SetActive(true);
  _floaters.push_back({followed, floater, Bit(layer), _nextHandle, isTimed});
  return _nextHandle++;
}

void FloatersUIController::UnbindFloater(int32_t handle) {
  std::erase_if(_floaters, [handle](const TrackedObject& tracked) { return tracked.id == handle; });
}

void FloatersUIController::UnbindAllFloatersFromObject(const Ref<Object>& followed) {
  std::erase_if(_floaters, [&](const TrackedObject& tracked) { return tracked.followed == followed; });
}

// --- all at once

void FloatersUIController::FadeAll(float alpha) {
  for (const TrackedObject& tracked : _floaters) {
    if (!tracked.floater) continue;
    for (const Ref<Widget>& widget : tracked.floater->GetAllInTree<Widget>(true)) widget->SetAlpha(alpha);
  }
}

void FloatersUIController::HideAll() {
  std::vector<Ref<Object>> ending;
  for (const TrackedObject& tracked : _floaters) {
    if (!tracked.floater) continue;
    tracked.floater->SetActive(false);
    if (tracked.isTimed) ending.push_back(tracked.floater);
  }
  std::erase_if(_floaters, [](const TrackedObject& tracked) { return tracked.isTimed; });
  for (const Ref<Object>& floater : ending) Object::Destroy(floater);
}

void FloatersUIController::ShowAll() {
  for (const TrackedObject& tracked : _floaters) {
    if (tracked.floater) tracked.floater->SetActive(true);
  }
}

void FloatersUIController::OnLateFrame() {
  const Ref<Camera> camera = Camera::Main();
  if (!camera || _floaters.empty()) return;
  const Vec2 center = Vec2(camera->PixelWidth(), camera->PixelHeight()) * 0.5f;
  const float unitsPerPixel = UIRoot::PixelSize();
  for (const TrackedObject& tracked : _floaters) {
    if (!tracked.followed || !tracked.floater) continue;
    const Vec2 place = (Vec2(camera->WorldToScreen(tracked.followed->Position())) - center) * unitsPerPixel;
    tracked.floater->SetLocalPosition(Vec3(place, 0));
  }
}
