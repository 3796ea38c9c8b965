#pragma once

#include "engine/content/Asset.h"
#include "engine/content/FileSet.h"

// One file that holds others, as the game downloads them. It knows when it is cut short or damaged. While it
// is open, assets everywhere may refer to what is in it; whatever was loaded from it goes with it.
class Bundle final : public FileSet {
 public:
  using Files = std::map<std::string, std::string>;  // bytes by path
  static std::string Pack(const Files& files);
  static uint32_t CrcOf(std::string_view packed);  // what Crc says of it once it is opened

  // Null when no whole bundle stands there. Its files are checked when they are read.
  static std::unique_ptr<Bundle> Open(const std::string& path);
  ~Bundle() override;
  Bundle(const Bundle&) = delete;

  uint32_t Crc() const { return _crc; }      // over all that is in it
  bool Damaged() const { return _damaged; }  // a file has turned out so
  bool IsWhole() const;                      // reads everything

  bool Has(const std::string& name) const override { return _entries.contains(name); }
  std::optional<std::string> Read(const std::string& name) const override;
  std::vector<std::string> Names() const override;
  bool HoldsScenes() const;

  // An asset by its name alone, without folders and extensions; of whatever class it is.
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
