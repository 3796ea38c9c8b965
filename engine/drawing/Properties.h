#pragma once

#include <variant>

#include "engine/base/Math.h"
#include "engine/base/Tracked.h"
#include "json/Type.h"

class Texture;

// The name of a shader's property as a number that stays the same for the whole run.
class PropertyName {
 public:
  PropertyName(std::string_view name);
  PropertyName(const char* name) : PropertyName(std::string_view(name)) {}
  PropertyName(const std::string& name) : PropertyName(std::string_view(name)) {}
  const std::string& Text() const;
  int32_t Id() const { return _id; }
  auto operator<=>(const PropertyName&) const = default;

 private:
  int32_t _id;
};

// Values for a shader's properties. Each material has them. A renderer may have its own block of them, which
// overrides the material's.
class Properties {
 public:
  using Value = std::variant<float, Vec4, Mat4, Ref<Texture>>;

  void SetFloat(PropertyName name, float value) { Set(name, value); }
  void SetInt(PropertyName name, int32_t value) { Set(name, static_cast<float>(value)); }
  void SetColor(PropertyName name, Color color) { Set(name, Vec4(color.r, color.g, color.b, color.a)); }
  void SetVector(PropertyName name, Vec4 vector) { Set(name, vector); }
  void SetMatrix(PropertyName name, const Mat4& matrix) { Set(name, matrix); }
  void SetTexture(PropertyName name, Ref<Texture> texture) { Set(name, std::move(texture)); }
  // The part of a texture that is drawn; the same data as the vector "<name>_ST".
  void SetTextureScale(PropertyName texture, Vec2 scale);
  void SetTextureOffset(PropertyName texture, Vec2 offset);

  // 0 or null if the property is not set, or is of another kind.
  float Float(PropertyName name) const;
  int32_t Int(PropertyName name) const { return static_cast<int32_t>(Float(name)); }
  Color ColorOf(PropertyName name) const;
  Vec4 Vector(PropertyName name) const;
  Ref<Texture> TextureOf(PropertyName name) const;
  Vec2 TextureScale(PropertyName texture) const;
  Vec2 TextureOffset(PropertyName texture) const;

  void Set(PropertyName name, Value value);
  const Value* Find(PropertyName name) const;
  bool Has(PropertyName name) const { return Find(name); }
  void Clear() { _entries.clear(); }
  bool Empty() const { return _entries.empty(); }

  struct Entry {
    PropertyName name;
    Value value;
  };
  const std::vector<Entry>& All() const { return _entries; }

  // A number, a color "#RRGGBB", a list of up to four numbers, or a texture by its name.
  static std::optional<Value> Read(const Json::Value& value);

 private:
  std::vector<Entry> _entries;  // only a few, so they are searched in order
};

template <>
struct Json::FieldOf<Properties> : Json::PlainField<Properties> {
  static void Read(Properties& field, const Value& value, Reading& reading);
  static Value Write(const Properties&) { return Value(); }
};
