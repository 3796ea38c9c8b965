#pragma once

#include "engine/drawing/Renderer.h"

// Shows the pictures of a sheet one after the other, from the upper left.
class TextureAnimator final : public Component {
 public:
  static void Describe(Type<TextureAnimator>& type);

  int32_t uvAnimationTileX = 24, uvAnimationTileY = 1;
  float framesPerSecond = 10;

  void OnSwitchedOn() override { _prevIndex = -1; }
  void OnFrame() override;

 private:
  int32_t _prevIndex = -1;
};

// Scrolls and rotates two texture layers, by parts of the texture and by degrees per second.
class TextureScroll final : public Component {
 public:
  static void Describe(Type<TextureScroll>& type);

  float diffuse1ScrollX = 0, diffuse1ScrollY = 0, diffuse2ScrollX = 0, diffuse2ScrollY = 0;
  float normal1ScrollX = 0, normal1ScrollY = 0, normal2ScrollX = 0, normal2ScrollY = 0;
  float rotate1 = 0, rotate2 = 0;

  void OnFrame() override;
};

// Rotates its object. The speed is in degrees per second.
class BasicRotation final : public Component {
 public:
  static void Describe(Type<BasicRotation>& type);

  Vec3 Axis = Vec3(0, 0, 1);
  bool WorldSpace = false;  // around its position in the world; otherwise around the one within its parent
  float Speed = 1;

  void OnFrame() override;
};

// Fades a renderer's material from one alpha to another.
class SlowFade final : public Component {
 public:
  static void Describe(Type<SlowFade>& type);

  Ref<Renderer> Target;
  Color From, To;  // only the alphas are used
  float Delay = 0, Duration = 1;

  void OnFirstFrame() override { Show(From.a); }
  void OnFrame() override;

 private:
  void Show(float alpha) const;

  float _time = 0;
};

// Changes when its object is drawn.
class ForceRenderQueue final : public Component {
 public:
  static void Describe(Type<ForceRenderQueue>& type);

  int32_t renderQueue = 2000;

  void OnFirstFrame() override;
};
