#pragma once

#include "engine/drawing/Renderer.h"

// For those who draw something once more, in another way: as a shadow, an outline, a statue.
class ShaderHelper {
 public:
  using Renderers = std::vector<Ref<Renderer>>;
  static constexpr std::string_view Contact = "Contact";  // the dark spot that every figure brings along

  // The meshes at and below an object that are switched on; neither particles nor that spot.
  static Renderers BodyOf(const Object& object);
  static Bounds BoundsOf(const Renderers& renderers);

  // As a further slot, in which their last part is drawn again.
  static void AddMaterialToRenderers(const Renderers& renderers, const Ref<Material>& material);
  static void RemoveMaterialFromRenderers(const Renderers& renderers, const Ref<Material>& material);
};
