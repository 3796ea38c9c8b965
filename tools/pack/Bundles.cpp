#include <set>

#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/content/Bundle.h"
#include "engine/content/FileSet.h"
#include "game/assets/pipeline/BundleArtifactManifestBuilder.h"
#include "game/assets/pipeline/TerribleYamlParser.h"
#include "game/cellar/FileUtils.h"
#include "game/cellar/Files.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "json/Text.h"
#include "tools/pack/Packing.h"

// Makes the bundles that the game downloads: one for each folder of content/assets that has files in it, and
// one for all data tables. In Delivery they have the paths that the game requests:
//
//   Assets/VersionedBundles/22/HASH    Assets/PLAYERTYPE/22/Assets.manifest.VERSION.PLAYERTYPE.bin
//   Data/GameData/22/HASH              Data/Manifest/22/Data.manifest.VERSION.Android.bin
//   asset.version.json                 data.version.json
//
// In the environment "localhost", a developer's game requests them by name from where they are built:
//
//   22/PLAYERTYPE/NAME                 22/GameData/Android/NAME        and both manifests in 22
namespace {

const std::string playerType = "AndroidASTC6x6Full";
const std::string generation = std::to_string(AssetVersion::globalAssetVersion);

// Tables that are compiled, so that they can be read in place. All texts are compiled, too.
constexpr std::string_view compiled[] = {"ProtoDB", "FindTableData", "BattleShardData",
                                         "Moves",   "Bonds",         "CharacterIndex"};

struct Source {
  std::string name;
  std::vector<std::string> files;  // of the content
  std::vector<std::string> dependencies;
  Bundle::Files made;  // by an earlier stage, to be used instead of the files
  std::string hash;    // of `made`, if that does not depend on the files alone
};

// The places for one kind of bundles.
struct Kind {
  std::string folder;  // of the content
  std::string built;   // the folder with bundles and their text manifests
  std::string bundles, manifests, target;
  std::string manifestFile, versionName;
};

std::string NameInBundle(const std::string& file) {
  return file.substr(file.find('/') + 1);
}

// The path by which other files refer to an asset.
std::string PathOf(const std::string& nameInBundle) {
  return nameInBundle.substr(0, nameInBundle.find('.', nameInBundle.rfind('/') + 1));
}

std::pair<std::string, std::string> Convert(const Packing& packing, const std::string& file) {
  std::string bytes = packing.Read(file);
  const std::string name = NameInBundle(file);
  if (file.ends_with(".svg")) return {name.substr(0, name.size() - 4) + ".png", DrawSvg(bytes).ToPng()};
  if (!file.ends_with(".json")) return {name, std::move(bytes)};
  packing.Parse(file);  // only checks that it can be read
  return {name, std::move(bytes)};
}

// --- dependencies between bundles

// "Effects/Spark" of "Effects/Spark", and of "template:Effects/Spark:VFXBase".
std::string PathNamedBy(std::string_view text) {
  constexpr std::string_view outside = "template:";
  if (text.starts_with(outside)) text.remove_prefix(outside.size());
  return std::string(text.substr(0, text.find(':')));
}

void CollectTexts(const Json::Value& value, std::unordered_set<std::string>& texts) {
  if (value.IsString()) texts.insert(PathNamedBy(value.View()));
  for (const Json::Value item : value.Elements()) CollectTexts(item, texts);
  for (const auto& [name, member] : value.Members()) CollectTexts(member, texts);
}

void FindDependencies(const Packing& packing, std::vector<Source>& sources) {
  std::unordered_map<std::string, const Source*> owners;  // by the path of an asset
  for (const Source& source : sources) {
    for (const auto& [name, bytes] : source.made) owners[PathOf(name)] = &source;
    if (!source.made.empty()) continue;
    for (const std::string& file : source.files) owners[PathOf(NameInBundle(file))] = &source;
  }
  for (Source& source : sources) {
    std::unordered_set<std::string> texts;
    for (const std::string& file : source.files) {
      if (const auto made = source.made.find(NameInBundle(file)); made != source.made.end()) {
        if (file.ends_with(".timeline.json")) CollectTexts(Json::Parser::Parse(made->second), texts);
      }
      if (!source.made.empty() || !file.ends_with(".json")) continue;
      try {
        CollectTexts(packing.Parse(file), texts);
      } catch (const std::exception&) {
        // It is reported when its bundle is made.
      }
    }
    std::set<std::string> names;
    for (const std::string& text : texts) {
      const auto owner = owners.find(text);
      if (owner != owners.end() && owner->second != &source) names.insert(owner->second->name);
    }
    source.dependencies.assign(names.begin(), names.end());
  }
}

// A bundle that depends on itself, even through others, could never be loaded.
void RefuseCircles(Packing& packing, std::vector<Source>& sources) {
  std::map<std::string, Source*> byName;
  for (Source& source : sources) byName[source.name] = &source;
  std::set<std::string> done, open;
  const std::function<void(Source&)> visit = [&](Source& source) {
    open.insert(source.name);
    std::erase_if(source.dependencies, [&](const std::string& name) {
      if (open.contains(name)) {
        packing.Problem(source.files.front(), "its bundle and the bundle " + name + " need each other");
        return true;
      }
      if (!done.contains(name)) visit(*byName.at(name));
      return false;
    });
    open.erase(source.name);
    done.insert(source.name);
  };
  for (Source& source : sources) {
    if (!done.contains(source.name)) visit(source);
  }
}

void RefuseEqualNames(Packing& packing, const std::vector<Source>& sources) {
  std::map<std::string, std::string> files;
  for (const Source& source : sources) {
    for (const std::string& file : source.files) {
      const auto [known, isNew] = files.emplace(TerribleYamlParser::TrimPath(file), file);
      if (!isNew) packing.Problem(file, "there is another asset of that name: " + known->second);
    }
  }
}

// --- the files

std::string List(const std::vector<std::string>& items) {
  if (items.empty()) return " []\n";
  std::string text = "\n";
  for (const std::string& item : items) text += "- " + item + "\n";
  return text;
}

Packing::Outputs MakeBundle(const Packing& packing, const Kind& kind, const Source& source) {
  Bundle::Files files = source.made;
  if (files.empty()) {
    for (const std::string& file : source.files) files.insert(Convert(packing, file));
  }
  std::string bytes = Bundle::Pack(files);
  const std::string hash = Crypto::Sha1Text(bytes);
  std::vector<std::string> assets;
  for (const std::string& file : source.files) assets.push_back(NameInBundle(file));
  const std::string manifest = "ManifestFileVersion: 0\nCRC: " + std::to_string(Bundle::CrcOf(bytes)) +
                               "\nHashes:\n  AssetFileHash:\n    Hash: " + hash + "\nAssets:" + List(assets) +
                               "Dependencies:" + List(source.dependencies);
  const std::string built = kind.built + "/" + source.name;
  return {{built + ".manifest", manifest}, {built, bytes}, {"Delivery/" + kind.bundles + "/" + hash, bytes}};
}

std::string MainManifest(const std::vector<Source>& sources) {
  std::string text = "ManifestFileVersion: 0\nCRC: 0\nAssetBundleManifest:\n  AssetBundleInfos:\n";
  for (size_t i = 0; i < sources.size(); ++i) {
    text += "    Info_" + std::to_string(i) + ":\n      Name: " + sources[i].name + "\n      Dependencies:\n";
    for (size_t j = 0; j < sources[i].dependencies.size(); ++j) {
      text += "        Dependency_" + std::to_string(j) + ": " + sources[i].dependencies[j] + "\n";
    }
  }
  return text;
}

// The builder logs every step. This prints only its errors.
class ErrorsOnly final : public Tracked {
 public:
  ErrorsOnly() {
    Log::SetPrinted(false);
    Log::Listen({this, &ErrorsOnly::Hear});
  }
  ~ErrorsOnly() override {
    Log::Unlisten({this, &ErrorsOnly::Hear});
    Log::SetPrinted(true);
  }
  std::string errors;

