#pragma once

#include "game/render/image/BaseImageEffect.h"

// Draws over the picture what lies between the scene and the viewer: fog over everything that is not marked
// as seen, lines around outlined figures, and refractions.
class RefractionMagicImageEffect final : public BaseImageEffect {
 public:
  static void Describe(Type<RefractionMagicImageEffect>& type);

  bool enableFogOfWar = false;
  // If null, the defaults are used.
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
