#include "game/ui/kit/widgets/UIGestureListener.h"

#include "engine/input/Input.h"

static const Json::Registered<UIGestureListener> registered;

void UIGestureListener::Describe(Type<UIGestureListener>& type) {
  type.Base<Widget>();
  type.Operation("OnDragStart", &UIGestureListener::OnDragStart);
  type.Operation("OnDragEnd", &UIGestureListener::OnDragEnd);
  type.Operation("OnDrag", &UIGestureListener::OnDrag);
  type.Operation("OnScroll", &UIGestureListener::OnScroll);
}

void UIGestureListener::OnDrag(Vec2 delta) {
  Drag = Pan = Vec2(0);
  Pinch = Rotate = 0;
  const std::vector<Finger>& fingers = Input::Fingers();
  if (fingers.size() <= 1) Drag = delta;
  if (fingers.size() != 2) return;

  const Finger &first = fingers[0], &second = fingers[1];
  Pan = (first.movement + second.movement) * 0.5f;
  if (first.position == second.position) return;
  const Vec2 along = Normalize(second.position - first.position);
  Pinch = Dot(second.movement - first.movement, along);
  Rotate = Dot(first.movement - second.movement, Vec2(-along.y, along.x));
}
