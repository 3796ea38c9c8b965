#include "engine/toolkit/PadSelection.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/ScrollBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/Touch.h"
#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/UIRoot.h"

namespace {

constexpr float FirstRepeat = 0.4f, NextRepeat = 0.12f;  // seconds that a direction is held
constexpr float NotchesPerSecond = 16;                   // of a wheel, for the right stick

struct {
  Vec2 held = Vec2(0);
  float untilRepeat = 0;
  std::optional<Finger> finger;
  Ref<Object> mark;
} pad;

// --- what can be selected

// The part of the screen that an object's collider covers, in pixels; empty if no camera for touches sees it.
Bounds OnScreen(const Object& object) {
  Bounds bounds;
  const Ref<BoxCollider> collider = object.Get<BoxCollider>();
  if (!collider || !collider->On()) return bounds;
  for (const UICamera* camera : UICamera::All()) {
    if (!camera->View()->Sees(object.Layer())) continue;
    for (const Vec3& corner : collider->WorldCorners()) bounds.Grow(camera->View()->WorldToScreen(corner));
    break;
  }
  return bounds;
}

Vec2 PlaceOf(const Object& object) {
  return OnScreen(object).Center();
}

Ref<Slider> SliderOn(const Object& object) {
  const Ref<Slider> slider = object.Get<Slider>();
  return slider && slider->Enabled() && !As<ScrollBar>(slider) ? slider : nullptr;
}

bool IsControl(const Object& object) {
  if (const Ref<Button> button = object.Get<Button>()) return button->IsEnabled();
  if (SliderOn(object) || object.Get<TextInput>()) return true;
  return std::ranges::any_of(object.Components(), [](const std::unique_ptr<Component>& component) {
    return component->Enabled() && component->Class().FindOperation(TouchMessage::Click);
  });
}

Vec2 MiddleOf(const ScrollView& view) {
  const Vec3 middle = view.UsedPanel() ? view.UsedPanel()->LocalCenter() : Vec3(0);
  return UICamera::Main()->View()->WorldToScreen(view.Owner().ToWorld(middle));
}

// Whether nothing covers it. This only checks the middle.
bool CanBeScrolled(const ScrollView& view) {
  const Ref<Object> met = view.UsedPanel() ? UICamera::MeetAny(MiddleOf(view)).object : nullptr;
  return met && ScrollView::DraggedBy(*met) == &view;
}

bool HasMore(ScrollView& view) {
  return (view.CanMoveHorizontally() && view.ShouldMoveHorizontally()) ||
         (view.CanMoveVertically() && view.ShouldMoveVertically());
}

// Also true for objects that only need to be scrolled into view.
bool IsWithinReach(const Object& object) {
  if (PadSelection::CanBeTouched(object)) return true;
  const Ref<ScrollView> view = object.Active() ? object.GetInParents<ScrollView>() : nullptr;
  return view && CanBeScrolled(*view) && !view->UsedPanel()->Shows(object.Position());
}

// How far a list goes on out of sight, above or below, in pixels. Whatever is outside lies beyond that.
float HiddenPart(ScrollView& list, float way) {
  const Rect shown = list.UsedPanel() ? list.UsedPanel()->LocalRect() : Rect();
  const Bounds& content = list.ContentBounds();
  const float hidden = way > 0 ? content.high.y - shown.y - shown.h : shown.y - content.low.y;
  return std::max(hidden, 0.0f) / UIRoot::PixelSize();
}

// The nearest control in that direction, counting steps to the side more; without one, the nearest of all.
Ref<Object> Next(const Ref<Object>& selected, Vec2 way) {
  const Vec2 screen(Graphics::Width(), Graphics::Height());
  const Vec2 from = selected ? PlaceOf(*selected) : (Vec2(1) - way) * screen * 0.5f;
  const Ref<ScrollView> list = selected ? selected->GetInParents<ScrollView>() : nullptr;
  constexpr float infinite = std::numeric_limits<float>::max();
  const auto lengthTo = [&](const Object& object) {
    const Bounds bounds = OnScreen(object);
    const Vec2 step = Vec2(bounds.Center()) - from;
    if (way == Vec2(0)) return glm::length(step);
    const float along = glm::dot(step, way);
    if (along < 1) return infinite;
    if (way.x != 0) return along + std::abs(step.y) * 2;
    // The middle of a wide text field may be far to the side of the buttons above and below it.
    const float halfWidth = selected && object.Get<TextInput>() ? bounds.Size().x * 0.5f : 0;
    return along + std::max(std::abs(step.x) - halfWidth, 0.0f) * 2;
  };

  const float hidden = list && way.y != 0 ? HiddenPart(*list, way.y) : 0;
  Ref<Object> nearest;
  float least = infinite;
  for (const BoxCollider* collider : BoxCollider::All()) {
    Object& object = collider->Owner();
    if (selected == &object || !IsControl(object)) continue;
    const bool isInList = list && object.IsBelow(list->Owner());
    const float length = lengthTo(object) + (isInList ? 0 : hidden);
    const bool coversNearest = nearest && object.IsBelow(*nearest);  // a button in the middle of its card
    if (length >= (coversNearest ? least + 1 : least)) continue;
    if (!(isInList ? IsWithinReach(object) : PadSelection::CanBeTouched(object))) continue;
    least = length;
    nearest = &object;
  }
  return nearest;
}

// --- the gamepad

Vec2 HeldDirection() {
  const auto between = [](PadButton low, PadButton high) { return Input::Held(high) - Input::Held(low); };
  const Vec2 cross(between(PadButton::Left, PadButton::Right), between(PadButton::Down, PadButton::Up));
  const Vec2 stick =
      cross != Vec2(0) ? cross : Vec2(Input::Axis(PadAxis::LeftX), Input::Axis(PadAxis::LeftY));
  if (glm::length(stick) < 0.6f) return Vec2(0);
  return glm::sign(std::abs(stick.x) > std::abs(stick.y) ? Vec2(stick.x, 0) : Vec2(0, stick.y));
}

// Returns a direction once when it is pushed, and then repeatedly while it is held.
Vec2 Push() {
  const Vec2 way = HeldDirection();
  const bool isNew = std::exchange(pad.held, way) != way;
  pad.untilRepeat -= Clock::UnscaledFrameTime();
  if (!isNew && pad.untilRepeat > 0) return Vec2(0);
  pad.untilRepeat = isNew ? FirstRepeat : NextRepeat;
  return way;
}

void Move(const Ref<Object>& selected, Vec2 way) {
  const Ref<Slider> slider = selected ? SliderOn(*selected) : nullptr;
  if (const float along = !slider ? 0 : slider->Horizontal() ? way.x : way.y; along != 0)
    return slider->Step(along);
  const Ref<Object> next = Next(selected, way);
  if (!next) return;
  if (const Ref<ScrollView> view = next->GetInParents<ScrollView>()) view->Reveal(*next);
  Touch::Select(next);
}

// The selected object's list. If that shows everything, or there is none, the nearest one that has more.
Ref<ScrollView> ListToScroll(const Ref<Object>& selected, Vec2 middle) {
  const Ref<ScrollView> own = selected ? ScrollView::DraggedBy(*selected) : nullptr;
  if (own && HasMore(*own)) return own;
  std::vector<Ref<ScrollView>> others = World::FindAll<ScrollView>();
  std::erase_if(others, [](const Ref<ScrollView>& view) { return !HasMore(*view) || !CanBeScrolled(*view); });
  const Vec2 from = selected ? PlaceOf(*selected) : middle;
  const auto way = [&](const Ref<ScrollView>& view) { return glm::distance(from, MiddleOf(*view)); };
  const auto nearest = std::ranges::min_element(others, {}, way);
  return nearest == others.end() ? nullptr : *nearest;
}

void Scroll(const Ref<Object>& selected) {
  const float amount = Input::Axis(PadAxis::RightY) - Input::Axis(PadAxis::RightX);
  if (std::abs(amount) < 0.25f) return;
  const float notches = amount * NotchesPerSecond * Clock::UnscaledFrameTime();
  const Vec2 middle = Vec2(Graphics::Width(), Graphics::Height()) * 0.5f;
  if (const Ref<ScrollView> list = ListToScroll(selected, middle)) return list->Scroll(notches);
  // Without a list, it is a wheel over the middle of the screen, for example for a map.
  const Ref<Object> met = UICamera::MeetAny(middle).object;
  if (met && !met->Get<Slider>()) met->Send(TouchMessage::Scroll, notches);
}

// The frame around the selected object. It is beside the camera in the tree, not part of any screen.
void Mark(const Ref<Object>& selected) {
  const Ref<UICamera> camera = UICamera::Main();
  if (!selected || !camera->focusMark) return Object::Destroy(pad.mark);
  if (!pad.mark) pad.mark = Object::Copy(*camera->focusMark, camera->Owner().Parent());
  const Bounds bounds = OnScreen(*selected);
  const Vec2 screen(Graphics::Width(), Graphics::Height());
  const Vec2 size = Vec2(bounds.Size()) * UIRoot::PixelSize();
  pad.mark->SetLocalPosition(Vec3((Vec2(bounds.Center()) - screen * 0.5f) * UIRoot::PixelSize(), 0));
  pad.mark->Get<Widget>()->SetSize(RoundToInt(size.x), RoundToInt(size.y));
}

}  // namespace

