#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Panel.h"

class ScrollBar;

JSON_ENUM(ScrollMovement, Horizontal, Vertical, Both);

// Centers one of a scroll view's children when the view comes to rest.
class ScrollCentering {
 public:
  virtual ~ScrollCentering() = default;
  virtual bool MayCenter() const = 0;    // switched on
  virtual bool IsPassDelay() const = 0;  // has waited long enough
  virtual float PageThreshold() const = 0;
  virtual void UpdateRecenter() = 0;
};

// Scrolls the content of a panel: moves the panel's object one way, and its clipping back. A finger can drag
// it by everything inside that it can touch. A collider on the object itself covers the visible part.
class ScrollView : public Component {
 public:
  static void Describe(Type<ScrollView>& type);

  ScrollMovement movement = ScrollMovement::Vertical;
  PivotPoint contentPivot = PivotPoint::TopLeft;  // where the content begins, and where it rests if it fits
  bool disableDragIfFits = true;
  bool restrictWithinPanel = true;
  bool momentumAndSpring = true;  // if off, it stops at once
  float momentumAmount = 35;
  float wheelFactor = 0.25f;
  Ref<ScrollBar> horizontalBar, verticalBar;
  Handlers onDragStarted, onDragFinished, onStoppedMoving;

  Ref<Panel> UsedPanel() const { return Owner().Get<Panel>(); }
  bool CanMoveHorizontally() const { return movement != ScrollMovement::Vertical; }
  bool CanMoveVertically() const { return movement != ScrollMovement::Horizontal; }
  // Whether the content is larger than the panel.
  bool ShouldMoveHorizontally();
  bool ShouldMoveVertically();
  bool IsPressed() const { return _finger.has_value(); }
  bool IsDragging() const { return _dragged; }

  // What the content covers, in the panel's space.
  const Bounds& ContentBounds();
  void InvalidateBounds() { _bounds.reset(); }

  void ShowStart();  // also if the list was laid out before the view had its size
  void SetDragAmount(float x, float y, bool updateBars);  // 0 to 1 from the left and from the top
  Vec2 DragAmount();
  void MoveRelative(Vec3 offset);  // in units of the panel's parent
  void MoveAbsolute(Vec3 offset);  // in the world
  // True if the content had to move, or begins to.
  bool RestrictWithinBounds(bool instantly);
  void Scroll(float notches);       // of a wheel, up is above 0; then it keeps within its bounds
  void Reveal(const Object& item);  // moves just far enough to show all of it
  void UpdateScrollBars();

  // In world units per 60th of a second. It fades by itself.
  Vec3 CurrentMomentum() const { return _momentum; }
  void SetCurrentMomentum(Vec3 momentum);
  void DisableSpring();

  void SetCentering(const Ref<ScrollCentering>& centering) { _centering = centering; }

  // The scroll view that moves when a finger drags this object.
  static Ref<ScrollView> DraggedBy(const Object& object);
  // For the touch whose messages are being sent. Of several touches, the last one moves the view.
  void Press(bool down);
  void Drag();

  void OnFirstFrame() override;
  void OnLateFrame() override;
  void OnSwitchedOff() override;

 private:
  Rect VisibleRect() const;  // without the soft edges
  Vec2 WayBack();            // how far the content must move to where it belongs
  bool MayDrag();
  Vec3 TouchPoint() const;
  void Coast(float seconds);
  void FitCollider();
  void FollowWithBars();

  std::optional<Bounds> _bounds;
  std::optional<Vec2> _corner;  // of the panel, without the scrolling
  std::array<uint32_t, 3> _boundsState{};
  Ref<ScrollCentering> _centering;
  Vec3 _momentum = Vec3(0);
  Vec3 _lastPoint = Vec3(0);
  Vec2 _panelSize = Vec2(0), _contentSize = Vec2(0);  // that the bars show
  bool _gliding = false;                              // by its spring
  std::optional<int32_t> _finger;                     // the one that moves the view
  bool _dragged = false, _coasting = false, _placed = false, _updatingBars = false;
  double _lastDrag = 0;
};

// Drags on this object move the scroll view that it names, or else the nearest one above.
class DragScrollView : public Component {
 public:
  static void Describe(Type<DragScrollView>& type);

  Ref<ScrollView> scrollView;
};
