#pragma once

#include "engine/drawing/Shader.h"

// A shader with values for its properties, the shader's own defaults at first. Copy it to change it for one
// renderer alone; the copy keeps the name.
//
// File: "Materials/Stone.material.json" {"shader": "Lit/Solid", "queue": 2000, "values": {"_Color":
// "#FFCC99"}}
class Material final : public Asset, public Properties {
 public:
  explicit Material(Ref<Shader> shader);

  Ref<Shader> UsedShader() const { return _shader; }
  // Values that both shaders know stay.
  void SetShader(Ref<Shader> shader);
  int32_t Queue() const;
  void SetQueue(std::optional<int32_t> queue) { _queue = queue; }  // none: the shader's
  int32_t PassCount() const { return _shader ? _shader->PassCount() : 0; }

  Color MainColor() const { return ColorOf("_Color"); }
  void SetMainColor(Color color) { SetColor("_Color", color); }
  Ref<Texture> MainTexture() const { return TextureOf("_MainTex"); }
  void SetMainTexture(Ref<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

  // Grows with each new material, to sort by.
  uint32_t Order() const { return _order; }

  // What a single call changes of its shader's way to draw.
  struct Manner {
    bool mirrored, ignoresDepth, marksStencil;
  };
  // Makes the device ready to draw with one pass: the block's values hold against the material's, and those
  // against the global ones. Null when the pass does not build.
  const Shader::Built* Use(int32_t pass, Shader::Variant variant, const Properties* block,
                           Manner manner = {}) const;

 private:
  Ref<Shader> _shader;
  uint32_t _order;
  std::optional<int32_t> _queue;
};
