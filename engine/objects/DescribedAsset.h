#pragma once

#include "engine/content/Resources.h"
#include "engine/objects/Object.h"
#include "engine/objects/References.h"

// Resolves references that lead out of the file being read: assets by their path, and the root of a layout as
// "template:Effects/Spark" or "template:Effects/Spark:VFXBase".
class OutsideReading : public LayoutReading {
 public:
  Ref<Object> FindObject(std::string_view path) override;
  Ref<Tracked> FindAsset(std::string_view name, const std::type_info& type) override;
};

// An asset that is not a tree of objects, but a class with a Describe. Its file is the JSON object of its
// fields, which may refer to other assets and to layouts. One static object in the class's .cpp names the
// extension of these files:
//
//   static const DescribedAsset::Loader<Timeline> loader(".timeline.json");
//
// If a field cannot be read, it stays as it was, and the log has a warning. The rest of the asset is used.
class DescribedAsset {
 public:
  // A listener gets the errors, which then are not logged, and the names that the fields refer to.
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
