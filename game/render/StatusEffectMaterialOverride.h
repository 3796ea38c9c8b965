#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Component.h"
#include "engine/objects/LayerMask.h"

class Renderer;

// For a figure: while the override is on, the whole figure has one material, such as stone or ice.
class StatusEffectMaterialOverride final : public Component {
 public:
  static void Describe(Type<StatusEffectMaterialOverride>& type);

  LayerMask overrideLayer = 0;  // a single layer; if 0, the figure stays on its own
  Ref<Material> overrideMaterial;

  void SetOverrideEnabled(bool enabled);
  bool IsOverriding() const { return _on; }

 private:
  struct Before {
    Ref<Renderer> renderer;
    std::vector<std::unique_ptr<Material>> materials;
    int32_t layer;
  };

  void EnableOverride();
  void DisableOverride();

  std::vector<Before> _before;
  bool _on = false;
};
