#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Object.h"

class Mesh;

// For a scene: the color of all figures' shadows in it.
class ShadowConfig final : public Component {
 public:
  static void Describe(Type<ShadowConfig>& type);

  Color shadowColor{0, 0, 0, 1};
};

// A figure has one shadow. By default, it is that of the sun, or a dark spot where the sun casts none. The
// quality setting "Shadows" may replace it: 1 is a BlobShadow, 2 a SphereShadow, 3 a ShadowSlot.
class FigureShadow : public Component {
 public:
  static void Describe(Type<FigureShadow>& type);
  static void Add(Object& figure, int32_t shadows);  // also sets it up; does nothing for other numbers

  Color shadowColor{0, 0, 0, 1};

  void SetShadowVisible(bool visible) { _shadowVisible = visible; }

 protected:
  // Removes the figure's default shadow, and uses the shadow color of the scene.
  void TakeOver();
  // Each shadow is slightly higher than the one before, so that they do not flicker where they overlap.
  void Draw(Mesh& mesh, Vec3 position, Quat rotation, Vec3 scale, Material& material, float opacity = 1);

  bool _shadowVisible = true;
  Properties _props;

 private:
  float _lift = 0;
};
