#pragma once

#include "engine/input/Input.h"
#include "engine/objects/Object.h"

class ScrollView;
class UICamera;

// Messages that are sent by name to every component of the touched object, even if it is switched off.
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

// One finger, or the mouse, on the screen. Its four objects can be changed to hand over a running press. The
// new object then gets the release.
class Touch {
 public:
  int32_t id = Finger::Mouse;
  Vec2 position = Vec2(0);       // in pixels from the bottom left corner
  Vec2 movement = Vec2(0);       // in this frame
  float lasted = 1;              // how much of a usual frame that took, at most 1
  Vec2 totalMovement = Vec2(0);  // since the press
  Ref<Object> pressed;           // gets the release
  Ref<Object> dragged;           // gets the drags
  Ref<Object> last;              // the one beneath before
  Ref<Object> current;           // the one beneath now
  Ref<ScrollView> list;          // in which the press began; it scrolls with the touch
  Ref<UICamera> camera;          // through which it was found
  bool down = false;
  bool dragging = false;
  bool mayClick = false;  // has not moved too far for a click
  bool isStray = false;   // the second half of a double click whose first was for something else
  float rested = 0;       // seconds since it last moved

  // --- the touch whose messages are being sent, or else the last one
  static Touch& Now();
  static void SetNow(Touch& touch);
  static std::vector<Touch*> Active();  // those that are down, the mouse too
  static Touch& Mouse();

  // These are also valid outside of messages.
  static Vec2 LastPosition();
  static Vec3 LastWorldPosition();  // on the plane of what is touched
  static Ref<UICamera> EventCamera();

  // The object that keys and the gamepad act on.
  static Ref<Object> Selected();
  static void Select(const Ref<Object>& object);
  static Ref<Object> Hovered();  // by the mouse

  // This object gets the messages of all touches that hit nothing.
  static void SetFallThrough(const Ref<Object>& object);

  // From the next frame on, input is turned into messages, and the window can be closed. The first camera for
  // touches calls this; a program with a window calls it earlier.
  static void Listen();
  // Runs in each frame after Listen.
  static void Update();
  static void Reset();
};
