#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Object.h"
#include "engine/toolkit/Area.h"

// How a drag must begin to pick up the item. Other drags are left to other components, mostly a scroll view.
JSON_ENUM(DragRestriction, None, Horizontal, Vertical, PressAndHold);

// Can be dragged, and dropped on whatever is beneath the finger. Meanwhile, touches ignore it, and it is
// drawn over everything else. Derived classes define what picking up and dropping do.
class DragItem : public Component {
 public:
  static void Describe(Type<DragItem>& type);

  DragRestriction restriction = DragRestriction::None;
  bool cloneOnDrag = false;  // a copy is dragged, and destroyed when it is dropped
  float holdTime = 0.5f;     // for PressAndHold

  bool IsDragging() const { return _dragging; }
  // Picks up the item with the current touch.
  void StartDragging();

  virtual void OnDragDropStart();
  virtual void OnDragDropMove(Vec2 movement);           // in pixels
  virtual void OnDragDropRelease(Ref<Object> surface);  // null if nothing is there
  // Called first on a new copy. Code that makes a copy and drags it at once must call this itself.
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
  std::vector<Ref<Component>> _colliders;  // switched off while it is dragged
  Ref<Component> _ownPanel;                // lifts it over everything else
  Ref<Object> _home;
  int32_t _homeIndex = 0;
  Vec3 _homePlace = Vec3(0);
};
