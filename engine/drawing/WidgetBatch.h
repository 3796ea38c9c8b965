#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/objects/Object.h"

// An area outside of which nothing of a batch shows: a corner and the two edges from there, in the batch's
// own space. It may be turned; no inverse of a flat place is ever needed.
struct ClipArea {
  Vec2 corner, right, up;
  Vec2 softness = Vec2(0);  // how wide the edges fade

  bool operator==(const ClipArea&) const = default;
  static ClipArea Around(const Rect& rect, Vec2 softness = Vec2(0)) {
    return {{rect.x, rect.y}, {rect.w, 0}, {0, rect.h}, softness};
  }
};

// Widgets of one panel that share a material: one draw call, in its queue between particles and figures. It
// shows where its panel's object is, for every camera that sees the object's layer, until it is destroyed.
//
//   batch->material.SetShader(Shader::Find("Unlit/Transparent Colored"));
//   batch->material.SetMainTexture(atlas);
//   batch->material.SetQueue(3004);
//   batch->SetQuads(std::move(positions), std::move(uvs), std::move(colors));
class WidgetBatch final : public Drawable, public Tracked {
 public:
  explicit WidgetBatch(Object& panel);

  // Four corners for each quad, drawn as 0-1-2 and 2-3-0, one quad after the other.
  void SetQuads(std::vector<Vec3> positions, std::vector<Vec2> uvs, std::vector<Color32> colors);
  // How gray each corner is drawn, 0 to 1; none for a batch all in color.
  void SetGrays(const std::vector<float>& grays);
  void SetClips(std::span<const ClipArea> clips);  // at most three, all of which hold
  void SetAlpha(float alpha);                      // of all corners together
  // Nothing that was drawn before hides it, however near that is: on the screen the queue alone counts.
  void SetIgnoresDepth(bool ignores) { _ignoresDepth = ignores; }

  Material material;

  void Collect(const Camera& camera, DrawList& list) override;

 private:
  Ref<Object> _panel;
  Mesh _mesh;
  Properties _clips;
  float _alpha = 1;
  bool _ignoresDepth = false;
};
