#include "engine/drawing/Shader.h"

#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/Texture.h"
#include "json/Text.h"

namespace {

std::unordered_set<std::string>& Keywords() {
  static std::unordered_set<std::string> keywords;
  return keywords;
}

// What every shader begins with. The blocks have the layout of CameraBlock and LightBlock in DrawList.h.
constexpr std::string_view shared = R"(
layout(std140) uniform CameraBlock {
  mat4 View;
  mat4 Projection;
  mat4 ViewProjection;
  vec4 CameraPosition;
  vec4 Screen;  // width, height and one part of each
  vec4 Time;    // seconds, and its sine and cosine
};
layout(std140) uniform LightBlock {
  vec4 AmbientSky;
  vec4 AmbientGround;
  vec4 SunDirection;  // towards the light; w: whether it casts shadows
  vec4 SunColor;
  vec4 RimColor;
  vec4 FogColor;
  vec4 FogRange;  // begin, one part of the depth, height where it ends, one part of its height
  vec4 PointPosition[4];  // w: one part of the range
  vec4 PointColor[4];
};
// The way to the eye. Without perspective it is the same from everywhere.
vec3 ToEye(vec3 place) {
  return Projection[3][3] == 1.0 ? vec3(View[0][2], View[1][2], View[2][2]) : normalize(CameraPosition.xyz - place);
}
float FogAt(vec3 place) {
  float thick = clamp((length(CameraPosition.xyz - place) - FogRange.x) * FogRange.y, 0.0, 1.0);
  float low = FogRange.w > 0.0 ? clamp((FogRange.z - place.y) * FogRange.w, 0.0, 1.0) : 1.0;
  return thick * (2.0 - thick) * low * FogColor.a;
}
)";

constexpr std::string_view vertexShared = R"(
in vec3 position;
in vec3 normal;
in vec4 color;
in vec2 uv;
in vec2 uv2;
in vec4 facet;
#ifdef MANY
layout(std140) uniform PlaceBlock { mat4 Places[128]; };
#define ObjectToWorld Places[gl_InstanceID]
#else
uniform mat4 ObjectToWorld;
#endif
out vec2 Uv;
out vec2 Uv2;
out vec4 Tint;
out vec3 LocalPosition;
out vec3 WorldPosition;
out vec3 WorldNormal;
flat out vec4 WorldFacet;
// What light asks of a surface at each pixel, so that it only has to be added up there: how far it leans towards the
// sun, upwards and towards the eye, and where the sun sees it.
uniform mat4 _WorldToSun;
out vec3 Lean;
flat out vec3 FacetLean;
out vec3 SunPlace;
flat out vec3 FacetSunPlace;
out vec2 EyeLean;  // the way to the eye itself, upwards and towards the sun
out float Fog;
#ifdef BONES
in vec4 bones;
in vec4 weights;
uniform vec4 Bones[192];  // three rows for each
void Bend(inout vec3 place, inout vec3 facing, inout vec3 flatly) {
  vec3 bent = vec3(0), turned = vec3(0), wholly = vec3(0);
  float whole = 0.0;
  for (int i = 0; i < BONES; ++i) {
    whole += weights[i];
    int row = int(bones[i]) * 3;
    mat3x4 bone = mat3x4(Bones[row], Bones[row + 1], Bones[row + 2]);
    bent += weights[i] * (vec4(place, 1) * bone);
    turned += weights[i] * (vec4(facing, 0) * bone);
    wholly += weights[i] * (vec4(flatly, 0) * bone);
  }
  place = bent / whole;
  facing = turned;
  flatly = wholly;
}
#else
void Bend(inout vec3 place, inout vec3 facing, inout vec3 flatly) {}
#endif
// Normals follow the cofactors of the place, which exist below a flat scale too; a mirror turns these inward. They
// stay as long as they were.
vec3 NormalToWorld(vec3 facing, vec3 before) {
  mat3 m = mat3(ObjectToWorld);
  vec3 across = cross(m[1], m[2]);
  vec3 turned = mat3(across, cross(m[2], m[0]), cross(m[0], m[1])) * (dot(across, m[0]) < 0.0 ? -facing : facing);
  return turned * (length(before) * inversesqrt(max(dot(turned, turned), 1e-30)));
}
void Place() {
  vec3 place = position, facing = normal, flatly = facet.xyz;
  Bend(place, facing, flatly);
  Uv = uv;
  Uv2 = uv2;
  Tint = color;
  LocalPosition = place;
  WorldPosition = vec3(ObjectToWorld * vec4(place, 1));
  WorldNormal = NormalToWorld(facing, normal);
  WorldFacet = vec4(NormalToWorld(flatly, facet.xyz), facet.w);
  mat3 ways = mat3(SunDirection.xyz, vec3(0, 1, 0), ToEye(WorldPosition));
  Lean = WorldNormal * ways;
  FacetLean = WorldFacet.xyz * ways;
  EyeLean = vec2(ways[2].y, dot(ways[2], SunDirection.xyz));
  SunPlace = (_WorldToSun * vec4(WorldPosition + WorldNormal * 0.06 + SunDirection.xyz * 0.05, 1)).xyz * 0.5 + 0.5;
  Fog = FogAt(WorldPosition);
  FacetSunPlace = mat3(_WorldToSun) * WorldFacet.xyz * 0.03;
  gl_Position = ViewProjection * vec4(WorldPosition, 1);
}
)";

