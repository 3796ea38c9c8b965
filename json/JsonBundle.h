#pragma once

#include "json/Value.h"

namespace Json {

// Many JSON files in one. Their bytes are joined and then cut into chunks of 8192 bytes. Each chunk is
// compressed separately, so reading one file needs only its own chunks.
class JsonBundle {
 public:
  explicit JsonBundle(Value bundle) : _bundle(std::move(bundle)) {}

  std::string Name() const { return _bundle[0].Text(); }
  int64_t Hash() const { return _bundle[1].AsLong(); }
  std::vector<std::string> FileNames() const { return _bundle[2].MemberNames(); }
  // Null if there is no such file. Throws if its place in the bundle or its chunks are damaged.
  Value GetFile(std::string_view name) const;

 private:
  Value _bundle;  // name, hash, files by name, chunks
};

class JsonBundleFactory {
 public:
  // Throws as Compiler::Parse does.
  static JsonBundle ReadBundle(const std::string& path);
};

enum class JsonBundleBuilderOptions : int32_t { Mixed = 0, ForceText = 1, ForceBinary = 2 };

// Makes bundles of files below a folder, for the content's build.
class JsonBundleBuilder {
 public:
  void StartBundle(std::string name, const std::string& rootPath);
  // Files that do not exist are skipped.
  void AddTextFileToBundle(const std::string& path) { Add(path, false); }
  void AddBinaryFileToBundle(const std::string& path) { Add(path, true); }
  // Writes the bundle, and next to it a text file that lists its content. Returns a line about the
  // compression of each chunk, and one about the whole bundle.
  std::vector<std::string> EndBundle(
      const std::string& folder, JsonBundleBuilderOptions options = JsonBundleBuilderOptions::Mixed) const;

 private:
  struct File {
    std::string name;
    std::string path;
    bool isBinary;
  };
  void Add(const std::string& path, bool isBinary);

  std::string _name;
  std::string _root;
  std::vector<File> _files;
};

}  // namespace Json