bool PadSelection::CanBeTouched(const Object& object) {
  const Bounds bounds = OnScreen(object);
  const Rect screen{0, 0, static_cast<float>(Graphics::Width()), static_cast<float>(Graphics::Height())};
  return !bounds.Empty() && screen.Contains(bounds.Center()) &&
         UICamera::MeetAny(bounds.Center()).object == &object;
}

std::optional<Finger> PadSelection::Update() {
  if (pad.finger) {
    pad.finger->began = false;
    pad.finger->ended = !Input::Held(PadButton::A);
    return pad.finger->ended ? std::exchange(pad.finger, std::nullopt) : pad.finger;
  }
  if (Input::Scheme() != ControlScheme::Controller || !UICamera::Main()) {
    Object::Destroy(pad.mark);
    return std::nullopt;
  }

  // If a pop-up covers the selected object, nothing is selected until the pop-up is gone.
  Ref<Object> selected = Touch::Selected();
  if (selected && !IsWithinReach(*selected)) selected = nullptr;
  const bool inSight = selected && CanBeTouched(*selected);
  Mark(inSight ? selected : nullptr);

  Scroll(selected);
  if (const Vec2 way = Push(); way != Vec2(0)) {
    Move(selected, way);
  } else if (Input::WentDown(PadButton::A) && !inSight) {
    Move(nullptr, Vec2(0));
  } else if (Input::WentDown(PadButton::A) && !SliderOn(*selected)) {
    pad.finger = Finger{.id = Finger::Pad, .position = PlaceOf(*selected), .began = true};
  }
  return pad.finger;
}

void PadSelection::Reset() {
  Object::Destroy(pad.mark);
  pad = {};
}
