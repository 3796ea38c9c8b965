#pragma once

#include "engine/content/Asset.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Properties.h"

// How surfaces are drawn. Shaders are found by name in "Shaders/". A file is GLSL, with lines like these:
//
//   #pragma property _Color #FFFFFF       a default; a material may set it
//   #pragma property _MainTex white
//   #pragma tag RenderType Transparent    replacement shaders choose by it
//   #pragma queue 3000                    2000 is solid, 2500 and more is drawn from back to front
//   #pragma blend SrcAlpha OneMinusSrcAlpha
//   #pragma cull None                     Back without it
//   #pragma depth LessEqual Off           the comparison, and whether depth is written
//   #pragma offset -1                     depth offset
//   #pragma color Off                     writes depth and stencil only
//   #pragma stencil Equal 1 Keep 255      comparison, value, action on success, mask
//   #pragma keyword DIM                   defined while that global keyword is on
//   #pragma detail FINE 300               defined while the level of quality allows so much shader detail
//   #pragma given TEXTURED _MainTex       defined where that property has another value than its default
//   #pragma include Lighting              the text of "Shaders/Include/Lighting"
//   #pragma pass Name                     begins another pass; lines before the first one are for all
//   #pragma vertex                        begins the vertex part; without one, meshes are just put in place
//   #pragma fragment
//
// The fragment part sets `result`. It reads what Place() in the vertex part has set: Uv, Uv2, Tint,
// LocalPosition, WorldPosition, and the facet's Stroke and Facing (Mesh.h). LAMPS is the number of lamps that
// the level of quality allows.
//
// Without a graphics card, each pixel pays for both branches of an `if`, and reading a texture costs as much
// as a whole simple light. So use "detail" and "given" to leave out what is not always needed, and compute
// things for each vertex rather than for each pixel.
class Shader final : public Asset {
 public:
  static Ref<Shader> Find(const std::string& name);  // null when there is none
  // Throws a std::runtime_error that names the line.
  Shader(std::string name, std::string_view text);
  Shader(const Shader&) = delete;
  ~Shader() override;

  const std::string& FullName() const { return _fullName; }  // as Find takes it
  bool Supported() const;                                    // false when the device cannot build it
  int32_t Queue() const { return _queue; }
  int32_t PassCount() const { return static_cast<int32_t>(_passes.size()); }
  const std::string& Tag(const std::string& name) const;  // "" when it has none
  const Properties& Defaults() const { return _defaults; }

  // For all shaders: values that neither material nor block sets, and keywords.
  static Properties& Globals();
  static void SetKeyword(const std::string& keyword, bool on);

  // What a pass draws at once: one thing, one that is moved by bones, or many equal ones in different places.
  enum class Variant { One, Bones, Many };
  static constexpr int32_t MostPlaces = 128;

  // One pass, built for the device.
  struct Built {
    Program program;
    std::vector<PropertyName> names;  // of its uniforms, in their order
    const Uniform* place = nullptr;
    const Uniform* bones = nullptr;
  };
  // Null if it does not build. The log then says why.
  const Built* Build(int32_t pass, Variant variant, uint32_t given = 0) const;
  // For Build: has a bit for each "given" that is true for these values. The block may be null.
  uint32_t Given(const Properties& material, const Properties* block) const;
  bool IsSolid() const;                          // it hides what is behind it
  bool ReadsTime() const { return _readsTime; }  // so what it draws keeps changing
  const DrawState& StateOf(int32_t pass) const { return _passes.at(pass).state; }

 private:
  struct Pass {
    std::string name;
    DrawState state;
    std::string vertex, fragment;
    mutable std::unordered_map<uint64_t, std::unique_ptr<Built>> built;  // by keywords and variant
  };
  struct Keyword {
    std::string name;
    std::optional<int32_t> leastDetail;  // if not set, the keyword is a global one
    bool On() const;
  };
  class Reader;
  std::string HeadOf(Variant variant, uint32_t given) const;

  std::string _fullName;
  int32_t _queue = 2000;
  bool _readsTime = false;
  std::vector<Pass> _passes;
  std::vector<Keyword> _keywords;
  std::vector<std::pair<std::string, PropertyName>> _givens;
  std::unordered_map<std::string, std::string> _tags;
  Properties _defaults;
};
