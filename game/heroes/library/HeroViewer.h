#pragma once

#include "engine/toolkit/Widget.h"

// Turns a figure of the scene while the player drags on the widget. After a while the figure turns back.
class HeroViewer final : public Widget {
 public:
  static void Describe(Type<HeroViewer>& type);

  std::vector<Action<>> onLoaded;  // called when a target has been set

  void SetTarget(const Ref<Object>& target);
  Ref<Object> TargetObject() const { return _object; }
  void Reset() { _rot = _rotTimer = _toRot = 0; }

  void OnDragStart() { _rotTimer = 0; }
  void OnDrag(Vec2 delta) { _toRot -= delta.x * inputRotationScale; }
  void OnDragEnd() { _rotTimer = rotateBackTimeout; }

  void OnFrame() override;

 private:
  void TurnBack();

  float rotationSpeed = 1, rotateBackTimeout = 2, inputRotationScale = 1;
  Ref<Object> _object;
  float _rot = 0, _rotTimer = 0, _toRot = 0;  // in degrees and seconds
};
