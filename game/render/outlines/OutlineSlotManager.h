#pragma once

#include "engine/drawing/Camera.h"
#include "game/render/DoubleBufferedRenderTexture.h"

class OutlineSlot;

// Beside a camera: paints the shapes of all OutlineSlots that it sees, each in its color, in every frame. The
// camera's RefractionMagicImageEffect draws the lines around them.
class OutlineSlotManager final : public Component {
 public:
  static void Describe(Type<OutlineSlotManager>& type) { type.Base<Component>(); }
  static Ref<OutlineSlotManager> Instance();  // the first one in the scenes, if any

  void AddOutlineSlot(OutlineSlot& slot);
  void RemoveOutlineSlot(OutlineSlot& slot);
  bool HasOutlineObjects() const { return !_outlineObjects.empty(); }
  Ref<Texture> FinishedTexture();  // of the frame before; null before there is one

  void OnLateFrame() override;
  void OnDestroyed() override { CleanUp(); }

 private:
  void UpdateCamera();
  void CleanUp();

  std::optional<DoubleBufferedRenderTexture> _outlineRT;
  std::vector<Ref<OutlineSlot>> _outlineObjects;
  Ref<Camera> _outlineCamera;
};
