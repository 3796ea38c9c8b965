#pragma once

#include "engine/drawing/Renderer.h"

// What belongs to the body of a figure or a thing, for those who draw it once more: as a shadow, an outline,
// a statue.
struct Body {
  using Renderers = std::vector<Ref<Renderer>>;
  static constexpr std::string_view Contact = "Contact";  // the dark spot that every figure brings along

  // The meshes at and below an object that are switched on; neither particles nor that spot.
  static Renderers Of(const Object& object);
  static Bounds BoundsOf(const Renderers& renderers);
};
