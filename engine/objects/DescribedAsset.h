#pragma once

#include "engine/content/Resources.h"
#include "engine/objects/Object.h"
#include "engine/objects/References.h"

// Resolves what lies outside the file that is being read: assets by their path, and the root of a layout as
// "template:Effects/Spark" or "template:Effects/Spark:VFXBase".
class OutsideReading : public LayoutReading {
 public:
  Ref<Object> FindObject(std::string_view path) override;
  Ref<Tracked> FindAsset(std::string_view name, const std::type_info& type) override;
};

// An asset that is no tree of objects: a class with a Describe, written as the JSON object of its fields.
// They may refer to other assets and to layouts. One static object in the class's .cpp says which files are
// its:
//
//   static const DescribedAsset::Loader<Timeline> loader(".timeline.json");
//
// A field that does not read is a warning in the log and stays as it was; the rest of the asset is of use.
class DescribedAsset {
 public:
  // A listener is told what is wrong in place of the log, and what the fields name.
  template <class T>
  static std::unique_ptr<T> Read(const Json::Value& fields, const std::string& name,
                                 Json::Reading* listener = nullptr) {
    auto asset = std::make_unique<T>();
    ReadInto(asset.get(), Json::TypeInfo::Of<T>(), fields, name, listener);
    return asset;
  }

  template <class T>
  struct Loader : ResourceLoader {
    explicit Loader(std::string extension)
        : ResourceLoader(typeid(T), std::move(extension), [](const std::string& path, std::string bytes) {
            return Read<T>(Parse(bytes), path);
          }) {}
  };

 private:
  static Json::Value Parse(const std::string& bytes);
  static void ReadInto(void* asset, const Json::TypeInfo& type, const Json::Value& fields,
                       const std::string& name, Json::Reading* listener);
};
