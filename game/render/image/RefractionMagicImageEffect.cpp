#include "game/render/image/RefractionMagicImageEffect.h"

#include "engine/objects/References.h"

#include "game/render/image/RefractiveMeshRenderer.h"
#include "game/render/outlines/OutlineSlotManager.h"

static const Json::Registered<RefractionMagicImageEffect> registered;

void RefractionMagicImageEffect::Describe(Type<RefractionMagicImageEffect>& type) {
  type.Base<BaseImageEffect>();
  JSON_FIELDS(RefractionMagicImageEffect, enableFogOfWar, refractionMagicMaterial, fumosFogMaterial,
              outlineMaterial);
}

// Makes a copy, because others may share the material, and its settings change for each picture.
bool RefractionMagicImageEffect::Layer::Prepare(const Ref<Material>& given, const char* shader) {
  if (given) material.emplace(*given);
  return CheckMaterialAndShader(material, Shader::Find(shader));
}

bool RefractionMagicImageEffect::CheckResources() {
  return _refraction.Prepare(refractionMagicMaterial, "Vantor/ImageEffects/RefractionPostProc") &&
         _passThrough.Prepare(nullptr, "Vantor/ImageEffects/PassThroughStencil") &&
         _fog.Prepare(fumosFogMaterial, "Vantor/ImageEffects/FumosStencil") &&
         _outline.Prepare(outlineMaterial, "Vantor/ImageEffects/PassThroughStencilOutline");
}

// Uses the stencil buffer of the scene.
void RefractionMagicImageEffect::Blit(const Pictures& pictures, Material& material) {
  material.SetTexture("_ColorBuffer", AsTexture(pictures.source));
  FullScreen::DrawOver(pictures.source, pictures.target, pictures.scene, material);
}

void RefractionMagicImageEffect::RenderImageEffect(const Pictures& pictures) {
  Blit(pictures, *_passThrough.material);
  if (enableFogOfWar) Blit(pictures, *_fog.material);

  const Ref<OutlineSlotManager> outlines = Owner().Get<OutlineSlotManager>();
  if (outlines && outlines->On() && outlines->HasOutlineObjects()) {
    _outline.material->SetTexture("_OutlineTexture", outlines->FinishedTexture());
    Blit(pictures, *_outline.material);
  }
  const Ref<RefractiveMeshRenderer> refraction = Owner().Get<RefractiveMeshRenderer>();
  if (refraction && refraction->On() && refraction->IsInitialized()) {
    _refraction.material->SetTexture("_DistortionBuffer", &refraction->FinishedTexture());
    Blit(pictures, *_refraction.material);
  }
}
