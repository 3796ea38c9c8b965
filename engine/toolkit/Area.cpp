#include "engine/toolkit/Area.h"

#include <bit>

#include "engine/objects/World.h"
#include "engine/toolkit/Font.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/UIRoot.h"

namespace {

std::vector<Area*>& Created() {
  static std::vector<Area*> areas;
  return areas;
}

uint32_t changesOfAll = 1;

// A point of an object in a parent's space; without a parent, in the world.
Vec3 Into(const Ref<Object>& parent, const Object& from, Vec3 point) {
  return parent ? from.Carry(point, *parent) : from.ToWorld(point);
}

struct Target {
  const Object* object = nullptr;  // in whose space the rectangle is
  Area* area = nullptr;
  Rect rect;
};

Target AreaAt(const Object& object) {
  const Ref<Area> area = object.Get<Area>();
  return area ? Target{&object, area.Get(), area->LocalRect()} : Target{&object};
}

// The nearest area at or above an object, or the screen.
Target NearestArea(const Ref<Object>& from) {
  for (Ref<Object> object = from; object; object = object->Parent()) {
    if (const Target found = AreaAt(*object); found.area) return found;
    if (object->Get<UICamera>()) return {object.Get(), nullptr, UIRoot::VisiblePart()};
  }
  return {from.Get(), nullptr, UIRoot::VisiblePart()};
}

}  // namespace

void Area::Describe(Type<Area>& type) {
  type.Base<Component>();
  type.Field("anchors", &Area::anchors);
}

void Area::MarkResized() {
  ++_changes;
  ++changesOfAll;
}

uint32_t Area::ChangesOfAll() {
  return changesOfAll;
}

void Area::OnCreated() {
  Created().push_back(this);
  static const bool stepped = [] {
    World::OnStep(Step::Layout, [] {
      const int32_t sheet = Font::SheetNumber();
      Panel::LayoutAll();
      if (sheet != Font::SheetNumber()) Panel::LayoutAll();  // the sheet was full and has started again
    });
    return true;
  }();
  (void)stepped;
}

void Area::OnDestroyed() {
  std::erase(Created(), this);
}

std::array<Vec3, 4> Area::LocalCorners() const {
  const Rect rect = LocalRect();
  return {Vec3(rect.x, rect.y, 0), Vec3(rect.x, rect.y + rect.h, 0),
          Vec3(rect.x + rect.w, rect.y + rect.h, 0), Vec3(rect.x + rect.w, rect.y, 0)};
}

std::array<Vec3, 4> Area::WorldCorners() const {
  std::array<Vec3, 4> corners = LocalCorners();
  for (Vec3& corner : corners) corner = Owner().ToWorld(corner);
  return corners;
}

Vec3 Area::LocalCenter() const {
  const Rect rect = LocalRect();
  return {rect.x + rect.w * 0.5f, rect.y + rect.h * 0.5f, 0};
}

float Area::FinalAlpha() const {
  float alpha = Alpha();
  for (Ref<Object> object = &Owner(); object; object = object->Parent()) {
    const Ref<Panel> panel = object->Get<Panel>();
    if (panel && panel.Get() != this) alpha *= panel->Alpha();
    if (const Ref<Widget> holder = object != &Owner() ? object->Get<Widget>() : nullptr)
      alpha *= holder->Alpha();
  }
  return alpha;
}

// --- anchors

void Area::SetAnchors(const Ref<Object>& target, int32_t left, int32_t bottom, int32_t right, int32_t top) {
  anchors.left = {target, false, 0, left};
  anchors.bottom = {target, false, 0, bottom};
  anchors.right = {target, false, 1, right};
  anchors.top = {target, false, 1, top};
}

