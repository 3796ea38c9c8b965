#pragma once

#include "engine/toolkit/Tween.h"
#include "engine/toolkit/Widget.h"

// The kinds of tween that come with the toolkit. Each begins from the present value.

class TweenPosition final : public Tween {
 public:
  static void Describe(Type<TweenPosition>& type);
  static TweenPosition& Begin(Object& object, float duration, Vec3 to);

  Vec3 from = Vec3(0), to = Vec3(0);
  bool inWorld = false;

  void SetStartToCurrent() override { from = Now(); }
  void SetEndToCurrent() override { to = Now(); }

 protected:
  void Update(float factor, bool finished) override;

 private:
  Vec3 Now() const { return inWorld ? Owner().Position() : Owner().LocalPosition(); }
};

class TweenScale final : public Tween {
 public:
  static void Describe(Type<TweenScale>& type);
  static TweenScale& Begin(Object& object, float duration, Vec3 to);

  Vec3 from = Vec3(1), to = Vec3(1);

  void SetStartToCurrent() override { from = Owner().LocalScale(); }
  void SetEndToCurrent() override { to = Owner().LocalScale(); }

 protected:
  void Update(float factor, bool finished) override;
};

// Changes the angles, in degrees, so it can turn around more than once.
class TweenRotation final : public Tween {
 public:
  static void Describe(Type<TweenRotation>& type);

  Vec3 from = Vec3(0), to = Vec3(0);

  void SetStartToCurrent() override { from = ToEuler(Owner().LocalRotation()); }
  void SetEndToCurrent() override { to = ToEuler(Owner().LocalRotation()); }

 protected:
  void Update(float factor, bool finished) override;
};

// Fades the widget or panel on the object, or else the first one below. Everything below that fades, too.
class TweenAlpha final : public Tween {
 public:
  static void Describe(Type<TweenAlpha>& type);
  static TweenAlpha& Begin(Object& object, float duration, float to);

  float from = 1, to = 1;

  void SetStartToCurrent() override;
  void SetEndToCurrent() override;

 protected:
  void Update(float factor, bool finished) override;

 private:
  Ref<Area> Target() const;
};

class TweenColor final : public Tween {
 public:
  static void Describe(Type<TweenColor>& type);
  static TweenColor& Begin(Object& object, float duration, Color to);

  Color from, to;

  void SetStartToCurrent() override;
  void SetEndToCurrent() override;

 protected:
  void Update(float factor, bool finished) override;
};

// For the camera on the object.
class TweenFieldOfView final : public Tween {
 public:
  static void Describe(Type<TweenFieldOfView>& type);

  float from = 60, to = 60;

  void SetStartToCurrent() override;
  void SetEndToCurrent() override;

 protected:
  void Update(float factor, bool finished) override;
};