constexpr std::string_view fragmentShared = R"(
in vec2 Uv;
in vec2 Uv2;
in vec4 Tint;
in vec3 LocalPosition;
in vec3 WorldPosition;
in vec3 WorldNormal;
flat in vec4 WorldFacet;
in vec3 Lean;
flat in vec3 FacetLean;
in vec3 SunPlace;
flat in vec3 FacetSunPlace;
in vec2 EyeLean;
in float Fog;
out vec4 result;
#define Facing normalize(WorldNormal + WorldFacet.xyz)
#define Stroke WorldFacet.w
#define Leaning (Lean + FacetLean)
)";

uint32_t BonesPerVertex() {
  return std::clamp(Quality::Now().bonesPerVertex, 1, 4);
}

uint32_t Lamps() {
  return std::clamp(Quality::Now().pixelLights, 0, LightBlock::Points);
}

std::vector<std::string> Words(std::string_view line) {
  std::vector<std::string> words;
  while (true) {
    line = Json::Trim(line);
    if (line.empty()) return words;
    const size_t end = std::min(line.find_first_of(" \t"), line.size());
    words.emplace_back(line.substr(0, end));
    line.remove_prefix(end);
  }
}

}  // namespace

// Reads the text line by line and sorts the lines into passes and parts.
class Shader::Reader {
 public:
  explicit Reader(Shader& shader) : _shader(shader) {}

  void Read(std::string_view text) {
    ReadLines(text);
    if (_shader._passes.empty()) BeginPass("");
    for (const Pass& pass : _shader._passes) {
      if (pass.fragment.empty()) throw std::runtime_error("pass \"" + pass.name + "\" has no fragment part");
    }
  }

 private:
  enum class Part { Both, Vertex, Fragment };

  void ReadLines(std::string_view text) {
    int line = 0;
    while (!text.empty()) {
      const size_t end = std::min(text.find('\n'), text.size());
      const std::string_view whole = text.substr(0, end);
      text.remove_prefix(std::min(end + 1, text.size()));
      ++line;
      if (!Json::Trim(whole).starts_with("#pragma")) {
        Add(std::string(whole) + "\n");
        continue;
      }
      const std::vector<std::string> words = Words(whole);
      try {
        if (words.size() > 1) Obey(words);
      } catch (const std::exception& problem) {
        throw std::runtime_error("line " + std::to_string(line) + ": " + problem.what());
      }
      Add("#line " + std::to_string(line + 1) + "\n");
    }
  }

  void Add(const std::string& text) { PresentPart() += text; }

  // The text to which the present lines belong.
  std::string& PresentPart() {
    if (_part == Part::Both) return _common;
    return _part == Part::Vertex ? Current().vertex : Current().fragment;
  }

  Pass& Current() {
    if (_shader._passes.empty()) BeginPass("");
    return _shader._passes.back();
  }

  void BeginPass(const std::string& name) {
    Pass pass;
    pass.name = name;
    pass.state = _state;
    _shader._passes.push_back(std::move(pass));
  }

  DrawState& State() { return _shader._passes.empty() ? _state : _shader._passes.back().state; }

