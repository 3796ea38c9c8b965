#pragma once

#include "engine/drawing/Renderer.h"

// Finds the parts of a figure or a thing that are drawn a second time, as a shadow, an outline or a statue.
struct Body {
  using Renderers = std::vector<Ref<Renderer>>;
  static constexpr std::string_view Contact = "Contact";  // the dark spot below every figure

  // The visible meshes at and below an object, without particles and that spot.
  static Renderers Of(const Object& object);
  static Bounds BoundsOf(const Renderers& renderers);
};
