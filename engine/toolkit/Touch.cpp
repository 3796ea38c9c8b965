#include "engine/toolkit/Touch.h"

#include "engine/base/Clock.h"
#include "engine/input/Keyboard.h"
#include "engine/objects/World.h"
#include "engine/toolkit/PadSelection.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/UIRoot.h"

namespace {

// How far a press may wander, in units of the screens, before it is a drag.
constexpr float MouseSlack = 8, FingerSlack = 16;

Touch mouse;
std::vector<std::unique_ptr<Touch>> fingers;
Touch* now = &mouse;
Vec2 lastPosition(0);
Vec3 lastWorldPosition(0);
Ref<UICamera> eventCamera;
Ref<Object> selected, hovered, fallThrough;

struct {
  Ref<Object> object;
  Vec2 place = Vec2(0);
  double time = -1;
  int64_t frame = -1;
} lastClick;

// False if nothing there receives the message.
bool Tell(const Ref<Object>& object, std::string_view message, const std::any& argument = {}) {
  return object && object->Send(message, argument);
}

void Meet(Touch& touch) {
  touch.last = touch.current;
  const UICamera::Met met = UICamera::MeetAny(touch.position);
  touch.current = met.object ? met.object : fallThrough;
  touch.camera = met.camera;
  if (met.camera) lastWorldPosition = met.point;
  lastPosition = touch.position;
  eventCamera = touch.camera;
}

void HoverOver(const Ref<Object>& object) {
  if (object == hovered || (!object && !hovered)) return;
  const Ref<Object> before = std::exchange(hovered, object);
  Tell(before, TouchMessage::Hover, false);
  Tell(object, TouchMessage::Hover, true);
}

// Also counts frames, because both clicks may have come in one slow frame.
bool IsSecondHalf(const Touch& touch) {
  constexpr double longest = 0.5;
  constexpr int64_t fewest = 3;
  const bool isSoon =
      Clock::SinceStart() - lastClick.time < longest || Clock::FrameNumber() - lastClick.frame < fewest;
  return lastClick.time >= 0 && isSoon &&
         glm::distance(touch.position, lastClick.place) * UIRoot::PixelSize() < FingerSlack;
}

void Begin(Touch& touch) {
  touch.down = touch.mayClick = true;
  touch.dragging = false;
  touch.isStray = IsSecondHalf(touch) && touch.current != lastClick.object;
  touch.totalMovement = Vec2(0);
  touch.pressed = touch.dragged = touch.current;
  if (selected && selected != touch.pressed) Touch::Select(nullptr);
  touch.list = touch.current ? ScrollView::DraggedBy(*touch.current) : nullptr;
  Tell(touch.pressed, TouchMessage::Press, true);
  if (touch.list) touch.list->Press(true);
}

void Move(Touch& touch) {
  if (touch.current != touch.last && (touch.current || touch.last)) {
    Tell(touch.last, TouchMessage::DragOut, touch.dragged);
    Tell(touch.current, TouchMessage::DragOver, touch.dragged);
  }
  constexpr float usual = 0.015f, shortest = 0.25f;
  touch.rested += Clock::UnscaledFrameTime();
  if (touch.movement == Vec2(0)) return;
  touch.lasted = std::clamp(std::exchange(touch.rested, 0) / usual, shortest, 1.0f);
  touch.totalMovement += touch.movement;
  if (!touch.dragging) {
    const float slack = touch.id < 0 ? MouseSlack : FingerSlack;
    if (glm::length(touch.totalMovement) * UIRoot::PixelSize() < slack) return;
    touch.dragging = true;
    Tell(touch.dragged, TouchMessage::DragStart);
  }
  // If an object cannot be dragged, it is clicked, even if the finger has slipped.
  if (Tell(touch.dragged, TouchMessage::Drag, touch.movement) || touch.list) touch.mayClick = false;
  if (touch.list) touch.list->Drag();
}

void End(Touch& touch) {
  touch.down = false;
  const Ref<Object> pressed = touch.pressed, dragged = touch.dragged;
  if (touch.dragging) Tell(dragged, TouchMessage::DragEnd);
  Tell(pressed, TouchMessage::Press, false);
  if (const Ref<ScrollView> list = std::exchange(touch.list, nullptr)) list->Press(false);
  if (touch.mayClick && touch.current && touch.current == pressed) {
    if (!touch.isStray) lastClick = {pressed, touch.position, Clock::SinceStart(), Clock::FrameNumber()};
    Touch::Select(pressed);
    Tell(pressed, TouchMessage::Click);
  } else if (touch.dragging && touch.current != dragged) {
    Tell(touch.current, TouchMessage::Drop, dragged);
  }
  touch.dragging = touch.mayClick = false;
  touch.pressed = touch.dragged = nullptr;
}

void Turn(const Ref<Object>& object, float wheel) {
  Tell(object, TouchMessage::Scroll, wheel);
  if (const Ref<ScrollView> list = object ? ScrollView::DraggedBy(*object) : nullptr) list->Scroll(wheel);
}

void Follow(Touch& touch, const Finger& finger) {
  now = &touch;
  touch.id = finger.id;
  touch.position = finger.position;
  touch.movement = finger.movement;
  Meet(touch);
  if (finger.began) {
    Begin(touch);
  } else if (touch.down) {
    Move(touch);
  }
  if (finger.ended && touch.down) End(touch);
}

void FollowMouse() {
  const std::vector<Finger> buttons = Input::MouseButtons();
  const auto left = std::ranges::find(buttons, Finger::Mouse, &Finger::id);
  if (left != buttons.end()) {
    Follow(mouse, *left);
  } else if (Input::Scheme() == ControlScheme::Mouse && Input::MousePosition().x >= 0) {
    now = &mouse;
    mouse.movement = Input::MousePosition() - mouse.position;
    mouse.position = Input::MousePosition();
    Meet(mouse);
  } else {
    return HoverOver(nullptr);
  }
  if (!mouse.down) HoverOver(mouse.current);
  if (Input::Wheel() != 0) Turn(mouse.current, Input::Wheel());
}

void FollowFingers() {
  std::vector<Finger> touching = Input::Fingers();
  if (const std::optional<Finger> pad = PadSelection::Update()) touching.push_back(*pad);
  if (!touching.empty()) HoverOver(nullptr);
  for (const Finger& finger : touching) {
    auto touch = std::ranges::find(fingers, finger.id, [](const auto& known) { return known->id; });
    if (touch == fingers.end()) touch = fingers.insert(fingers.end(), std::make_unique<Touch>());
    Follow(**touch, finger);
  }
  std::erase_if(fingers, [](const std::unique_ptr<Touch>& touch) {
    if (!touch->down && now == touch.get()) now = &mouse;
    return !touch->down;
  });
}

}  // namespace

