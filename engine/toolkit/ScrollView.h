#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Panel.h"

class ScrollBar;

JSON_ENUM(ScrollMovement, Horizontal, Vertical, Both);

// Brings one of a scroll view's children to its middle when it comes to rest.
class ScrollCentering {
 public:
  virtual ~ScrollCentering() = default;
  virtual bool MayCenter() const = 0;    // switched on
  virtual bool IsPassDelay() const = 0;  // has waited long enough
  virtual float PageThreshold() const = 0;
  virtual void UpdateRecenter() = 0;
};

// Moves what a panel shows: the panel's object goes one way and its clipping back. A finger drags it by
// whatever it can touch in there; a collider on the object itself covers what is seen.
class ScrollView : public Component {
 public:
  static void Describe(Type<ScrollView>& type);

  ScrollMovement movement = ScrollMovement::Vertical;
  PivotPoint contentPivot = PivotPoint::TopLeft;  // where the content begins, and where it rests if it fits
  bool disableDragIfFits = true;
  bool restrictWithinPanel = true;
  bool momentumAndSpring = true;  // else it stops dead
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

  void ShowStart();  // also of a list that has been laid out before the view itself had its size
  void SetDragAmount(float x, float y, bool updateBars);  // 0 to 1 from the left and from the top
  Vec2 DragAmount();
  void MoveRelative(Vec3 offset);  // in units of the panel's parent
  void MoveAbsolute(Vec3 offset);  // in the world
  // True when it had to move, or begins to.
  bool RestrictWithinBounds(bool instantly);
  void Scroll(float notches);       // of a wheel, up is above 0; then it keeps within its bounds
  void Reveal(const Object& item);  // glides no further than it takes to show all of it
  void UpdateScrollBars();

  // In the world, for each 60th of a second; it fades by itself.
  Vec3 CurrentMomentum() const { return _momentum; }
  void SetCurrentMomentum(Vec3 momentum);
  void DisableSpring();

  void SetCentering(const Ref<ScrollCentering>& centering) { _centering = centering; }

  // The one that a finger drags which begins on that object.
  static Ref<ScrollView> DraggedBy(const Object& object);
  // What the touch does whose messages are being sent. Of several, the last one leads.
  void Press(bool down);
  void Drag();

  void OnFirstFrame() override;
  void OnLateFrame() override;
  void OnSwitchedOff() override;

 private:
  Rect VisibleRect() const;  // without the soft edges
  Vec2 WayBack();            // what brings the content to where it belongs
  bool MayDrag();
  Vec3 TouchPoint() const;
  void Coast(float seconds);
  void FitCollider();
  void FollowWithBars();

  std::optional<Bounds> _bounds;
  std::optional<Vec2> _corner;  // of the panel, however far it is scrolled
  std::array<uint32_t, 3> _boundsState{};
  Ref<ScrollCentering> _centering;
  Vec3 _momentum = Vec3(0);
  Vec3 _lastPoint = Vec3(0);
  Vec2 _panelSize = Vec2(0), _contentSize = Vec2(0);  // that the bars show
  bool _gliding = false;                              // by its spring
  std::optional<int32_t> _finger;                     // that leads
  bool _dragged = false, _coasting = false, _placed = false, _updatingBars = false;
  double _lastDrag = 0;
};

// What lies here drags the scroll view that is named, which may be elsewhere, or else the nearest above.
class DragScrollView : public Component {
 public:
  static void Describe(Type<DragScrollView>& type);

  Ref<ScrollView> scrollView;
};
