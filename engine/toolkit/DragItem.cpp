#include "engine/toolkit/DragItem.h"

#include "engine/base/Clock.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/UICamera.h"

static const Json::Registered<DragItem> registered;

namespace {

constexpr int32_t Lift = 100'000;  // added to the depth of the dragged item

}  // namespace

void DragItem::Describe(Type<DragItem>& type) {
  type.Base<Component>();
  type.Field("restriction", &DragItem::restriction);
  type.Field("cloneOnDrag", &DragItem::cloneOnDrag);
  type.Field("holdTime", &DragItem::holdTime);
  type.Operation("OnPress", &DragItem::OnPress);
  type.Operation("OnDragStart", &DragItem::OnDragStart);
  type.Operation("OnDrag", &DragItem::OnDrag);
  type.Operation("OnDragEnd", &DragItem::OnDragEnd);
}

void DragItem::OnPress(bool down) {
  _pressed = down && Enabled();
  _held = 0;
  // An item that was picked up, but never moved, is dropped where it is.
  if (!down && _dragging) Release(Touch::Now().current);
}

void DragItem::OnFrame() {
  if (restriction != DragRestriction::PressAndHold || !_pressed || _dragging) return;
  _held += Clock::UnscaledFrameTime();
  if (_held >= holdTime && !Touch::Now().dragging) StartDragging();
}

void DragItem::OnDragStart() {
  if (!Enabled() || _dragging) return;
  const Vec2 way = glm::abs(Touch::Now().totalMovement);
  if (restriction == DragRestriction::PressAndHold) return;
  if (restriction == DragRestriction::Horizontal && way.x < way.y) return;
  if (restriction == DragRestriction::Vertical && way.y < way.x) return;
  StartDragging();
}

void DragItem::StartDragging() {
  if (_dragging) return;
  DragItem* dragged = this;
  if (cloneOnDrag) {
    // Otherwise, the copy would look pressed forever.
    for (const Ref<Button>& button : Owner().GetAllInTree<Button>()) {
      if (button->IsEnabled()) button->SetState(ButtonState::Normal, true);
    }
    const Ref<Object> copy = Object::Copy(Owner(), Owner().Parent());
    copy->SetName(Owner().Name());
    dragged = copy->Get<DragItem>().Get();
    dragged->_isClone = true;
    dragged->cloneOnDrag = false;

    // The copy takes over the press. For the other components of this object, the finger is lifted.
    Touch& touch = Touch::Now();
    Owner().Send(TouchMessage::Press, false);
    touch.pressed = touch.dragged = copy;
    touch.dragging = true;
    touch.mayClick = false;
    dragged->OnStart();
  }
  dragged->_dragging = true;
  dragged->OnDragDropStart();
}

void DragItem::OnDragDropStart() {
  _home = Owner().Parent();
  _homePlace = Owner().LocalPosition();
  _homeIndex = Owner().Index();
  if (const Ref<ScrollView> list = std::exchange(Touch::Now().list, nullptr)) list->Press(false);  // it stays
  if (!Owner().Get<Panel>()) {
    const Ref<Panel> above = Owner().GetInParents<Panel>();
    Panel& panel = Owner().Add<Panel>();
    panel.SetDepth(above ? above->Depth() : 0);
    _ownPanel = &panel;
  }
  Widget::AddDepth(Owner(), Lift);
  if (const Ref<UICamera> camera = Touch::EventCamera()) Owner().SetParent(&camera->Owner());
  SetSeenThrough(true);
}

void DragItem::OnDragDropMove(Vec2) {
  const Ref<UICamera> camera = Touch::EventCamera();
  if (!camera) return;
  const Touch& touch = Touch::Now();
  const Vec3 way = camera->View()->ScreenToRay(touch.position).origin -
                   camera->View()->ScreenToRay(touch.position - touch.movement).origin;
  Owner().SetPosition(Owner().Position() + way);
}

void DragItem::OnDragDropRelease(Ref<Object>) {
  if (_isClone) return Object::Destroy(&Owner());
  SetSeenThrough(false);
  Widget::AddDepth(Owner(), -Lift);
  Object::Destroy(_ownPanel);
  if (!_home) return;
  Owner().SetParent(_home);
  Owner().SetIndex(std::min(_homeIndex, _home->ChildCount() - 1));
  Owner().SetLocalPosition(_homePlace);
}

void DragItem::OnDrag(Vec2 movement) {
  if (_dragging) OnDragDropMove(movement);
}

void DragItem::OnDragEnd() {
  if (_dragging) Release(Touch::Now().current);
}

void DragItem::Release(const Ref<Object>& surface) {
  _dragging = _pressed = false;
  OnDragDropRelease(surface);
}

void DragItem::OnSwitchedOff() {
  _pressed = false;
}

void DragItem::SetSeenThrough(bool through) {
  if (through) {
    for (const Ref<BoxCollider>& collider : Owner().GetAllInTree<BoxCollider>()) {
      if (!collider->Enabled()) continue;
      collider->SetEnabled(false);
      _colliders.push_back(collider);
    }
    return;
  }
  for (const Ref<Component>& collider : std::exchange(_colliders, {})) {
    if (collider) collider->SetEnabled(true);
  }
}
