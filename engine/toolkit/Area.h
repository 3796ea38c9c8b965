#pragma once

#include "engine/toolkit/Anchors.h"

// A rectangle in its object's plane: a widget or a panel. Its alpha also applies to everything below it.
class Area : public Component {
 public:
  static void Describe(Type<Area>& type);

  // In the object's own units.
  virtual Rect LocalRect() const = 0;
  // Bottom left, top left, top right, bottom right.
  std::array<Vec3, 4> LocalCorners() const;
  std::array<Vec3, 4> WorldCorners() const;
  Vec3 LocalCenter() const;

  virtual float Alpha() const = 0;
  virtual void SetAlpha(float alpha) = 0;
  float FinalAlpha() const;  // with all areas above

  // --- anchors. Code that changes them calls UpdateAnchors if it needs the result before the next frame.
  Anchors anchors;
  bool IsAnchored() const { return anchors.AnySet(); }
  // Makes all four edges follow one object, at these distances from its own edges; null releases them.
  void SetAnchors(const Ref<Object>& target, int32_t left = 0, int32_t bottom = 0, int32_t right = 0,
                  int32_t top = 0);
  void UpdateAnchors();                            // even if nothing seems to have changed
  static void UpdateAnchorsBelow(Object& object);  // of all areas, the object's own included

  // Increases with each change of the rectangle.
  uint32_t Changes() const { return _changes; }
  // The same for all areas together; also increases when one is added or removed.
  static uint32_t ChangesOfAll();

  // Updates the places of all anchored areas. The engine calls this before it lays out the panels.
  static void UpdateAllAnchors();

  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  // Moves and sizes the area; the rectangle is in its parent's space.
  virtual void Fit(const Rect& inParent) = 0;
  void MarkResized();

 private:
  void FollowAnchors();
  uint64_t AnchorState();
  uint64_t AnchorValues();

  uint64_t _anchorState = 0;  // AnchorState when the anchors were last applied
  // A quicker form of that, for an area that is anchored only to the one directly above it.
  uint64_t _anchorValues = 0;
  const Object* _anchoredBelow = nullptr;
  bool _anchoring = false;
  uint32_t _changes = 1;
};
