#include "engine/toolkit/ScrollView.h"

#include "engine/base/Clock.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/ScrollBar.h"
#include "engine/toolkit/Spring.h"
#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/UIRoot.h"

static const Json::Registered<ScrollView> view;
static const Json::Registered<DragScrollView> dragger;

namespace {

constexpr float Fading = 9;   // of the momentum, for each second
constexpr float Unseen = 16;  // units that a finger moves before it drags

}  // namespace

void ScrollView::Describe(Type<ScrollView>& type) {
  type.Base<Component>();
  type.Field("movement", &ScrollView::movement);
  type.Field("contentPivot", &ScrollView::contentPivot);
  type.Field("disableDragIfFits", &ScrollView::disableDragIfFits);
  type.Field("restrictWithinPanel", &ScrollView::restrictWithinPanel);
  type.Field("momentumAndSpring", &ScrollView::momentumAndSpring);
  type.Field("momentumAmount", &ScrollView::momentumAmount);
  type.Field("wheelFactor", &ScrollView::wheelFactor);
  type.Field("horizontalBar", &ScrollView::horizontalBar);
  type.Field("verticalBar", &ScrollView::verticalBar);
  type.Field("onDragStarted", &ScrollView::onDragStarted);
  type.Field("onDragFinished", &ScrollView::onDragFinished);
  type.Field("onStoppedMoving", &ScrollView::onStoppedMoving);
  type.Operation("ShowStart", &ScrollView::ShowStart);
}

void ScrollView::OnFirstFrame() {
  for (const Ref<ScrollBar>& bar : {horizontalBar, verticalBar}) {
    if (!bar) continue;
    bar->onChange.Add({this, [this] {
                         if (_updatingBars || !_placed) return;  // bars also call this when they start
                         const Vec2 now = DragAmount();
                         SetDragAmount(horizontalBar ? horizontalBar->Value() : now.x,
                                       verticalBar ? verticalBar->Value() : now.y, false);
                       }});
    bar->onDragFinished.Add({this, [this] { onDragFinished.Run(); }});
  }
}

// --- where things are

const Bounds& ScrollView::ContentBounds() {
  const std::array<uint32_t, 3> state = {Owner().TreeChanges(), Owner().MovesBelow(), Area::ChangesOfAll()};
  if (!_bounds || state != _boundsState) {
    _bounds.emplace();
    for (const std::unique_ptr<Object>& child : Owner().Children()) {
      if (child->ActiveSelf()) _bounds->Grow(Widget::BoundsOf(*child, Owner()));
    }
    _boundsState = state;
  }
  return *_bounds;
}

Rect ScrollView::VisibleRect() const {
  const Ref<Panel> panel = UsedPanel();
  if (!panel) return {};
  Rect rect = panel->LocalRect();
  const Vec2 soft = panel->Clips() ? panel->ClipSoftness() : Vec2(0);
  return {rect.x + soft.x, rect.y + soft.y, rect.w - soft.x * 2, rect.h - soft.y * 2};
}

bool ScrollView::ShouldMoveHorizontally() {
  return ContentBounds().Size().x > VisibleRect().w + 0.5f;
}

bool ScrollView::ShouldMoveVertically() {
  return ContentBounds().Size().y > VisibleRect().h + 0.5f;
}

bool ScrollView::MayDrag() {
  if (!Enabled() || !UsedPanel()) return false;
  if (!disableDragIfFits) return true;
  return (CanMoveHorizontally() && ShouldMoveHorizontally()) ||
         (CanMoveVertically() && ShouldMoveVertically());
}

// --- moving

void ScrollView::MoveRelative(Vec3 offset) {
  const Ref<Panel> panel = UsedPanel();
  if (offset == Vec3(0) || !panel) return;
  _placed = true;
  Owner().SetLocalPosition(Owner().LocalPosition() + offset);
  const Vec3 scale = Owner().LocalScale();
  panel->SetClipOffset(panel->ClipOffset() -
                       Vec2(scale.x == 0 ? 0 : offset.x / scale.x, scale.y == 0 ? 0 : offset.y / scale.y));
  FitCollider();
  UpdateScrollBars();
}

