#include "engine/drawing/Material.h"

#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Texture.h"
#include "json/Parser.h"

namespace {

void SetUniform(const Uniform& uniform, const Properties::Value* value) {
  if (uniform.kind == Uniform::Kind::Texture) {
    const auto* texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
    Texture* bound = texture ? texture->Get() : nullptr;
    if (!bound) bound = Texture::Plain("white").Get();
    return Graphics::BindTexture(uniform.unit, bound->OnDevice(), bound->IsCube());
  }
  static constexpr Mat4 none(0);
  const float* numbers = &none[0][0];
  if (value) {
    if (const auto* number = std::get_if<float>(value)) numbers = number;
    if (const auto* vector = std::get_if<Vec4>(value)) numbers = &vector->x;
    if (const auto* matrix = std::get_if<Mat4>(value)) numbers = &(*matrix)[0][0];
    const bool single = std::holds_alternative<float>(*value);
    const bool one = uniform.kind == Uniform::Kind::Float || uniform.kind == Uniform::Kind::Int;
    if (single != one && (single || uniform.kind == Uniform::Kind::Mat4)) numbers = &none[0][0];
  }
  Graphics::SetUniform(uniform, numbers);
}

}  // namespace

Material::Material(Ref<Shader> shader) {
  static uint32_t made = 0;
  _order = ++made;
  SetShader(std::move(shader));
}

void Material::SetShader(Ref<Shader> shader) {
  _shader = std::move(shader);
  if (!_shader) return;
  if (Name().empty()) SetName(_shader->Name());
  for (const Entry& entry : _shader->Defaults().All()) {
    if (!Has(entry.name)) Set(entry.name, entry.value);
  }
}

int32_t Material::Queue() const {
  return _queue ? *_queue : _shader ? _shader->Queue() : 2000;
}

const Shader::Built* Material::Use(int32_t pass, Shader::Variant variant, const Properties* block,
                                   Manner manner) const {
  const Shader* shader = _shader.Get();
  const Shader::Built* built = shader ? shader->Build(pass, variant, shader->Given(*this, block)) : nullptr;
  if (!built) return nullptr;
  DrawState state = shader->StateOf(pass);
  state.mirrored = manner.mirrored;
  if (manner.ignoresDepth) state.depth = Compare::Always;
  if (manner.marksStencil && state.writeDepth && !state.stencil) {
    static const PropertyName mark("_Stencil");
    state.stencil = true;
    state.stencilValue = Int(mark);
    state.stencilPass = StencilAction::Replace;
  }
  Graphics::SetState(state);
  Graphics::UseProgram(built->program.id);
  for (size_t i = 0; i < built->names.size(); ++i) {
    const Uniform& uniform = built->program.uniforms[i];
    if (&uniform == built->place || &uniform == built->bones) continue;
    const Value* value = block ? block->Find(built->names[i]) : nullptr;
    if (!value) value = Find(built->names[i]);
    if (!value) value = Shader::Globals().Find(built->names[i]);
    SetUniform(uniform, value);
  }
  return built;
}

static const ResourceLoader loader(typeid(Material), ".material.json",
                                   [](const std::string& path, std::string bytes) -> std::unique_ptr<Asset> {
                                     const Json::Value file = Json::Parser::Parse(bytes);
                                     const Ref<Shader> shader = Shader::Find(file["shader"].Text());
                                     if (!shader)
                                       throw std::runtime_error("there is no shader \"" +
                                                                file["shader"].Text() + "\"");
                                     auto material = std::make_unique<Material>(shader);
                                     if (file.Has("queue")) material->SetQueue(file["queue"].AsInt());
                                     struct Place : Json::Reading {
                                       explicit Place(const std::string& path) : path(path) {}
                                       void Problem(const std::string& text) override {
                                         Log::Error("Material " + path + ": " + text);
                                       }
                                       const std::string& path;
                                     } place(path);
                                     Json::FieldOf<Properties>::Read(*material, file["values"], place);
                                     return material;
                                   });
