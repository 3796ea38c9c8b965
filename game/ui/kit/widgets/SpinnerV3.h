#pragma once

#include "engine/objects/Object.h"

class SpinnerDot;
class Widget;

// Shows that the game is busy: a turning ring of dots that grow one after the other.
class SpinnerV3 final : public Component {
 public:
  static void Describe(Type<SpinnerV3>& type);

  Ref<Widget> dotTemplate;  // the first dot
  int32_t numDots = 12;
  float spinSpeed = 0;  // degrees per second, clockwise
  float dotAnimTime = 0.5f, totalAnimationTime = 2, dotHoldTime = 1;
  float pixelSpread = 48;     // from the middle to the dots
  std::vector<Color> Colors;  // a dot takes the next one each time it grows

  void CollectSceneObjects(std::vector<Ref<Object>>& list) const;  // of all dots but the last

  void OnCreated() override;
  void OnFrame() override;

 private:
  std::vector<Ref<SpinnerDot>> _dotScripts;
};

class SpinnerDot final : public Component {
 public:
  static void Describe(Type<SpinnerDot>& type) { type.Base<Component>(); }

  Ref<SpinnerV3> spinner;
  float offset = 0;  // seconds until it first grows

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  enum class DotState { Wait, ScaleUp, Pause, ScaleDown };

  bool Passes(float seconds, DotState next);
  void AdvanceColor();
  void Show(float part);

  Ref<Widget> _widget;
  size_t _colorIndex = 99;
  float _fullAlpha = 1;
  DotState _state = DotState::Wait;
  float _timer = 0;
};