void ScrollView::MoveAbsolute(Vec3 offset) {
  const Ref<Object> parent = Owner().Parent();
  MoveRelative(parent ? parent->ToLocal(offset) - parent->ToLocal(Vec3(0)) : offset);
}

// Content that fits rests at its pivot. Larger content must cover the whole panel.
Vec2 ScrollView::WayBack() {
  const Bounds& content = ContentBounds();
  if (content.Empty()) return Vec2(0);
  const Rect visible = VisibleRect();
  const int32_t pivot = static_cast<int32_t>(contentPivot);
  const auto back = [](float low, float high, float from, float size, float part) {
    const float free = size - (high - low);
    if (free > -0.5f) return from + free * part - low;
    return std::max(0.0f, from + size - high) + std::min(0.0f, from - low);
  };
  const Vec2 way(
      back(content.low.x, content.high.x, visible.x, visible.w, static_cast<float>(pivot % 3) * 0.5f),
      back(content.low.y, content.high.y, visible.y, visible.h, 1 - static_cast<float>(pivot / 3) * 0.5f));
  const Vec2 scale(Owner().LocalScale());
  return {CanMoveHorizontally() ? way.x * scale.x : 0, CanMoveVertically() ? way.y * scale.y : 0};
}

bool ScrollView::RestrictWithinBounds(bool instantly) {
  const Vec2 way = WayBack();
  if (glm::length(way) < 0.1f) return false;
  if (instantly || !momentumAndSpring) {
    MoveRelative(Vec3(way, 0));
    DisableSpring();
  } else {
    Spring::Begin(Owner(), Owner().LocalPosition() + Vec3(way, 0), 13);
  }
  return true;
}

void ScrollView::ShowStart() {
  if (!UsedPanel()) return;
  Area::UpdateAnchorsBelow(Owner());
  InvalidateBounds();
  DisableSpring();
  _momentum = Vec3(0);
  _placed = true;
  const int32_t pivot = static_cast<int32_t>(contentPivot);
  SetDragAmount(static_cast<float>(pivot % 3) * 0.5f, static_cast<float>(pivot / 3) * 0.5f, true);
  UpdateScrollBars();
}

void ScrollView::SetDragAmount(float x, float y, bool updateBars) {
  const Bounds& content = ContentBounds();
  if (content.Empty() || !UsedPanel()) return;
  DisableSpring();
  const Rect visible = VisibleRect();
  const float spareX = std::max(0.0f, content.Size().x - visible.w),
              spareY = std::max(0.0f, content.Size().y - visible.h);
  Vec2 way(visible.x - spareX * x - content.low.x, visible.y + visible.h + spareY * y - content.high.y);
  // Content that fits stays at its pivot.
  const Vec2 rest = WayBack();
  const Vec2 scale(Owner().LocalScale());
  way *= scale;
  if (spareX == 0) way.x = rest.x;
  if (spareY == 0) way.y = rest.y;
  if (!CanMoveHorizontally()) way.x = 0;
  if (!CanMoveVertically()) way.y = 0;
  _updatingBars = !updateBars;
  MoveRelative(Vec3(way, 0));
  _updatingBars = false;
}

Vec2 ScrollView::DragAmount() {
  const Bounds& content = ContentBounds();
  const Rect visible = VisibleRect();
  const float spareX = content.Size().x - visible.w, spareY = content.Size().y - visible.h;
  return {spareX > 0.5f ? (visible.x - content.low.x) / spareX : 0,
          spareY > 0.5f ? (content.high.y - visible.y - visible.h) / spareY : 0};
}

void ScrollView::UpdateScrollBars() {
  if (_updatingBars || (!horizontalBar && !verticalBar)) return;
  _updatingBars = true;
  const Vec2 amount = DragAmount();
  const Rect visible = VisibleRect();
  const Vec3 size = ContentBounds().Size();
  const auto update = [](const Ref<ScrollBar>& bar, float value, float part) {
    if (!bar) return;
    bar->SetValue(value);
    bar->SetBarSize(part);
  };
  update(horizontalBar, amount.x, size.x > 0 ? visible.w / size.x : 1);
  update(verticalBar, amount.y, size.y > 0 ? visible.h / size.y : 1);
  _updatingBars = false;
}

