#pragma once

#include "engine/drawing/Shader.h"

// A shader with values for its properties, which start as the shader's defaults. To change a material for one
// renderer only, copy it. The copy keeps the name.
//
//   "Materials/Stone.material.json"
//   {"shader": "Lit/Solid", "queue": 2000, "values": {"_Color": "#FFCC99"}}
class Material final : public Asset, public Properties {
 public:
  explicit Material(Ref<Shader> shader);

  Ref<Shader> UsedShader() const { return _shader; }
  // Keeps the values of properties that both shaders have.
  void SetShader(Ref<Shader> shader);
  int32_t Queue() const;
  void SetQueue(std::optional<int32_t> queue) { _queue = queue; }  // none: the shader's
  int32_t PassCount() const { return _shader ? _shader->PassCount() : 0; }

  Color MainColor() const { return ColorOf("_Color"); }
  void SetMainColor(Color color) { SetColor("_Color", color); }
  Ref<Texture> MainTexture() const { return TextureOf("_MainTex"); }
  void SetMainTexture(Ref<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

  // Higher for each new material; used for sorting.
  uint32_t Order() const { return _order; }

  // Changes to the shader's state for a single draw call.
  struct Manner {
    bool mirrored, ignoresDepth, marksStencil;
  };
  // Prepares the device to draw with one pass. The block's values override the material's, and those override
  // the global ones. Null if the pass does not build.
  const Shader::Built* Use(int32_t pass, Shader::Variant variant, const Properties* block,
                           Manner manner = {}) const;

 private:
  Ref<Shader> _shader;
  uint32_t _order;
  std::optional<int32_t> _queue;
};
