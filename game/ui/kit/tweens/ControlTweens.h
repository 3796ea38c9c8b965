#pragma once

#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tween.h"

// Moves the contents of a scroll view by an offset. Other movements can go on at the same time.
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

  float Value() const { return Owner().Get<ProgressBar>()->Value(); }
  void SetValue(float value);

 protected:
  void Update(float factor, bool) override { SetValue(std::lerp(from, to, Clamp01(factor))); }
};

// In layouts, a rotation is written as three angles.
template <>
struct Json::FieldOf<Quat> : Json::PlainField<Quat> {
  static void Read(Quat& field, const Value& value, Reading& reading);
  static Value Write(const Quat& field) { return FieldOf<Vec3>::Write(ToEuler(field)); }
};

// Turns an object the shortest way, while TweenRotation changes its angles.
class TweenRotationQuaternion final : public Tween {
 public:
  static void Describe(Type<TweenRotationQuaternion>& type);
  static TweenRotationQuaternion& Begin(Object& object, float duration, Quat rotation);

  Quat from = Identity, to = Identity;
  bool quaternionLerp = false;

  Quat Value() const { return Owner().LocalRotation(); }
  void SetValue(Quat rotation) { Owner().SetLocalRotation(rotation); }
  void SetStartToCurrent() override { from = Value(); }
  void SetEndToCurrent() override { to = Value(); }

 protected:
  void Update(float factor, bool finished) override;

 private:
  static inline const Quat Identity = Quat(1, 0, 0, 0);
};