  void Obey(const std::vector<std::string>& words) {
    const std::string& what = words[1];
    const auto word = [&](size_t i) -> const std::string& {
      if (i + 2 >= words.size()) throw std::runtime_error("#pragma " + what + " says too little");
      return words[i + 2];
    };
    if (what == "pass") {
      BeginPass(words.size() > 2 ? words[2] : "");
      _part = Part::Both;
    } else if (what == "vertex" || what == "fragment") {
      _part = what == "vertex" ? Part::Vertex : Part::Fragment;
      PresentPart().insert(0, _common);
    } else if (what == "property") {
      SetDefault(word(0), words);
    } else if (what == "tag") {
      _shader._tags[word(0)] = word(1);
    } else if (what == "queue") {
      _shader._queue = static_cast<int32_t>(Json::ParseInteger(word(0), 0, 10000).value_or(2000));
    } else if (what == "keyword") {
      _shader._keywords.push_back({word(0)});
    } else if (what == "detail") {
      _shader._keywords.push_back({word(0), std::stoi(word(1))});
    } else if (what == "given") {
      _shader._givens.emplace_back(word(0), word(1));
    } else if (what == "include") {
      const Ref<TextAsset> included = Resources::Load<TextAsset>("Shaders/Include/" + word(0));
      if (!included) throw std::runtime_error("there is no \"" + word(0) + "\" to include");
      ReadLines(included->Text());
    } else if (what == "blend") {
      State().source = Json::EnumFromName<BlendFactor>(word(0));
      State().target = Json::EnumFromName<BlendFactor>(word(1));
    } else if (what == "cull") {
      State().cull = Json::EnumFromName<Cull>(word(0));
    } else if (what == "depth") {
      State().depth = Json::EnumFromName<Compare>(word(0));
      if (words.size() > 3) State().writeDepth = word(1) != "Off";
    } else if (what == "offset") {
      State().depthOffset = Json::ParseFloat(word(0)).value_or(0);
    } else if (what == "color") {
      State().writeColor = word(0) != "Off";
    } else if (what == "stencil") {
      State().stencil = true;
      State().stencilCompare = Json::EnumFromName<Compare>(word(0));
      State().stencilValue = static_cast<int32_t>(Json::ParseInteger(word(1), 0, 255).value_or(0));
      State().stencilPass = Json::EnumFromName<StencilAction>(word(2));
      if (words.size() > 5) {
        State().stencilMask = static_cast<int32_t>(Json::ParseInteger(word(3), 0, 255).value_or(255));
      }
    } else {
      throw std::runtime_error("#pragma " + what + " is unknown");
    }
  }

  void SetDefault(const std::string& name, const std::vector<std::string>& words) {
    if (words.size() < 4) throw std::runtime_error("property " + name + " has no default");
    const std::string& first = words[3];
    if (const std::optional<Color> color = Color::Parse(first)) {
      _shader._defaults.SetColor(name, *color);
    } else if (const Ref<Texture> plain = Texture::Plain(first)) {
      _shader._defaults.SetTexture(name, plain);
    } else {
      Vec4 vector(0);
      for (size_t i = 3; i < std::min<size_t>(words.size(), 7); ++i) {
        const std::optional<float> number = Json::ParseFloat(words[i]);
        if (!number) throw std::runtime_error("property " + name + " has no such default: " + words[i]);
        vector[static_cast<int>(i) - 3] = *number;
      }
      words.size() == 4 ? _shader._defaults.SetFloat(name, vector.x)
                        : _shader._defaults.SetVector(name, vector);
    }
  }

  Shader& _shader;
  std::string _common;
  DrawState _state;
  Part _part = Part::Both;
};

Ref<Shader> Shader::Find(const std::string& name) {
  return Resources::Load<Shader>("Shaders/" + name);
}

Shader::Shader(std::string name, std::string_view text) : _fullName(std::move(name)) {
  SetName(_fullName);
  Reader(*this).Read(text);
  for (const Pass& pass : _passes)
    _readsTime |= (pass.vertex + pass.fragment).find("Time") != std::string::npos;
}

Shader::~Shader() {
  for (const Pass& pass : _passes) {
    for (const auto& [key, built] : pass.built) {
      if (built) Graphics::DeleteProgram(built->program.id);
    }
  }
}

bool Shader::Supported() const {
  if (!Graphics::IsOpen()) return true;
  for (int32_t pass = 0; pass < PassCount(); ++pass) {
    if (!Build(pass, Variant::One)) return false;
  }
  return true;
}