void Area::UpdateAnchors() {
  if (!IsAnchored() || _anchoring) return;
  _anchoring = true;
  const Ref<Object> parent = Owner().Parent();
  const Vec3 position = Owner().LocalPosition();
  Rect rect = LocalRect();
  rect.x = position.x + rect.x * Owner().LocalScale().x;
  rect.y = position.y + rect.y * Owner().LocalScale().y;
  rect.w *= Owner().LocalScale().x;
  rect.h *= Owner().LocalScale().y;

  const auto edge = [&](const Anchor& anchor, int axis) {
    const Target target = anchor.toParent ? NearestArea(parent) : AreaAt(*anchor.target);
    if (target.area) target.area->FollowAnchors();
    const Rect now = target.area ? target.area->LocalRect() : target.rect;
    Vec3 point(now.x + now.w * 0.5f, now.y + now.h * 0.5f, 0);
    point[axis] = axis == 0 ? now.x + now.w * anchor.at : now.y + now.h * anchor.at;
    if (target.object && target.object != parent.Get()) point = Into(parent, *target.object, point);
    return point[axis] + static_cast<float>(anchor.offset);
  };
  const auto fit = [&](const Anchor& low, const Anchor& high, int axis, float& from, float& size) {
    if (low.IsSet() && high.IsSet()) {
      from = edge(low, axis);
      size = std::max(0.0f, edge(high, axis) - from);
    } else if (low.IsSet()) {
      from = edge(low, axis);
    } else if (high.IsSet()) {
      from = edge(high, axis) - size;
    }
  };
  fit(anchors.left, anchors.right, 0, rect.x, rect.w);
  fit(anchors.bottom, anchors.top, 1, rect.y, rect.h);
  Fit(rect);
  _anchorState = AnchorState();
  _anchoring = false;
}

void Area::UpdateAnchorsBelow(Object& object) {
  for (const Ref<Area>& area : object.GetAllInTree<Area>()) area->UpdateAnchors();
}

void Area::FollowAnchors() {
  if (IsAnchored() && !_anchoring && AnchorState() != _anchorState) UpdateAnchors();
}

uint64_t Area::AnchorValues() {
  uint64_t values = 0;
  for (const Anchor* anchor : anchors.All()) {
    values = values * 31 + static_cast<uint32_t>(anchor->offset) + std::bit_cast<uint32_t>(anchor->at) +
             (anchor->toParent ? 7 : 0);
  }
  return values;
}

// Changes whenever something that the anchors depend on has changed.
uint64_t Area::AnchorState() {
  uint64_t state = 1469598103934665603u;
  const auto mix = [&state](uint64_t value) { state = (state ^ value) * 1099511628211u; };
  const Ref<Object> parent = Owner().Parent();
  mix(reinterpret_cast<uintptr_t>(parent.Get()));
  for (const Anchor* anchor : anchors.All()) {
    if (!anchor->IsSet()) continue;
    mix(static_cast<uint32_t>(anchor->offset));
    mix(static_cast<uint64_t>(static_cast<int64_t>(anchor->at * 65536)));
    const Target target = anchor->toParent ? NearestArea(parent) : AreaAt(*anchor->target);
    if (target.area) target.area->FollowAnchors();
    mix(target.area ? target.area->Changes() : static_cast<uint64_t>(target.rect.w * 65536 + target.rect.h));
    if (!target.object || target.object == parent.Get()) continue;
    // Moves counts the next move only after LocalToWorld was read.
    target.object->LocalToWorld();
    mix(target.object->Moves());
    if (!parent) continue;
    parent->LocalToWorld();
    mix(parent->Moves());
  }
  return state;
}

void Area::UpdateAllAnchors() {
  static uint32_t seen = 0;
  const bool resized = std::exchange(seen, changesOfAll) != changesOfAll;
  for (size_t i = 0; i < Created().size(); ++i) {
    Area& area = *Created()[i];
    if (!area.On() || !area.IsAnchored()) continue;
    const Object* parent = area.Owner().Parent().Get();
    if (!resized && area._anchoredBelow == parent && parent && area._anchorValues == area.AnchorValues())
      continue;
    area.FollowAnchors();
    const bool onlyParent = std::ranges::none_of(
        area.anchors.All(), [](const Anchor* anchor) { return static_cast<bool>(anchor->target); });
    area._anchoredBelow = onlyParent && parent && parent->Get<Area>() ? parent : nullptr;
    area._anchorValues = area.AnchorValues();
  }
}
