#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Component.h"
#include "game/render/DoubleBufferedRenderTexture.h"

class Camera;
class ShadowSlot;

// Owns the small pictures that ShadowSlots borrow, and draws each of them late in the frame. It is created
// when it is first needed, and destroyed with its scene.
class ShadowSlotManager final : public Component {
 public:
  static constexpr int32_t InvalidShadowSlot = -1;
  static void Describe(Type<ShadowSlotManager>& type);
  static Ref<ShadowSlotManager> Instance();
  static Ref<ShadowSlotManager> DirectInstance();  // null if there is none yet

  int32_t numShadowSlots = 16;
  int32_t shadowTextureWidth = 96, shadowTextureHeight = 96;
  Ref<Shader> shadowRenderSingleColorShader, shadowRenderPlaneShader, blurShader;
  Ref<Camera> shadowCamera;

  // If no slot is free, the caller waits. The last one to wait gets the next free slot.
  int32_t RequestSlot(ShadowSlot& slot);
  void ReleaseSlot(ShadowSlot& slot);

  void OnCreated() override;
  void OnLateFrame() override;

 private:
  struct Pictures {
    std::unique_ptr<DoubleBufferedRenderTexture> pair;
    int64_t paintedIn = -1;  // the number of the frame
  };

  void Aim(const ShadowSlot& slot);
  void Paint(const ShadowSlot& slot, const RenderTexture& picture);
  void Show(ShadowSlot& slot);

  std::vector<int32_t> _freeSlots;
  std::vector<Pictures> _renderTextures;
  std::vector<Ref<ShadowSlot>> _slotData, _slotQueue;
  std::optional<Material> _shadowRenderPlaneMaterial, _blurMaterial;
  Mesh _shadowPlaneMesh;
};
