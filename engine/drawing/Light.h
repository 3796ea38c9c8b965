#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/objects/LayerMask.h"
#include "engine/objects/Object.h"

JSON_ENUM(LightKind, Sun, Point);

// Light on some layers: a sun that shines along its object's forward axis, or a lamp at its object's place.
class Light final : public Component {
 public:
  static void Describe(Type<Light>& type);

  LightKind kind = LightKind::Sun;
  Color color;
  float intensity = 1;
  float range = 10;
  LayerMask layers;

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
};

// The air of a scene: light from all sides, the warm rim around figures, fog and the sky. Without one, there
// is no fog, and the light is plain daylight.
class Atmosphere final : public Component {
 public:
  static void Describe(Type<Atmosphere>& type);

  Color skyLight{0.62f, 0.66f, 0.78f, 1};
  Color groundLight{0.42f, 0.36f, 0.36f, 1};
  Color rim{1, 0.85f, 0.6f, 0.5f};
  Color fog{0.8f, 0.85f, 0.95f, 1};
  float fogBegin = 0, fogEnd = 0;      // no fog unless the end is farther away
  float fogFloor = 0, fogCeiling = 0;  // the fog thins out between these heights, if they differ
  LayerMask layers;
  Ref<Material> sky;

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

  // The light that falls on a layer, as seen from a point.
  static LightBlock For(int32_t layer, Vec3 viewer);
  static Ref<Atmosphere> Of(int32_t layer);
};
