#include "engine/content/Resources.h"

#include <filesystem>

#include "engine/base/Bin.h"
#include "engine/base/Log.h"

namespace {

struct KnownLoader {
  const std::type_info* type;
  std::string extension;
  Resources::Loader load;
};

struct Loaded {
  const FileSet* files;
  std::string path;
  const std::type_info* type;
  mutable std::unique_ptr<Asset> asset;
};

std::vector<KnownLoader>& Loaders() {
  static std::vector<KnownLoader> loaders;
  return loaders;
}

std::string BesideProgram() {
  std::error_code unknown;
  return (std::filesystem::read_symlink("/proc/self/exe", unknown).parent_path() / "package").string();
}

std::string package = BesideProgram();
std::unique_ptr<Folder> builtIn;
std::vector<const FileSet*> open;
std::unordered_multimap<std::string, Loaded> loaded;  // by path
std::vector<std::string> beingLoaded;                 // files, each needed by the one before
const FileSet* loadingFrom = nullptr;                 // whose file is being read right now

const FileSet& BuiltIn() {
  if (!builtIn) builtIn = std::make_unique<Folder>(package + "/Resources");
  return *builtIn;
}

// The class of the file with that path. A layout comes first, because the parts that it uses may have the
// same name. Otherwise, if two files fit, the longer extension is more precise.
const std::type_info* TypeOf(const FileSet& files, const std::string& path) {
  const KnownLoader* best = nullptr;
  for (const KnownLoader& loader : Loaders()) {
    if (loader.extension == ".layout.json" && files.Has(path + loader.extension)) return loader.type;
    if (best && best->extension.size() >= loader.extension.size()) continue;
    if (files.Has(path + loader.extension)) best = &loader;
  }
  return best ? best->type : nullptr;
}

const ResourceLoader texts[] = {
    {typeid(TextAsset), ".json",
     [](const std::string&, std::string bytes) -> std::unique_ptr<Asset> {
       return std::make_unique<TextAsset>(std::move(bytes));
     }},
    {typeid(TextAsset), ".txt",
     [](const std::string&, std::string bytes) -> std::unique_ptr<Asset> {
       return std::make_unique<TextAsset>(std::move(bytes));
     }},
    {typeid(TextAsset), ".bytes",
     [](const std::string&, std::string bytes) -> std::unique_ptr<Asset> {
       return std::make_unique<TextAsset>(std::move(bytes));
     }},
};

}  // namespace

void Resources::AddLoader(const std::type_info& type, std::string extension, Loader loader) {
  std::erase_if(Loaders(), [&](const KnownLoader& known) {
    return *known.type == type && known.extension == extension;
  });
  Loaders().push_back({&type, std::move(extension), std::move(loader)});
}

void Resources::SetPackage(std::string path) {
  package = std::move(path);
  if (!builtIn) return;
  UnloadAllOf(*builtIn);
  Bin::Empty();
  builtIn.reset();
}

const std::string& Resources::Package() {
  return package;
}

Ref<Asset> Resources::Load(const std::string& path, const std::type_info& type) {
  if (loadingFrom && loadingFrom != builtIn.get()) {
    if (Ref<Asset> own = LoadFrom(*loadingFrom, path, type)) return own;
  }
  if (Ref<Asset> asset = LoadFrom(BuiltIn(), path, type)) return asset;
  for (const FileSet* files : open) {
    if (Ref<Asset> asset = LoadFrom(*files, path, type)) return asset;
  }
  return nullptr;
}

Ref<Asset> Resources::LoadFrom(const FileSet& files, const std::string& path, const std::type_info& type) {
  if (type == typeid(Asset)) {
    const std::type_info* found = TypeOf(files, path);
    return found ? LoadFrom(files, path, *found) : nullptr;
  }
  const auto [first, last] = loaded.equal_range(path);
  for (auto known = first; known != last; ++known) {
    if (known->second.files == &files && *known->second.type == type) return known->second.asset.get();
  }
  for (const KnownLoader& loader : Loaders()) {
    if (*loader.type != type) continue;
    std::optional<std::string> bytes = files.Read(path + loader.extension);
    if (!bytes) continue;
    if (std::ranges::count(beingLoaded, path + loader.extension) > 0) {
      Log::Error("The resource " + path + " needs itself");
      return nullptr;
    }
    beingLoaded.push_back(path + loader.extension);
    std::unique_ptr<Asset> asset;
    const FileSet* outer = std::exchange(loadingFrom, &files);
    Guarded([&] { asset = loader.load(path, std::move(*bytes)); }, [&] { return "resource " + path; });
    loadingFrom = outer;
    beingLoaded.pop_back();
    if (!asset) return nullptr;
    asset->SetName(path.substr(path.rfind('/') + 1));
    return loaded.emplace(path, Loaded{&files, path, &type, std::move(asset)})->second.asset.get();
  }
  return nullptr;
}

void Resources::Unload(const Ref<Asset>& asset) {
  const auto found =
      std::ranges::find_if(loaded, [&](const auto& entry) { return asset == entry.second.asset.get(); });
  if (!asset || found == loaded.end()) return;
  Bin::Add(std::move(found->second.asset));
  loaded.erase(found);
}

void Resources::UnloadAllOf(const FileSet& files) {
  std::erase_if(loaded, [&](auto& entry) {
    if (entry.second.files != &files) return false;
    Bin::Add(std::move(entry.second.asset));
    return true;
  });
}

void Resources::Open(const FileSet& files) {
  open.push_back(&files);
}
void Resources::Close(const FileSet& files) {
  std::erase(open, &files);
}