 private:
  void Hear(const std::string& text, const std::string&, LogKind kind) {
    if (kind == LogKind::Error) errors += text;
  }
};

Packing::Outputs MakeManifest(const Packing& packing, const Kind& kind, const std::vector<Source>& sources) {
  ManifestBuilder::BundleInfos bundles;
  for (const Source& source : sources) bundles.push_back({.bundleName = source.name});
  Packing::Outputs outputs;
  BundleArtifactManifestBuilder builder;
  builder.writeFile = [&](const std::string& path, const std::string& bytes) {
    const std::string name = FileUtils::StripPathFromFileName(path);
    if (name.ends_with(".version.json")) {
      outputs.emplace_back("Delivery/" + name, bytes);
    } else {
      outputs.emplace_back(path, bytes);
      outputs.emplace_back("Delivery/" + generation + "/" + name, bytes);
    }
  };
  ErrorsOnly log;
  builder.BuildManifest("Delivery/" + kind.manifests, packing.Package() + "/" + kind.built, kind.target,
                        kind.manifestFile, kind.versionName, true, bundles);
  if (!log.errors.empty()) throw std::runtime_error(log.errors);
  return outputs;
}

void Deliver(Packing& packing, const Kind& kind, std::vector<Source> sources) {
  FindDependencies(packing, sources);
  RefuseCircles(packing, sources);
  RefuseEqualNames(packing, sources);

  const std::string& built = kind.built;
  std::vector<std::string> all;
  std::string hashes;
  for (const Source& source : sources) {
    all.insert(all.end(), source.files.begin(), source.files.end());
    hashes += source.hash;
    packing.Make(
        built + "/" + source.name, source.files, [&] { return MakeBundle(packing, kind, source); },
        List(source.dependencies) + source.hash);
  }
  const std::string main = MainManifest(sources);
  const std::string mainFile = built + "/" + FileUtils::StripPathFromFileName(built) + ".manifest";
  packing.Make(
      mainFile, {},
      [&] {
        return Packing::Outputs{{mainFile, main}};
      },
      main);

  packing.Make(
      "the manifest of " + kind.folder, all, [&] { return MakeManifest(packing, kind, sources); },
      main + hashes);
}

std::string BundleNameOf(std::string folder) {
  std::ranges::transform(folder, folder.begin(),
                         [](uint8_t c) { return std::isalnum(c) ? std::tolower(c) : '_'; });
  return folder;
}

// One bundle for each folder with files in it. The main asset has the folder's name, and comes first.
std::vector<Source> SourcesOfAssets(const Packing& packing) {
  std::map<std::string, std::vector<std::string>> folders;
  for (const std::string& file : packing.Files("assets")) {
    const std::string name = NameInBundle(file);
    folders[name.substr(0, name.rfind('/') == name.npos ? 0 : name.rfind('/'))].push_back(file);
  }
  std::vector<Source> sources;
  for (auto& [folder, files] : folders) {
    const std::string mainAsset = folder.substr(folder.rfind('/') + 1);
    std::ranges::stable_partition(
        files, [&](const std::string& file) { return TerribleYamlParser::TrimPath(file) == mainAsset; });
    sources.push_back({BundleNameOf(folder.empty() ? "assets" : folder), std::move(files)});
  }
  return sources;
}

bool IsPortrait(const std::string& resource) {
  return resource.starts_with("Figures/") && resource.find("/portrait_") != resource.npos;
}

// A figure's bundle has a layout for each look. The meshes and clips belong to these.
std::vector<Source> SourcesOfFigures(const Packing& packing) {
  const Folder resources(packing.Package() + "/Resources");
  const std::vector<std::string> names = resources.Names();
  std::vector<Source> sources;
  for (const std::string& file : packing.Files("figures")) {
    const std::string figure = "Figures/" + TerribleYamlParser::TrimPath(file);
    Source source{.name = "figures_" + TerribleYamlParser::TrimPath(file), .files = {file}};
    for (const std::string& name : names) {
      const bool belongs = name.starts_with(figure + ".") || name.starts_with(figure + "/");
      if (!belongs || IsPortrait(name)) continue;
      source.made[name] = resources.Read(name).value();
      source.hash += std::to_string(std::hash<std::string>()(source.made[name]));
      if (name.starts_with(figure + "/") && name.ends_with(".layout.json"))
        source.files.push_back("figures" + name.substr(name.rfind('/')));
    }
    if (!source.made.empty()) sources.push_back(std::move(source));
  }
  return sources;
}

// For the viewer (AssetViewerManager.h), which looks for a new version every few seconds. The bundles must
// already be there.
void PublishFigures(Packing& packing, const std::vector<Source>& figures, const std::string& built) {
  for (const Source& figure : figures) {
    const std::string folder = "Delivery/AssetViewer/" + TerribleYamlParser::TrimPath(figure.files.front());
    const auto version = static_cast<int32_t>(std::hash<std::string>()(figure.hash) % 1'000'000'000);
    packing.Make(
        folder, {},
        [&] {
          return Packing::Outputs{
              {folder + "/ViewerTarget.txt", "{\"version\": " + std::to_string(version) + "}"}};
        },
        figure.hash);
    packing.Link(folder + "/ViewerTarget", built + "/" + figure.name);
  }
}

// One bundle with pictures from an earlier stage. Lists need many portraits, but none of the figures.
void AddPictures(const Packing& packing, const std::string& folder, bool (*belongs)(const std::string&),
                 std::vector<Source>& sources) {
  const Folder resources(packing.Package() + "/Resources");
  Source source{.name = BundleNameOf(folder)};
  for (const std::string& name : resources.Names()) {
    if (!belongs(name)) continue;
    const std::string asset = folder + name.substr(name.rfind('/'));
    source.files.push_back("pictures/" + asset);
    source.made[asset] = resources.Read(name).value();
    source.hash += Crypto::Sha1Text(source.made[asset]);
  }
  if (!source.made.empty()) sources.push_back(std::move(source));
}

// Each folder of sounds is one bundle. Each piece of music is in no folder, and is a bundle by itself.
std::vector<Source> SourcesOfSounds(const Packing& packing) {
  std::map<std::string, Source> bundles;
  for (const std::string& file : packing.Files("sounds")) {
    const std::string path = PathOf(NameInBundle(file)), name = path + ".ogg";
    const std::optional<std::string> bytes = ReadFile(packing.Package() + "/Sounds/" + name);
    if (!bytes) continue;
    Source& source = bundles["sounds_" + path.substr(0, path.find('/'))];
    source.files.push_back(file);
    source.made[name] = *bytes;
  }
  std::vector<Source> sources;
  for (auto& [name, source] : bundles) sources.emplace_back(std::move(source)).name = name;
  return sources;
}

// Bundles with what an earlier stage has made in a folder of the package: one for each folder in it. Files
// with this ending are assets, and the others belong to them.
std::vector<Source> SourcesMadeIn(const Packing& packing, const std::string& folder,
                                  std::string_view ending) {
  const Folder made(packing.Package() + "/" + folder);
  std::vector<Source> sources;
  for (const std::string& name : made.Names()) {
    const std::string bundle = Json::AsciiLower(folder) + "_" + name.substr(0, name.find('/'));
    const std::string path = folder + "/" + name;
    if (sources.empty() || sources.back().name != bundle) sources.push_back({bundle});
    if (name.ends_with(ending)) sources.back().files.push_back("made/" + path);
    sources.back().made[path] = made.Read(name).value();
    sources.back().hash += Crypto::Sha1Text(sources.back().made[path]);
  }
  return sources;
}

Source SourceOfData(const Packing& packing) {
  const Folder tables(packing.Package() + "/Data/data");
  Source source{.name = "data"};
  for (const std::string& file : tables.Names()) {
    const std::string name = TerribleYamlParser::TrimPath(file);
    const std::string bytes = tables.Read(file).value();
    const bool inPlace = name.starts_with("Text_") || std::ranges::find(compiled, name) != std::end(compiled);
    source.files.push_back("data/" + file);
    source.made[inPlace ? name + ".bytes" : file] =
        inPlace ? Json::Compiler::Compile(Json::Parser::Parse(bytes)) : bytes;
    source.hash += Crypto::Sha1Text(bytes);
  }
  return source;
}

}  // namespace

void PackBundles(Packing& packing) {
  std::vector<Source> assets = SourcesOfAssets(packing);
  const std::vector<Source> figures = SourcesOfFigures(packing);
  std::ranges::copy(figures, std::back_inserter(assets));
  std::ranges::move(SourcesOfSounds(packing), std::back_inserter(assets));
  std::ranges::move(SourcesMadeIn(packing, "Choreography", ""), std::back_inserter(assets));
  std::ranges::move(SourcesMadeIn(packing, "Lands", ".layout.json"), std::back_inserter(assets));
  AddPictures(packing, "Portraits", &IsPortrait, assets);
  AddPictures(
      packing, "Icons", [](const std::string& name) { return name.starts_with("Icons/"); }, assets);
  AddPictures(
      packing, "Views", [](const std::string& name) { return name.starts_with("Views/"); }, assets);
  Deliver(packing,
          {.folder = "assets",
           .built = "Delivery/" + generation + "/" + playerType,
           .bundles = "Assets/VersionedBundles/" + generation,
           .manifests = "Assets/" + playerType + "/" + generation,
           .target = playerType,
           .manifestFile = Files::assetManifestFile,
           .versionName = Versions::AssetVersion},
          std::move(assets));
  PublishFigures(packing, figures, "Delivery/" + generation + "/" + playerType);
  Deliver(packing,
          {.folder = "data",
           .built = "Delivery/" + generation + "/GameData/Android",
           .bundles = "Data/GameData/" + generation,
           .manifests = "Data/Manifest/" + generation,
           .target = "Android",
           .manifestFile = Files::dataManifestFile,
           .versionName = Versions::DataVersion},
          {SourceOfData(packing)});
}
