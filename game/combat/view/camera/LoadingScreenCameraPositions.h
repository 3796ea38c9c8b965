#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/AspectRatio.h"

class Camera;
class MeshRenderer;

// Frames a backdrop in three dimensions for the shape of the screen: moves the camera to the place for that
// shape, and shows its mesh alone.
class LoadingScreenCameraPositions final : public Component {
 public:
  struct Backdrop {
    Ref<Object> position;
    Ref<MeshRenderer> mesh;
    std::string material;  // a path: only the one that is shown is loaded
    static void Describe(Type<Backdrop>& type);
  };
  static void Describe(Type<LoadingScreenCameraPositions>& type);

  Ref<Camera> targetCamera;
  Backdrop normal, wide, threeByTwo, widest;
  // For whoever builds the scene: each acts once, in the next frame.
  AspectRatio::Ratio TestRatio = AspectRatio::Ratio::r_unset;
  bool Reset = false;

  void Select(AspectRatio::Ratio ratio);
  void Unselect();

  void OnFirstFrame() override { Select(AspectRatio::GetAspectRatio()); }
  void OnFrame() override;

 private:
  const Backdrop& BackdropFor(AspectRatio::Ratio ratio) const;
};
