#include "tools/pack/Packing.h"

#include <openssl/sha.h>

#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace fs = std::filesystem;

namespace {

std::string Hash(std::string_view bytes) {
  std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest.data());
  std::string text;
  for (size_t i = 0; i < 16; ++i) {
    text += "0123456789abcdef"[digest[i] / 16];
    text += "0123456789abcdef"[digest[i] % 16];
  }
  return text;
}

void Write(const fs::path& path, const std::string& bytes) {
  fs::create_directories(path.parent_path());
  const fs::path unfinished = path.string() + ".part";
  std::ofstream file(unfinished, std::ios::binary);
  file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  file.close();
  if (!file) throw std::runtime_error("cannot write " + path.string());
  fs::rename(unfinished, path);
}

// A damaged record only means that everything is made again.
Json::Value ReadRecord(const fs::path& path) {
  try {
    return Json::Parser::Parse(ReadFile(path).value_or("{}"));
  } catch (const Json::ParseException&) {
    return {};
  }
}

}  // namespace

Packing::Packing(std::string content, std::string package, std::string record)
    : _content(std::move(content)),
      _package(std::move(package)),
      _record(_package + record),
      _tool(Hash(ReadFile("/proc/self/exe").value_or(""))),
      _before(ReadRecord(_record)) {}

std::vector<std::string> Packing::Files(const std::string& folder) const {
  std::vector<std::string> files = Folder(_content + "/" + folder).Names();
  for (std::string& file : files) file = folder + "/" + file;
  return files;
}

std::string Packing::Read(const std::string& file) const {
  std::optional<std::string> bytes = ReadFile(_content + "/" + file);
  if (!bytes) throw std::runtime_error("there is no " + file);
  return std::move(*bytes);
}

Json::Value Packing::Parse(const std::string& file) const {
  try {
    return Json::Parser::ParseWritten(Read(file));
  } catch (const Json::ParseException& problem) {
    throw FileProblem(file + ":" + std::to_string(problem.Line()), problem.what());
  }
}

std::string Packing::HashOf(const std::vector<std::string>& sources) const {
  std::string all = _tool;
  for (const std::string& source : sources) {
    all += source + Hash(ReadFile(_content + "/" + source).value_or("missing"));
  }
  return Hash(all);
}

bool Packing::Stand(const Json::Value& outputs) const {
  for (const Json::Value output : outputs.Elements()) {
    if (!fs::exists(_package + "/" + output.Text())) return false;
  }
  return !outputs.IsEmpty();
}

void Packing::Make(const std::string& name, const std::vector<std::string>& sources,
                   const std::function<Outputs()>& make, const std::string& settings) {
  const std::string hash = Hash(HashOf(sources) + settings);
  const Json::Value before = _before[name];
  if (before["hash"].View() == hash && Stand(before["files"])) {
    _now.SetItem(name, before);
    return;
  }
  const int32_t problemsBefore = _problems;
  try {
    const Json::Value files = Json::Value::Array();
    for (const auto& [path, bytes] : make()) {
      Write(_package + "/" + path, bytes);
      files.Append(path);
    }
    // What was made with problems is tried again the next time.
    const std::string made = _problems == problemsBefore ? hash : "stale";
    _now.SetItem(name, Json::Value::Object({{"hash", made}, {"files", files}}));
    ++_made;
  } catch (const std::exception& problem) {
    Problem(sources.empty() ? name : sources.front(), problem);
    if (!before.IsNull()) {
      _now.SetItem(name, Json::Value::Object({{"hash", "stale"}, {"files", before["files"]}}));
    }
  }
}

void Packing::Copy(const std::string& source, const std::string& target) {
  Make(target, {source}, [&] {
    if (source.ends_with(".json")) Parse(source);  // it must at least read
    return Outputs{{target, Read(source)}};
  });
}

void Packing::Link(const std::string& name, const std::string& made) {
  const fs::path link = _package + "/" + name;
  std::error_code ignored;
  fs::create_directories(link.parent_path(), ignored);
  fs::remove(link, ignored);
  fs::create_symlink(fs::relative(_package + "/" + made, link.parent_path()), link);
  _now.SetItem(name,
               Json::Value::Object({{"hash", made}, {"files", Json::Value::Array({Json::Value(name)})}}));
}

void Packing::Problem(const std::string& file, const std::string& text) {
  const std::string line = "content/" + file + ": " + text + "\n";
  if (_told.insert(line).second) std::cerr << line;
  ++_problems;
}

void Packing::Problem(const std::string& file, const std::exception& problem) {
  const auto* inFile = dynamic_cast<const FileProblem*>(&problem);
  Problem(inFile ? inFile->file : file, problem.what());
}

bool Packing::Finish() {
  std::unordered_set<std::string> kept;
  const auto keep = [&](const Json::Value& record) {
    for (const auto [name, made] : record.Members()) {
      for (const Json::Value file : made["files"].Elements()) kept.insert(file.Text());
    }
  };
  keep(_now);
  // What this tool made the last time may have gone over to another one since.
  std::error_code ignored;
  for (const fs::path& file : fs::directory_iterator(_package, ignored)) {
    if (file.extension() == ".json" && file != _record) keep(ReadRecord(file));
  }
  for (const auto [name, made] : _before.Members()) {
    for (const Json::Value file : made["files"].Elements()) {
      if (!kept.contains(file.Text())) fs::remove(_package + "/" + file.Text(), ignored);
    }
  }
  Write(_record, Json::Writer::Write(_now));
  if (_made > 0) std::cout << _made << " of " << _now.Size() << " parts of the package made\n";
  return _problems == 0;
}