void ScrollView::SetCurrentMomentum(Vec3 momentum) {
  _momentum = momentum;
  _coasting = true;
}

void ScrollView::DisableSpring() {
  Spring::Stop(Owner());
}

void ScrollView::Scroll(float notches) {
  _coasting = true;
  if (!MayDrag()) return;
  DisableSpring();
  const float way = notches * wheelFactor * 0.1f;
  if (CanMoveVertically() && (ShouldMoveVertically() || !CanMoveHorizontally())) {
    _momentum.y -= way;
  } else {
    _momentum.x += way;
  }
}

void ScrollView::Reveal(const Object& item) {
  const Bounds bounds = Widget::BoundsOf(item, Owner());
  if (bounds.Empty()) return;
  const Rect visible = VisibleRect();
  Vec2 way = glm::max(Vec2(visible.x, visible.y) - Vec2(bounds.low), Vec2(0)) +
             glm::min(Vec2(visible.x + visible.w, visible.y + visible.h) - Vec2(bounds.high), Vec2(0));
  way *= Vec2(CanMoveHorizontally(), CanMoveVertically()) * Vec2(Owner().LocalScale());
  if (way == Vec2(0)) return;
  _momentum = Vec3(0);
  Spring::Begin(Owner(), Owner().LocalPosition() + Vec3(way, 0), 13);
}

// --- fingers

Ref<ScrollView> ScrollView::DraggedBy(const Object& object) {
  Ref<ScrollView> nearest;
  for (Ref<const Object> above = &object; above; above = above->Parent()) {
    const Ref<DragScrollView> handle = above->Get<DragScrollView>();
    const Ref<ScrollView> view = handle && handle->scrollView ? handle->scrollView : above->Get<ScrollView>();
    if (view && view->MayDrag()) return view;  // if it shows everything, the one around it moves
    if (!nearest) nearest = view;
  }
  return nearest;
}

// The finger's place in the panel's parent. Its depth does not matter, because the panel is flat.
Vec3 ScrollView::TouchPoint() const {
  const Ref<UICamera> camera = Touch::EventCamera();
  if (!camera) return Vec3(0);
  const Vec3 world = camera->View()->ScreenToRay(Touch::Now().position).origin;
  const Ref<Object> parent = Owner().Parent();
  Vec3 point = parent ? parent->ToLocal(world) : world;
  point.z = 0;
  return point;
}

void ScrollView::Press(bool down) {
  const int32_t finger = Touch::Now().id;
  if (down) {
    if (!MayDrag()) return;
    if (std::exchange(_dragged, false)) onDragFinished.Run();  // by another finger
    _finger = finger;
    _momentum = Vec3(0);
    _lastPoint = TouchPoint();
    _lastDrag = Clock::SinceStart();
    DisableSpring();
    return;
  }
  if (_finger != finger) return;
  _finger.reset();
  _coasting = true;
  // If a finger rests before it is lifted, the content does not go on moving.
  if (Clock::SinceStart() - _lastDrag > 0.1) _momentum = Vec3(0);
  if (std::exchange(_dragged, false)) onDragFinished.Run();
}

void ScrollView::Drag() {
  if (_finger != Touch::Now().id) return;
  const Vec3 point = TouchPoint();
  Vec3 way = point - std::exchange(_lastPoint, point);
  if (!std::exchange(_dragged, true)) {
    // Leaves out the way that it took to notice the drag, or the content would jump. The rest counts, because
    // a whole swipe may happen within one slow frame.
    way *= std::max(0.0f, 1 - Unseen / glm::length(way));
    onDragStarted.Run();
  }
  if (!CanMoveHorizontally()) way.x = 0;
  if (!CanMoveVertically()) way.y = 0;
  const Vec2 back = momentumAndSpring && restrictWithinPanel ? WayBack() : Vec2(0);
  for (int axis = 0; axis < 2; ++axis) {
    if (std::abs(back[axis]) > 1 && back[axis] * way[axis] < 0)
      way[axis] *= 0.4f;  // resists pulls beyond the end
  }
  const Ref<Object> parent = Owner().Parent();
  const Vec3 inWorld = parent ? parent->ToWorld(way) - parent->ToWorld(Vec3(0)) : way;
  const float frames = Touch::Now().lasted * std::max(1.0f, Clock::UnscaledFrameTime() * 60);
  _momentum = Lerp(_momentum, inWorld / frames * (momentumAmount * 0.05f), 0.6f);
  _lastDrag = Clock::SinceStart();
  MoveRelative(way);
  if (restrictWithinPanel && !momentumAndSpring) RestrictWithinBounds(true);
}