const std::string& Shader::Tag(const std::string& name) const {
  static const std::string none;
  const auto found = _tags.find(name);
  return found == _tags.end() ? none : found->second;
}

bool Shader::IsSolid() const {
  return std::ranges::all_of(_passes, [](const Pass& pass) {
    return pass.state.source == BlendFactor::One && pass.state.target == BlendFactor::Zero &&
           pass.state.writeDepth && pass.state.writeColor;
  });
}

Properties& Shader::Globals() {
  static Properties globals;
  return globals;
}

void Shader::SetKeyword(const std::string& keyword, bool on) {
  on ? static_cast<void>(Keywords().insert(keyword)) : static_cast<void>(Keywords().erase(keyword));
}

bool Shader::Keyword::On() const {
  return leastDetail ? Quality::Now().shaderDetail >= *leastDetail : Keywords().contains(name);
}

uint32_t Shader::Given(const Properties& material, const Properties* block) const {
  uint32_t given = 0;
  for (size_t i = 0; i < _givens.size(); ++i) {
    const PropertyName name = _givens[i].second;
    const Properties::Value* value = block ? block->Find(name) : nullptr;
    if (!value) value = material.Find(name);
    const Properties::Value* usual = _defaults.Find(name);
    if (value && (!usual || *value != *usual)) given |= 1u << i;
  }
  return given;
}

std::string Shader::HeadOf(Variant variant, uint32_t given) const {
  std::string head = "#version 330 core\n#extension GL_ARB_texture_gather : enable\n#define LAMPS " +
                     std::to_string(Lamps()) + "\n";
  if (variant == Variant::Bones) head += "#define BONES " + std::to_string(BonesPerVertex()) + "\n";
  if (variant == Variant::Many) head += "#define MANY\n";
  for (const Keyword& keyword : _keywords) {
    if (keyword.On()) head += "#define " + keyword.name + "\n";
  }
  for (size_t i = 0; i < _givens.size(); ++i) {
    if (given & 1u << i) head += "#define " + _givens[i].first + "\n";
  }
  return head + std::string(shared);
}

const Shader::Built* Shader::Build(int32_t number, Variant variant, uint32_t given) const {
  const Pass& pass = _passes.at(number);
  const uint32_t bones = variant == Variant::Bones ? BonesPerVertex() : 0;
  uint64_t key = static_cast<uint32_t>(variant) | bones << 2 | Lamps() << 5 | uint64_t{given} << 32;
  for (size_t i = 0; i < _keywords.size(); ++i) key |= _keywords[i].On() ? 256u << i : 0u;
  const auto known = pass.built.find(key);
  if (known != pass.built.end()) return known->second.get();

  const std::string head = HeadOf(variant, given);
  std::string vertex = head + std::string(vertexShared) + "#line 1\n";
  vertex += pass.vertex.empty() ? "void main() { Place(); }\n" : pass.vertex;
  const std::string fragment = head + std::string(fragmentShared) + "#line 1\n" + pass.fragment;

  std::string problem;
  std::unique_ptr<Built>& built = pass.built[key];
  std::optional<Program> program = Graphics::MakeProgram(vertex, fragment, problem);
  if (!program) {
    if (!Graphics::IsOpen()) {
      pass.built.erase(key);
      return nullptr;
    }
    Log::Error("Shader " + _fullName + ", pass " + std::to_string(number) + " does not build: " + problem);
    return nullptr;
  }
  built = std::make_unique<Built>();
  built->program = std::move(*program);
  for (const Uniform& uniform : built->program.uniforms) {
    built->names.emplace_back(uniform.name);
    if (uniform.name == "ObjectToWorld") built->place = &uniform;
    if (uniform.name == "Bones") built->bones = &uniform;
  }
  return built.get();
}

static const ResourceLoader loader(typeid(Shader), ".glsl",
                                   [](const std::string& path, std::string bytes) -> std::unique_ptr<Asset> {
                                     constexpr size_t folder = std::string_view("Shaders/").size();
                                     return std::make_unique<Shader>(path.substr(folder), bytes);
                                   });
static const ResourceLoader includes(typeid(TextAsset), ".glsl",
                                     [](const std::string&, std::string bytes) -> std::unique_ptr<Asset> {
                                       return std::make_unique<TextAsset>(std::move(bytes));
                                     });
