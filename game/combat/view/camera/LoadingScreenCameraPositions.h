#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/AspectRatio.h"

class Camera;
class MeshRenderer;

// Fits a 3D backdrop to the screen's aspect ratio: moves the camera to the place for this ratio, and shows
// only the mesh for it.
class LoadingScreenCameraPositions final : public Component {
 public:
  struct Backdrop {
    Ref<Object> position;
    Ref<MeshRenderer> mesh;
    std::string material;  // a path, so that only the one that is shown is loaded
    static void Describe(Type<Backdrop>& type);
  };
  static void Describe(Type<LoadingScreenCameraPositions>& type);

  Ref<Camera> targetCamera;
  Backdrop normal, wide, threeByTwo, widest;
  // For building the scene. Each of these acts once, in the next frame.
  AspectRatio::Ratio TestRatio = AspectRatio::Ratio::r_unset;
  bool Reset = false;

  void Select(AspectRatio::Ratio ratio);
  void Unselect();

  void OnFirstFrame() override { Select(AspectRatio::GetAspectRatio()); }
  void OnFrame() override;

 private:
  const Backdrop& BackdropFor(AspectRatio::Ratio ratio) const;
};
