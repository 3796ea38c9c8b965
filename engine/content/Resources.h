#pragma once

#include "engine/content/Asset.h"
#include "engine/content/FileSet.h"

// The built-in resources, by path without extension: Load<TextAsset>("Data/GamePhases"). A resource stays in
// memory until it is unloaded. A missing one is null, which is not an error.
class Resources {
 public:
  template <class T>
  static Ref<T> Load(const std::string& path) {
    return As<T>(Load(path, typeid(T)));
  }
  static Ref<Asset> Load(const std::string& path, const std::type_info& type);
  static void Unload(const Ref<Asset>& asset);

  // The same for one file set, such as a bundle. Assets that its files refer to are searched there first.
  // typeid(Asset) loads whatever kind of asset has that path.
  static Ref<Asset> LoadFrom(const FileSet& files, const std::string& path, const std::type_info& type);
  static void UnloadAllOf(const FileSet& files);
  // Besides the package, all assets may also refer to the files that are open here.
  static void Open(const FileSet& files);
  static void Close(const FileSet& files);

  // Sets the function that turns files with this extension (".png") into assets. A later one replaces it.
  using Loader = std::function<std::unique_ptr<Asset>(const std::string& path, std::string bytes)>;
  static void AddLoader(const std::type_info& type, std::string extension, Loader loader);

  // Sets where the package is, if it is not beside the program. These files are in its folder "Resources".
  // Whatever came from the previous package is freed at once, so do not call this within a frame.
  static void SetPackage(std::string path);
  static const std::string& Package();
};

// A static object beside a class's loader: static const ResourceLoader loader(typeid(Texture), ".png", ...);
struct ResourceLoader {
  ResourceLoader(const std::type_info& type, std::string extension, Resources::Loader loader) {
    Resources::AddLoader(type, std::move(extension), std::move(loader));
  }
};