void Touch::Listen() {
  static const bool listening = [] {
    World::OnStep(Step::Outside, [] { Update(); });
    return true;
  }();
  (void)listening;
}

void Touch::Update() {
  Input::Update();
  Keyboard::Update();
  FollowMouse();
  FollowFingers();
}

Touch& Touch::Now() {
  return *now;
}

void Touch::SetNow(Touch& touch) {
  now = &touch;
}

std::vector<Touch*> Touch::Active() {
  std::vector<Touch*> active;
  if (mouse.down) active.push_back(&mouse);
  for (const std::unique_ptr<Touch>& touch : fingers) {
    if (touch->down) active.push_back(touch.get());
  }
  return active;
}

Touch& Touch::Mouse() {
  return mouse;
}

Vec2 Touch::LastPosition() {
  return lastPosition;
}
Vec3 Touch::LastWorldPosition() {
  return lastWorldPosition;
}
Ref<UICamera> Touch::EventCamera() {
  return eventCamera;
}
Ref<Object> Touch::Hovered() {
  return hovered;
}
Ref<Object> Touch::Selected() {
  return selected;
}

void Touch::Select(const Ref<Object>& object) {
  if (object == selected || (!object && !selected)) return;
  const Ref<Object> before = std::exchange(selected, object);
  Tell(before, TouchMessage::Select, false);
  Tell(object, TouchMessage::Select, true);
}

void Touch::SetFallThrough(const Ref<Object>& object) {
  fallThrough = object;
}

void Touch::Reset() {
  mouse = {};
  fingers.clear();
  now = &mouse;
  lastPosition = Vec2(0);
  lastWorldPosition = Vec3(0);
  eventCamera = nullptr;
  selected = hovered = fallThrough = nullptr;
  lastClick = {};
  PadSelection::Reset();
  Input::Reset();
}
