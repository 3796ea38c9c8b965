#pragma once

#include "engine/objects/Object.h"

class Camera;
class Renderer;

// Shows its object, and everything below it, only while a camera is within a certain range of distances.
class DistanceCulling final : public Component {
 public:
  static void Describe(Type<DistanceCulling>& type);

  Ref<Camera> camera;
  float DistanceMin = 0, DistanceMax = 1;

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  std::vector<Ref<Renderer>> _renderers;
  bool _shouldBeVisible = true;
};
