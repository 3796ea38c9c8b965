#pragma once

#include "engine/drawing/Camera.h"
#include "game/render/DoubleBufferedRenderTexture.h"

class OutlineSlot;

// For use beside a camera: in every frame, draws the shapes of all visible OutlineSlots, each in its color.
// The camera's RefractionMagicImageEffect draws the lines around them.
class OutlineSlotManager final : public Component {
 public:
  static void Describe(Type<OutlineSlotManager>& type) { type.Base<Component>(); }
  static Ref<OutlineSlotManager> Instance();  // the first one in the scenes, if any

  void AddOutlineSlot(OutlineSlot& slot);
  void RemoveOutlineSlot(OutlineSlot& slot);
  bool HasOutlineObjects() const { return !_outlineObjects.empty(); }
  Ref<Texture> FinishedTexture();  // of the previous frame; null if there is none yet

  void OnLateFrame() override;
  void OnDestroyed() override { CleanUp(); }

 private:
  void UpdateCamera();
  void CleanUp();

  std::optional<DoubleBufferedRenderTexture> _outlineRT;
  std::vector<Ref<OutlineSlot>> _outlineObjects;
  Ref<Camera> _outlineCamera;
};
