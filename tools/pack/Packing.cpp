#include "tools/pack/Packing.h"

#include <fcntl.h>
#include <openssl/sha.h>

#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* record = "/.packed.json";  // what was made, and from what

std::string Hash(std::string_view bytes) {
  std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest.data());
  return Crypto::Hex({reinterpret_cast<const char*>(digest.data()), 16});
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

}  // namespace

Packing::Packing(std::string content, std::string package)
    : _content(std::move(content)), _last(std::move(package)), _package(_last + ".new") {
  fs::remove_all(_package);  // of a build that was interrupted
  try {
    _before = Json::Parser::Parse(ReadFile(_last + record).value_or("{}"));
  } catch (const Json::ParseException&) {
    // A damaged record only means that everything is made again.
  }
}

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
  // If this program has changed, everything is made again.
  static const std::string tool = Hash(ReadFile("/proc/self/exe").value_or(""));
  std::string all = tool;
  for (const std::string& source : sources) {
    all += source + Hash(ReadFile(_content + "/" + source).value_or("missing"));
  }
  return Hash(all);
}

// Takes over unchanged files from the last package. False if some of them are gone.
bool Packing::TakeOver(const Json::Value& outputs) const {
  for (const Json::Value output : outputs.Elements()) {
    if (!fs::exists(_last + "/" + output.Text())) return false;
  }
  for (const Json::Value output : outputs.Elements()) {
    const fs::path from = _last + "/" + output.Text(), to = _package + "/" + output.Text();
    fs::create_directories(to.parent_path());
    std::error_code problem;
    fs::create_hard_link(from, to, problem);
    // Equal bundles share one file, which may exist already. Some disks have no hard links.
    if (problem && problem != std::errc::file_exists) fs::copy_file(from, to);
  }
  return !outputs.IsEmpty();
}

void Packing::Make(const std::string& name, const std::vector<std::string>& sources,
                   const std::function<Outputs()>& make, const std::string& settings) {
  const std::string hash = Hash(HashOf(sources) + settings);
  const Json::Value before = _before[name];
  if (before["hash"].View() == hash && TakeOver(before["files"])) {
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
    // If there were problems, this will be made again next time.
    const std::string made = _problems == problemsBefore ? hash : "stale";
    _now.SetItem(name, Json::Value::Object({{"hash", made}, {"files", files}}));
    ++_made;
  } catch (const std::exception& problem) {
    Problem(sources.empty() ? name : sources.front(), problem);
    if (TakeOver(before["files"]))
      _now.SetItem(name, Json::Value::Object({{"hash", "stale"}, {"files", before["files"]}}));
  }
}

void Packing::Copy(const std::string& source, const std::string& target) {
  Make(target, {source}, [&] {
    if (source.ends_with(".json")) Parse(source);  // only checks that it can be read
    return Outputs{{target, Read(source)}};
  });
}

void Packing::Link(const std::string& name, const std::string& made) {
  const fs::path link = _package + "/" + name;
  fs::create_directories(link.parent_path());
  fs::create_symlink(fs::relative(_package + "/" + made, link.parent_path()), link);
  if (!fs::exists(_last + "/" + name)) ++_made;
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
  const std::string now = Json::Writer::Write(_now);
  // If nothing has changed, the last package stays as it is, because a game may be running with it.
  if (_made > 0 || now != ReadFile(_last + record)) {
    Write(_package + record, now);
    if (renameat2(AT_FDCWD, _package.c_str(), AT_FDCWD, _last.c_str(), RENAME_EXCHANGE) != 0) {
      fs::remove_all(_last);
      fs::rename(_package, _last);
    }
  }
  fs::remove_all(_package);
  if (_made > 0) std::cout << _made << " of " << _now.Size() << " parts of the package made\n";
  return _problems == 0;
}
