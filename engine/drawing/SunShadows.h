#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/StillPicture.h"

// Beside a sun: what is solid and stands within a box around the sun's place casts shadows. One sun of a
// scene may have them; a low level of quality goes without.
class SunShadows final : public Component {
 public:
  static void Describe(Type<SunShadows>& type);

  Vec3 reach = Vec3(10, 10, 20);  // half the box, as the sun sees it: across, upwards and along its rays
  float fineness = 40;            // points for one unit, at a high level of quality

  // How far the rays get that only things which stand still are in the way of; null without such a picture.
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
