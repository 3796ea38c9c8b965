#include "engine/drawing/Properties.h"

#include "engine/content/Resources.h"
#include "engine/drawing/Texture.h"

namespace {

struct Names {
  std::unordered_map<std::string, int32_t> ids;
  std::vector<const std::string*> texts;
};

Names& AllNames() {
  static Names names;
  return names;
}

PropertyName PartOf(PropertyName texture) {
  return texture.Text() + "_ST";
}

}  // namespace

PropertyName::PropertyName(std::string_view name) {
  Names& names = AllNames();
  const auto [known, isNew] = names.ids.emplace(name, static_cast<int32_t>(names.texts.size()));
  if (isNew) names.texts.push_back(&known->first);
  _id = known->second;
}

const std::string& PropertyName::Text() const {
  return *AllNames().texts.at(_id);
}

void Properties::Set(PropertyName name, Value value) {
  const auto found = std::ranges::find(_entries, name, &Entry::name);
  if (found != _entries.end()) {
    found->value = std::move(value);
  } else {
    _entries.push_back({name, std::move(value)});
  }
}

const Properties::Value* Properties::Find(PropertyName name) const {
  for (const Entry& entry : _entries) {
    if (entry.name == name) return &entry.value;
  }
  return nullptr;
}

float Properties::Float(PropertyName name) const {
  const auto* value = std::get_if<float>(Find(name));
  return value ? *value : 0;
}

Vec4 Properties::Vector(PropertyName name) const {
  const auto* value = std::get_if<Vec4>(Find(name));
  return value ? *value : Vec4(0);
}

Color Properties::ColorOf(PropertyName name) const {
  const Vec4 color = Vector(name);
  return {color.x, color.y, color.z, color.w};
}

Ref<Texture> Properties::TextureOf(PropertyName name) const {
  const auto* value = std::get_if<Ref<Texture>>(Find(name));
  return value ? *value : nullptr;
}

void Properties::SetTextureScale(PropertyName texture, Vec2 scale) {
  const Vec2 offset = TextureOffset(texture);
  SetVector(PartOf(texture), Vec4(scale, offset));
}

void Properties::SetTextureOffset(PropertyName texture, Vec2 offset) {
  const Vec2 scale = TextureScale(texture);
  SetVector(PartOf(texture), Vec4(scale, offset));
}

Vec2 Properties::TextureScale(PropertyName texture) const {
  const auto* part = std::get_if<Vec4>(Find(PartOf(texture)));
  return part ? Vec2(part->x, part->y) : Vec2(1);
}

Vec2 Properties::TextureOffset(PropertyName texture) const {
  const auto* part = std::get_if<Vec4>(Find(PartOf(texture)));
  return part ? Vec2(part->z, part->w) : Vec2(0);
}

std::optional<Properties::Value> Properties::Read(const Json::Value& value) {
  if (value.IsNumber()) return value.AsFloat();
  if (value.IsArray() && value.Size() <= 4) {
    Vec4 vector(0);
    for (int32_t i = 0; i < value.Size(); ++i) vector[i] = value[i].AsFloat();
    return vector;
  }
  if (!value.IsString()) return std::nullopt;
  if (const std::optional<Color> color = Color::Parse(value.View())) {
    return Vec4(color->r, color->g, color->b, color->a);
  }
  if (Ref<Texture> plain = Texture::Plain(value.View())) return plain;
  if (Ref<Texture> texture = Resources::Load<Texture>(value.Text())) return texture;
  return std::nullopt;
}

void Json::FieldOf<Properties>::Read(Properties& field, const Value& value, Reading& reading) {
  for (const auto [name, member] : value.Members()) {
    if (std::optional<Properties::Value> read = Properties::Read(member)) {
      field.Set(name, std::move(*read));
    } else {
      reading.Problem("\"" + std::string(name) +
                      "\" is no number, color, list of up to four numbers or known texture");
    }
  }
}
