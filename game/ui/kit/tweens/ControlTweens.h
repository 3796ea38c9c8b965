#pragma once

#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tween.h"

// Moves what a scroll view shows by an offset. Other movements of it go on beside this one.
class TweenHorizontalScrollView final : public Tween {
 public:
  static void Describe(Type<TweenHorizontalScrollView>& type) { type.Base<Tween>(); }
  static TweenHorizontalScrollView& Begin(ScrollView& scrollView, float duration, Vec3 toPosition);

 protected:
  void Update(float factor, bool finished) override;

 private:
  Ref<ScrollView> scrollView;
  Vec3 toPosition = Vec3(0), lastMove = Vec3(0);
};

// Fills or empties the progress bar on the same object.
class TweenProgressBar final : public Tween {
 public:
  static void Describe(Type<TweenProgressBar>& type);
  static TweenProgressBar& Begin(ProgressBar& progressBar, float duration, float value);

  float from = 0, to = 0;

 protected:
  void Update(float factor, bool finished) override;

 private:
  Ref<ProgressBar> _progressBar;
};

// Turns an object the short way, where TweenRotation goes by its angles.
class TweenRotationQuaternion final : public Tween {
 public:
  static void Describe(Type<TweenRotationQuaternion>& type);
  static TweenRotationQuaternion& Begin(Object& object, float duration, Quat rotation);

  Quat from = Identity, to = Identity;
  bool quaternionLerp = false;

  void SetStartToCurrent() override { from = Owner().LocalRotation(); }
  void SetEndToCurrent() override { to = Owner().LocalRotation(); }

 protected:
  void Update(float factor, bool finished) override;

 private:
  static inline const Quat Identity = Quat(1, 0, 0, 0);
};
