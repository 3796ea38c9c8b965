#include "game/ui/kit/widgets/CameraPane.h"

#include "engine/drawing/Graphics.h"
#include "engine/objects/References.h"
#include "engine/toolkit/UICamera.h"

static const Json::Registered<CameraPane> registered;

void CameraPane::Describe(Type<CameraPane>& type) {
  type.Base<Component>();
  type.Field("view", &CameraPane::view);
}

void CameraPane::OnLateFrame() {
  if (!view) view = Camera::Main();
  const Ref<Widget> place = Owner().Get<Widget>();
  const Ref<UICamera> screens = UICamera::Main();
  if (!view || !place || !screens) return;
  Bounds covered;
  for (const Vec3& corner : place->WorldCorners()) covered.Grow(screens->View()->WorldToScreen(corner));
  const auto width = static_cast<float>(Graphics::Width()), height = static_cast<float>(Graphics::Height());
  const float left = std::clamp(covered.low.x / width, 0.0f, 1.0f);
  const float bottom = std::clamp(covered.low.y / height, 0.0f, 1.0f);
  view->area = {left, bottom, std::clamp(covered.high.x / width, 0.0f, 1.0f) - left,
                std::clamp(covered.high.y / height, 0.0f, 1.0f) - bottom};
}

void CameraPane::OnSwitchedOff() {
  if (view) view->area = {0, 0, 1, 1};
}
