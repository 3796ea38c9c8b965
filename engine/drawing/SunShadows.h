#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/StillPicture.h"

// Belongs beside a sun. Solid things within a box around the sun's place then cast shadows. Only one sun of a
// scene may have this. At a low level of quality, there are no shadows.
class SunShadows final : public Component {
 public:
  static void Describe(Type<SunShadows>& type);

  Vec3 reach = Vec3(10, 10, 20);  // half the box, as the sun sees it: across, upwards and along its rays
  float fineness = 40;            // pixels of the shadows per unit, at a high level of quality

  // How far the sun's rays get if only things that stand still block them; null without such a picture.
  static const StillShapes* Still();
  bool AreCast() const { return _camera && _camera->On(); }

  void OnCreated() override;
  void OnLateFrame() override;
  void OnSwitchedOff() override;

 private:
  std::unique_ptr<RenderTexture> _depths;
  std::shared_ptr<StillShapes> _still;
  Ref<Camera> _camera;
};
