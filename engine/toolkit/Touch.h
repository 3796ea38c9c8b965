#pragma once

#include "engine/input/Input.h"
#include "engine/objects/Object.h"

class ScrollView;
class UICamera;

// The messages that go by name to every component of the object that is touched, switched off or not.
namespace TouchMessage {
inline constexpr std::string_view Hover = "OnHover";          // bool
inline constexpr std::string_view Press = "OnPress";          // bool
inline constexpr std::string_view Click = "OnClick";          //
inline constexpr std::string_view Select = "OnSelect";        // bool
inline constexpr std::string_view DragStart = "OnDragStart";  //
inline constexpr std::string_view Drag = "OnDrag";            // Vec2, in pixels
inline constexpr std::string_view DragEnd = "OnDragEnd";      //
inline constexpr std::string_view DragOver = "OnDragOver";    // Ref<Object>: what is dragged
inline constexpr std::string_view DragOut = "OnDragOut";      // Ref<Object>: what is dragged
inline constexpr std::string_view Drop = "OnDrop";            // Ref<Object>: what was dragged here
inline constexpr std::string_view Scroll = "OnScroll";        // float, up is above 0
}  // namespace TouchMessage

// One finger, or the mouse, on its way over the screen. Writing its four objects hands a running press over
// to another object, which then gets the release.
class Touch {
 public:
  int32_t id = Finger::Mouse;
  Vec2 position = Vec2(0);       // in pixels from the bottom left corner
  Vec2 movement = Vec2(0);       // in this frame
  float lasted = 1;              // that movement, in usual frames: less than one on a quick screen
  Vec2 totalMovement = Vec2(0);  // since the press
  Ref<Object> pressed;           // gets the release
  Ref<Object> dragged;           // gets the drags
  Ref<Object> last;              // was beneath before
  Ref<Object> current;           // is beneath now
  Ref<ScrollView> list;          // in which the press began: it is dragged along
  Ref<UICamera> camera;          // through which it was found
  bool down = false;
  bool dragging = false;
  bool mayClick = false;  // has not moved too far for a click
  bool isStray = false;   // the second half of a double click whose first was for something else
  float rested = 0;       // seconds since it has moved

  // --- whose messages are being sent; outside of messages the last one
  static Touch& Now();
  static void SetNow(Touch& touch);
  static std::vector<Touch*> Active();  // those that are down, the mouse too
  static Touch& Mouse();

  // These hold outside of messages too.
  static Vec2 LastPosition();
  static Vec3 LastWorldPosition();  // on the plane of what is touched
  static Ref<UICamera> EventCamera();

  // What keys and the gamepad act on.
  static Ref<Object> Selected();
  static void Select(const Ref<Object>& object);
  static Ref<Object> Hovered();  // by the mouse

  // Gets all messages of touches that meet nothing.
  static void SetFallThrough(const Ref<Object>& object);

  // From the next frame on input is taken in and turned into messages; a window's closing too. The first
  // camera for touches sees to it; a program with a window does before.
  static void Listen();
  // What that does in each frame.
  static void Update();
  static void Reset();
};
