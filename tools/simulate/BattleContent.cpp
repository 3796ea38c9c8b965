#include "tools/simulate/BattleContent.h"

#include <filesystem>

#include "game/cellar/Files.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tools/simulate/RecordCheck.h"

namespace {

std::string Package() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package";
}

Json::Value Parse(const std::string& path) {
  std::optional<std::string> bytes = ReadFile(path);
  if (!bytes) throw std::runtime_error(path + " cannot be read");
  try {
    return bytes->starts_with("QJSN") ? Json::Compiler::Parse(*std::move(bytes))
                                      : Json::Parser::Parse(*bytes);
  } catch (const std::exception& exception) {
    throw std::runtime_error(path + ": " + exception.what());
  }
}

bool IsReadInPlace(std::string_view name) {
  constexpr std::string_view compiled[] = {Files::protoDBFile, Files::moveDataFile, Files::bondFile,
                                           Files::battleShardDataFile, Files::findDataTableFile};
  return std::ranges::find(compiled, name) != std::end(compiled);
}

}  // namespace

BattleContent::BattleContent(const std::string& folder)
    : _folder(folder.empty() ? Package() + "/Data/data" : folder) {
  Need(Files::protoDBFile);
  const File stats = Need(Files::heroStatsFile);
  const File moves = Need(Files::moveDataFile);
  const std::optional<File> config = Find("GlobalConfig");
  _config.ParseFromJson(config ? config->root : Parse(Package() + "/StreamingAssets/GlobalConfig.txt"));

  const DataLoader load = std::bind_front(&BattleContent::Deliver, this);
  Log::SetPrinted(false);
  Log::Listen({this, &BattleContent::Hear});
  _protoDB.Load(load, Files::protoDBFile, {});
  _progression.ReloadData(load);
  _aiTuning.ReloadData(load);
  Log::Unlisten({this, &BattleContent::Hear});
  if (!_problem.empty()) throw std::runtime_error(_problem);

  RecordCheck(stats.path, _design).CheckHeroStats(stats.root);
  _complaints = RecordCheck(moves.path, _design).CheckMoves(moves.root);
}

Json::Value BattleContent::ReadBattle(const std::string& path) const {
  const Json::Value record = Parse(path);
  RecordCheck(path, _design).CheckBattle(record);
  return record;
}

std::optional<BattleContent::File> BattleContent::Find(std::string_view name) const {
  for (const std::string& file : Folder(_folder).Names()) {
    if (std::string_view(file).substr(0, file.find('.')) != name) continue;
    const std::string path = _folder + "/" + file;
    return File{path, Parse(path)};
  }
  return std::nullopt;
}

BattleContent::File BattleContent::Need(const char* name) const {
  std::optional<File> file = Find(name);
  if (!file) throw std::runtime_error(_folder + " has no " + name + ".json");
  return *std::move(file);
}

// Passes on a file in the form that the game expects.
void BattleContent::Deliver(const std::string& name, const Action<const DataFile&>& loaded) const {
  const std::optional<File> file = Find(name);
  if (!file) return loaded({name, name, nullptr});
  TextAsset asset(IsReadInPlace(name) ? Json::Compiler::Compile(file->root)
                                      : Json::Writer::Write(file->root, false));
  loaded({file->path, name, Ref<TextAsset>(&asset)});
}

// A battle does not need most tables, but it cannot be fought if one of them is broken.
void BattleContent::Hear(const std::string& text, const std::string&, LogKind kind) {
  if (kind == LogKind::Error && !text.ends_with("there is no such file")) _problem = text;
}
