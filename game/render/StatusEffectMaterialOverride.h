#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Component.h"
#include "engine/objects/LayerMask.h"

class Renderer;

// On a figure: while it is overriding, the whole figure is of one material, stone or ice.
class StatusEffectMaterialOverride final : public Component {
 public:
  static void Describe(Type<StatusEffectMaterialOverride>& type);

  LayerMask overrideLayer = 0;  // one layer; without any, the figure stays on its own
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
