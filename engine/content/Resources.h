#pragma once

#include "engine/content/Asset.h"
#include "engine/content/FileSet.h"

// The built-in resources, by path without extension: Load<TextAsset>("Data/GamePhases"). What was loaded
// stays until it is unloaded; a missing resource is null and no error.
class Resources {
 public:
  template <class T>
  static Ref<T> Load(const std::string& path) {
    return As<T>(Load(path, typeid(T)));
  }
  static Ref<Asset> Load(const std::string& path, const std::type_info& type);
  static void Unload(const Ref<Asset>& asset);

  // The same for one file set, a bundle for example: assets that the files refer to are looked for there
  // first. typeid(Asset) asks for whatever there is of that path.
  static Ref<Asset> LoadFrom(const FileSet& files, const std::string& path, const std::type_info& type);
  static void UnloadAllOf(const FileSet& files);
  // Files that are open to references from everywhere, besides the package.
  static void Open(const FileSet& files);
  static void Close(const FileSet& files);

  // Teaches how files with that extension (".png") become assets of a class; the last one said so counts.
  using Loader = std::function<std::unique_ptr<Asset>(const std::string& path, std::string bytes)>;
  static void AddLoader(const std::type_info& type, std::string extension, Loader loader);

  // Where the package lies, if not beside the program; its folder "Resources" holds these files. What came
  // from the one before is freed at once: not for within a frame.
  static void SetPackage(std::string path);
  static const std::string& Package();
};

// A static object beside a class's loader: static const ResourceLoader loader(typeid(Texture), ".png", ...);
struct ResourceLoader {
  ResourceLoader(const std::type_info& type, std::string extension, Resources::Loader loader) {
    Resources::AddLoader(type, std::move(extension), std::move(loader));
  }
};
