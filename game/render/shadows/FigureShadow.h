#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Object.h"

class Mesh;

// In a scene: the color of all figures' shadows there.
class ShadowConfig final : public Component {
 public:
  static void Describe(Type<ShadowConfig>& type);

  Color shadowColor{0, 0, 0, 1};
};

// A figure has one shadow. By itself it casts the sun's, or stands on a dark spot where no sun casts any. The
// quality's "Shadows" may choose one of these in their place: 1 a BlobShadow, 2 a SphereShadow, 3 a
// ShadowSlot.
class FigureShadow : public Component {
 public:
  static void Describe(Type<FigureShadow>& type);
  static void Add(Object& figure, int32_t shadows);  // and sets it up; nothing for another number

  Color shadowColor{0, 0, 0, 1};

  void SetShadowVisible(bool visible) { _shadowVisible = visible; }

 protected:
  // Takes away the shadows that the figure has by itself, and takes on the scene's color.
  void TakeOver();
  // Each lies a little higher than the one before, so that no two fight for a pixel.
  void Draw(Mesh& mesh, Vec3 position, Quat rotation, Vec3 scale, Material& material, float opacity = 1);

  bool _shadowVisible = true;
  Properties _props;

 private:
  float _lift = 0;
};
