#include "game/render/Body.h"

Body::Renderers Body::Of(const Object& object) {
  Renderers renderers = object.GetAllInTree<Renderer>();
  std::erase_if(renderers, [](const Ref<Renderer>& renderer) {
    return !(As<MeshRenderer>(renderer) || As<SkinnedRenderer>(renderer)) ||
           renderer->Owner().Name() == Contact;
  });
  return renderers;
}

Bounds Body::BoundsOf(const Renderers& renderers) {
  Bounds bounds;
  for (const Ref<Renderer>& renderer : renderers) {
    if (renderer && renderer->Enabled()) bounds.Grow(renderer->WorldBounds());
  }
  return bounds;
}
