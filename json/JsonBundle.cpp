#include "json/JsonBundle.h"

#include <filesystem>

#include "json/Compiler.h"
#include "json/File.h"
#include "json/LZFCompression.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace Json {
namespace {

constexpr size_t chunkSize = 8192;

// The bytes that a file has in the bundle.
std::string Load(const std::string& path, bool isBinary, bool storeBinary) {
  if (isBinary && storeBinary) return ReadFile(path);
  const Value value = isBinary ? Compiler::Parse(ReadFile(path)) : Parser::ParseFile(path);
  return storeBinary ? Compiler::Compile(value) : Writer::Write(value, false);
}

std::string Grouped(size_t number) {
  std::string text = std::to_string(number);
  for (ptrdiff_t i = std::ssize(text) - 3; i > 0; i -= 3) text.insert(i, 1, ',');
  return text;
}

std::string Report(const std::string& subject, size_t size, size_t compressed) {
  const double saved = size == 0 ? 0 : (static_cast<double>(size) - compressed) / size * 100;
  char percent[32];
  std::snprintf(percent, sizeof percent, "%.2f", saved);
  return subject + ": " + Grouped(size) + " -> " + Grouped(compressed) + " (" + percent + "%)";
}

}  // namespace

JsonBundle JsonBundleFactory::ReadBundle(const std::string& path) {
  return JsonBundle(Compiler::Parse(ReadFile(path)));
}

Value JsonBundle::GetFile(std::string_view name) const {
  const Value file = _bundle[2][name];
  if (file.IsNull()) return {};
  const int32_t offset = file[1].AsInt();
  const int32_t length = file[2].AsInt();
  const int32_t firstChunk = file[3].AsInt();
  const int32_t furtherChunks = file[4].AsInt();
  const Value chunks = _bundle[3];
  const auto check = [&](bool sound) {
    if (!sound) throw std::out_of_range("The place of " + std::string(name) + " in its bundle is damaged");
  };
  check(offset >= 0 && length >= 0 && firstChunk >= 0 && furtherChunks >= 0);
  check(furtherChunks < chunks.Size() - firstChunk);

  std::string bytes;
  for (int32_t i = firstChunk; i <= firstChunk + furtherChunks; ++i) {
    std::array<char, chunkSize> chunk;
    const size_t size = LZFCompression::Expand(chunks[i].AsData().value_or(""), chunk);
    check(size == chunkSize || i == firstChunk + furtherChunks);
    bytes.append(chunk.data(), size);
  }
  check(static_cast<size_t>(offset) + length <= bytes.size());
  bytes = bytes.substr(offset, length);
  return file[5].AsBoolean() ? Compiler::Parse(std::move(bytes)) : Parser::Parse(bytes);
}

void JsonBundleBuilder::StartBundle(std::string name, const std::string& rootPath) {
  _name = std::move(name);
  _root = std::filesystem::absolute(rootPath).lexically_normal();
  _files.clear();
}

void JsonBundleBuilder::Add(const std::string& path, bool isBinary) {
  if (!std::filesystem::exists(path)) return;
  const std::string full = std::filesystem::absolute(path).lexically_normal();
  _files.push_back({full.starts_with(_root) ? full.substr(_root.size()) : full, full, isBinary});
}

std::vector<std::string> JsonBundleBuilder::EndBundle(const std::string& folder,
                                                      JsonBundleBuilderOptions options) const {
  std::filesystem::create_directories(folder);

  std::string contents;
  const Value files = Value::Object();
  for (const File& file : _files) {
    const bool storeBinary = options == JsonBundleBuilderOptions::Mixed
                                 ? file.isBinary
                                 : options == JsonBundleBuilderOptions::ForceBinary;
    const std::string bytes = Load(file.path, file.isBinary, storeBinary);
    // A file that begins where a chunk ends belongs to that chunk, unless it is the first file.
    const size_t first = contents.empty() ? 0 : (contents.size() - 1) / chunkSize;
    const size_t offset = contents.size() - first * chunkSize;
    contents += bytes;
    const size_t last = bytes.empty() ? first : (contents.size() - 1) / chunkSize;
    files.SetItem(file.name,
                  Value::Array({int64_t{Compiler::FnvHash32Data(bytes, 0)}, static_cast<int32_t>(offset),
                                static_cast<int32_t>(bytes.size()), static_cast<int32_t>(first),
                                static_cast<int32_t>(last - first), storeBinary}));
  }

  std::vector<std::string> report;
  size_t compressedSize = 0;
  const Value chunks = Value::Array();
  for (size_t at = 0; at == 0 || at < contents.size(); at += chunkSize) {
    const std::string_view chunk = std::string_view(contents).substr(at, chunkSize);
    const std::string compressed = LZFCompression::Compress(chunk);
    chunks.Append(Value::Data(compressed));
    compressedSize += compressed.size();
    report.push_back(Report(_name + " " + std::to_string(at / chunkSize), chunk.size(), compressed.size()));
  }
  report.push_back(Report(_name, contents.size(), compressedSize));

  const int64_t hash = Compiler::FnvHash32Data(contents, 0);
  const Value bundle = Value::Array({_name, hash, files, chunks});
  const std::string path = std::filesystem::path(folder) / _name;
  WriteFile(path, Compiler::Compile(bundle));
  WriteFile(path + ".txt", Writer::Write(bundle));
  return report;
}

}  // namespace Json
