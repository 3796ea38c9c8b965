#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/objects/Object.h"

// An area that a batch is clipped to: a corner and the two edges from there, in the batch's own space. It may
// be rotated. This form needs no inverse matrix, which does not exist for flat objects.
struct ClipArea {
  Vec2 corner, right, up;
  Vec2 softness = Vec2(0);  // how wide the edges fade

  bool operator==(const ClipArea&) const = default;
  static ClipArea Around(const Rect& rect, Vec2 softness = Vec2(0)) {
    return {{rect.x, rect.y}, {rect.w, 0}, {0, rect.h}, softness};
  }
};

// Widgets of one panel that share a material: one draw call, in its queue among particles and figures. Until
// it is destroyed, it appears at its panel's object, for every camera that sees the object's layer.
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
  // How gray each corner is, 0 to 1; empty if the whole batch is in color.
  void SetGrays(const std::vector<float>& grays);
  void SetClips(std::span<const ClipArea> clips);  // at most three, which all apply
  void SetAlpha(float alpha);                      // for the whole batch
  // Draws it over everything before it, even over things that are nearer. On screens, only the queue counts.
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
