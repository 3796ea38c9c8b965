#pragma once

#include "engine/content/Asset.h"
#include "engine/content/FileSet.h"

// One downloaded file that contains many others, and detects when it is cut short or damaged. While it is
// open, all assets may refer to its files. Whatever was loaded from it is freed with it.
class Bundle final : public FileSet {
 public:
  using Files = std::map<std::string, std::string>;  // bytes by path
  static std::string Pack(const Files& files);
  static uint32_t CrcOf(std::string_view packed);  // what Crc returns once it is open

  // Null if there is no complete bundle at that path. Its files are checked when they are read.
  static std::unique_ptr<Bundle> Open(const std::string& path);
  ~Bundle() override;
  Bundle(const Bundle&) = delete;

  uint32_t Crc() const { return _crc; }      // of its whole content
  bool Damaged() const { return _damaged; }  // whether a damaged file has been found
  bool IsWhole() const;                      // reads all files to check them

  bool Has(const std::string& name) const override { return _entries.contains(name); }
  std::optional<std::string> Read(const std::string& name) const override;
  std::vector<std::string> Names() const override;
  bool HoldsScenes() const;

  // An asset of any class, by its name without folders and extension.
  Ref<Asset> Load(const std::string& assetName) const;
  void LoadAll() const;

 private:
  struct Entry {
    int64_t offset, size;
    uint32_t crc;
  };

  Bundle(int file, std::string path) : _file(file), _path(std::move(path)) {}
  bool ReadIndex();
  std::optional<std::string> ReadAt(int64_t offset, int64_t size) const;

  int _file;
  std::string _path;
  uint32_t _crc = 0;
  mutable bool _damaged = false;
  std::map<std::string, Entry, std::less<>> _entries;
  std::unordered_map<std::string, std::string> _assets;  // path by name
};