void ScrollView::OnLateFrame() {
  // By now, the content has its places, and the panel has its size.
  if (const Ref<Panel> panel = UsedPanel()) {
    if (panel->IsAnchored()) panel->UpdateAnchors();
    const bool resized = std::exchange(_panelSize, panel->RegionSize()) != panel->RegionSize();
    const Rect region = panel->LocalRect();
    const Vec2 corner = Vec2(region.x, region.y + region.h) - panel->ClipOffset();
    const Vec2 moved = corner - std::exchange(_corner, corner).value_or(corner);
    if (const Ref<Spring> spring = Owner().Get<Spring>(); spring && spring->Enabled()) _placed = true;
    if (!_placed) {
      ShowStart();
    } else if (resized && restrictWithinPanel) {
      const Vec2 way = moved * Vec2(Owner().LocalScale());  // keeps content at its beginning if it was there
      MoveRelative({CanMoveHorizontally() ? way.x : 0, CanMoveVertically() ? way.y : 0, 0});
      RestrictWithinBounds(true);
    }
    if (resized) _contentSize = Vec2(0);
  }
  if (!_finger && _coasting) Coast(Clock::UnscaledFrameTime());
  FitCollider();
  if (horizontalBar || verticalBar) FollowWithBars();
}

// Otherwise, the collider would move with the content.
void ScrollView::FitCollider() {
  const Ref<BoxCollider> collider = Owner().Get<BoxCollider>();
  const Ref<Panel> panel = UsedPanel();
  if (!collider || !panel) return;
  collider->center = panel->LocalCenter();
  collider->size = {panel->Width(), panel->Height(), 0};
}

// For movements and new sizes of the content that do not go through the view.
void ScrollView::FollowWithBars() {
  const Ref<Spring> spring = Owner().Get<Spring>();
  const bool glided = std::exchange(_gliding, spring && spring->Enabled());
  const Vec2 size = ContentBounds().Size();
  const bool grew = glm::distance(std::exchange(_contentSize, size), size) > 0.5f;
  if (glided || _gliding || grew) UpdateScrollBars();
}

void ScrollView::OnSwitchedOff() {
  _coasting |= _finger.has_value();  // it may have been dragged beyond its end
  _finger.reset();
  _dragged = false;
}

// Checks in each frame whether it is beyond its end, because the content may grow or shrink meanwhile.
void ScrollView::Coast(float seconds) {
  const bool moving = momentumAndSpring && glm::length(_momentum) > 0.0001f;
  if (!CanMoveHorizontally()) _momentum.x = 0;
  if (!CanMoveVertically()) _momentum.y = 0;
  if (moving) {
    MoveAbsolute(Spring::Dampen(_momentum, Fading, seconds));
  } else {
    _momentum = Vec3(0);
  }

  const Ref<Panel> panel = UsedPanel();
  if (panel && panel->Clips() && _centering && _centering->MayCenter() && _centering->IsPassDelay()) {
    if (_centering->PageThreshold() == 0) {
      _centering->UpdateRecenter();
    } else {
      _momentum = Vec3(0);
    }
  } else if (restrictWithinPanel && glm::length(WayBack()) > 0.5f) {
    _momentum *= 0.5f;  // slows down beyond the end, then comes back
    if (glm::length(_momentum) < 0.002f) {
      _momentum = Vec3(0);
      RestrictWithinBounds(false);
    }
  }
  if (moving && _momentum != Vec3(0)) return;
  // The delay of a centering may still run.
  if (_centering && _centering->MayCenter() && !_centering->IsPassDelay()) return;
  _coasting = false;
  onStoppedMoving.Run();
}

void DragScrollView::Describe(Type<DragScrollView>& type) {
  type.Base<Component>();
  type.Field("scrollView", &DragScrollView::scrollView);
}
