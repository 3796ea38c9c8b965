#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Object.h"
#include "engine/toolkit/Area.h"

// How a drag must begin to pick the item up; others are left to whoever else hears them, a scroll view
// mostly.
JSON_ENUM(DragRestriction, None, Horizontal, Vertical, PressAndHold);

// Can be dragged, and be dropped on what lies beneath the finger: touches see through it meanwhile. It floats
// over all else. A kind derives from it and says what picking up and dropping mean.
class DragItem : public Component {
 public:
  static void Describe(Type<DragItem>& type);

  DragRestriction restriction = DragRestriction::None;
  bool cloneOnDrag = false;  // a copy is dragged, and destroyed when it is dropped
  float holdTime = 0.5f;     // for PressAndHold

  bool IsDragging() const { return _dragging; }
  // Picks the item up with the touch that is going on.
  void StartDragging();

  virtual void OnDragDropStart();
  virtual void OnDragDropMove(Vec2 movement);           // in pixels
  virtual void OnDragDropRelease(Ref<Object> surface);  // null over nothing
  // What a new copy does first; code that makes one to be dragged at once calls it itself.
  virtual void OnStart() {}

  void OnPress(bool down);
  void OnDragStart();
  void OnDrag(Vec2 movement);
  void OnDragEnd();

  void OnFrame() override;
  void OnSwitchedOff() override;

 private:
  void SetSeenThrough(bool through);
  void Release(const Ref<Object>& surface);

  bool _dragging = false, _isClone = false;
  bool _pressed = false;
  float _held = 0;
  std::vector<Ref<Component>> _colliders;  // that are off while it is dragged
  Ref<Component> _ownPanel;                // that lifts it over everything
  Ref<Object> _home;
  int32_t _homeIndex = 0;
  Vec3 _homePlace = Vec3(0);
};
