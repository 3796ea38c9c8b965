#pragma once

#include "game/render/image/BaseImageEffect.h"

// Lays over the picture what belongs between the scene and the eye: fog over all that has not marked itself
// as seen, the lines around outlined figures, and what bends the light.
class RefractionMagicImageEffect final : public BaseImageEffect {
 public:
  static void Describe(Type<RefractionMagicImageEffect>& type);

  bool enableFogOfWar = false;
  // Without them, the usual ones.
  Ref<Material> refractionMagicMaterial, fumosFogMaterial, outlineMaterial;

  bool ReadsStencil() const override { return true; }

 protected:
  bool CheckResources() override;
  void RenderImageEffect(const Pictures& pictures) override;

 private:
  struct Layer {
    std::optional<Material> material;
    bool Prepare(const Ref<Material>& given, const char* shader);
  };
  static void Blit(const Pictures& pictures, Material& material);

  Layer _passThrough, _fog, _outline, _refraction;
};
