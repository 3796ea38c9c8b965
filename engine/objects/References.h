#pragma once

#include "engine/objects/TreeCopying.h"

// How layouts refer to objects, components and assets, and where these references lead in a copy.
//   "Tabs/News:InboxTab"   a component, by the path of its object from the layout's root
//   "Tabs/News"            an object
//   "Textures/Hero"        an asset, for fields that hold one
class LayoutReading : public Json::Reading {
 public:
  virtual Ref<Object> FindObject(std::string_view path) = 0;
  // Loads an asset by name; `type` says which kind the field holds.
  virtual Ref<Tracked> FindAsset(std::string_view name, const std::type_info& type) = 0;
};

class Asset;

template <class T>
struct Json::FieldOf<Ref<T>> {
  static void Read(Ref<T>& field, const Value& value, Reading& reading) {
    auto* layout = dynamic_cast<LayoutReading*>(&reading);
    if (!layout || !(value.IsString() || value.IsNull())) return reading.Problem("a reference is expected");
    field = nullptr;
    if (value.IsNull()) return;
    const std::string_view text = value.View();
    if constexpr (std::is_base_of_v<Asset, T>) {
      field = As<T>(layout->FindAsset(text, typeid(T)));
      if (!field) reading.Problem("there is no " + ClassName(typeid(T)) + " \"" + std::string(text) + "\"");
    } else if constexpr (std::is_same_v<T, Object>) {
      field = layout->FindObject(text);
      if (!field) reading.Problem("there is no object \"" + std::string(text) + "\"");
    } else {
      const size_t colon = text.rfind(':');
      const Ref<Object> object = layout->FindObject(text.substr(0, colon));
      if (object) {
        if (colon == text.npos) {
          field = object->template Get<T>();
        } else {
          field = As<T>(object->Get(text.substr(colon + 1)));
        }
      }
      if (!field)
        reading.Problem("there is no " + ClassName(typeid(T)) + " at \"" + std::string(text) + "\"");
    }
  }

  static Value Write(const Ref<T>&) { return Value(); }

  static void Copy(Ref<T>& to, const Ref<T>& from, Copying& copying) {
    to = from;
    if constexpr (!std::is_base_of_v<Asset, T>) {
      T* target = from.Get();
      if (!target) return;
      const auto& tree = static_cast<const TreeCopying&>(copying);
      if constexpr (std::is_same_v<T, Object>) {
        if (Object* copy = tree.CopyOf(*target)) to = copy;
      } else if constexpr (std::is_base_of_v<Component, T>) {
        if (Component* copy = tree.CopyOf(static_cast<const Component&>(*target))) to = static_cast<T*>(copy);
      } else if (auto* component = dynamic_cast<Component*>(target)) {
        if (Component* copy = tree.CopyOf(*component)) to = dynamic_cast<T*>(copy);
      }
    }
  }
};

// Lets layouts pass a component as the argument of a message, either by itself or by its object.
template <class T>
struct Json::ArgumentOf<Ref<T>> {
  static Ref<T> From(const std::any& argument) {
    if (const auto* exact = std::any_cast<Ref<T>>(&argument)) return *exact;
    if (const auto* component = std::any_cast<Ref<Component>>(&argument)) return As<T>(*component);
    if (const auto* object = std::any_cast<Ref<Object>>(&argument)) {
      if constexpr (!std::is_same_v<T, Object>) return (*object)->template Get<T>();
    }
    throw std::bad_any_cast();
  }
};
