#include "engine/content/Bundle.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "json/Parser.h"
#include "json/Writer.h"

// A bundle consists of a header, an index and the files. The index is JSON, with [name, size, crc] for each
// file. So the checksum of the index, which is in the header, covers everything.
namespace {

struct Head {
  char magic[4] = {'O', 'B', 'U', 'N'};
  uint32_t indexSize = 0;
  uint32_t indexCrc = 0;
};
constexpr uint32_t LargestIndex = 16 * 1024 * 1024;

uint32_t Checksum(std::string_view bytes) {
  return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

}  // namespace

std::string Bundle::Pack(const Files& files) {
  const Json::Value index = Json::Value::Array();
  std::string content;
  for (const auto& [name, bytes] : files) {
    index.Append(Json::Value::Array({name, static_cast<int64_t>(bytes.size()), int64_t{Checksum(bytes)}}));
    content += bytes;
  }
  const std::string text = Json::Writer::Write(index, false);
  const Head head{.indexSize = static_cast<uint32_t>(text.size()), .indexCrc = Checksum(text)};
  return std::string(reinterpret_cast<const char*>(&head), sizeof head) + text + content;
}

uint32_t Bundle::CrcOf(std::string_view packed) {
  Head head;
  std::memcpy(&head, packed.data(), std::min(packed.size(), sizeof head));
  return head.indexCrc;
}

std::unique_ptr<Bundle> Bundle::Open(const std::string& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return nullptr;
  std::unique_ptr<Bundle> bundle(new Bundle(file, path));
  bool read = false;
  Guarded([&] { read = bundle->ReadIndex(); }, [&] { return "the bundle " + path; });
  if (!read) return nullptr;
  Resources::Open(*bundle);
  return bundle;
}

Bundle::~Bundle() {
  Resources::Close(*this);
  Resources::UnloadAllOf(*this);
  close(_file);
}

bool Bundle::ReadIndex() {
  const std::optional<std::string> start = ReadAt(0, sizeof(Head));
  if (!start) return false;
  Head head;
  std::memcpy(&head, start->data(), sizeof head);
  if (std::memcmp(head.magic, Head().magic, sizeof head.magic) != 0 || head.indexSize > LargestIndex)
    return false;
  const std::optional<std::string> index = ReadAt(sizeof head, head.indexSize);
  if (!index || Checksum(*index) != head.indexCrc) return false;
  _crc = head.indexCrc;

  struct stat status;
  if (fstat(_file, &status) != 0) return false;
  int64_t offset = static_cast<int64_t>(sizeof head) + head.indexSize;
  for (const Json::Value entry : Json::Parser::Parse(*index).Elements()) {
    const std::string name = entry[0].Text();
    const int64_t size = entry[1].AsLong();
    if (size < 0 || size > status.st_size - offset) return false;
    _entries.emplace(name, Entry{offset, size, static_cast<uint32_t>(entry[2].AsLong())});
    const size_t begin = name.rfind('/') + 1;  // 0 without a folder
    const size_t end = name.find('.', begin);
    _assets.emplace(name.substr(begin, end - begin), name.substr(0, end));
    offset += size;
  }
  return status.st_size == offset;
}

std::optional<std::string> Bundle::ReadAt(int64_t offset, int64_t size) const {
  std::string bytes(static_cast<size_t>(size), '\0');
  size_t done = 0;
  while (done < bytes.size()) {
    const ssize_t count =
        pread(_file, bytes.data() + done, bytes.size() - done, offset + static_cast<int64_t>(done));
    if (count <= 0) return std::nullopt;
    done += static_cast<size_t>(count);
  }
  return bytes;
}

std::optional<std::string> Bundle::Read(const std::string& name) const {
  const auto entry = _entries.find(name);
  if (entry == _entries.end()) return std::nullopt;
  std::optional<std::string> bytes = ReadAt(entry->second.offset, entry->second.size);
  if (bytes && Checksum(*bytes) == entry->second.crc) return bytes;
  _damaged = true;
  Log::Warning("The bundle " + _path + " is damaged: " + name);
  return std::nullopt;
}

bool Bundle::IsWhole() const {
  return std::ranges::all_of(_entries, [&](const auto& entry) { return Read(entry.first).has_value(); });
}

std::vector<std::string> Bundle::Names() const {
  std::vector<std::string> names;
  for (const auto& [name, entry] : _entries) names.push_back(name);
  return names;
}

bool Bundle::HoldsScenes() const {
  const auto first = _entries.lower_bound("Scenes/");
  return first != _entries.end() && first->first.starts_with("Scenes/");
}

Ref<Asset> Bundle::Load(const std::string& assetName) const {
  const auto path = _assets.find(assetName);
  return path == _assets.end() ? nullptr : Resources::LoadFrom(*this, path->second, typeid(Asset));
}

void Bundle::LoadAll() const {
  for (const auto& [name, path] : _assets) Resources::LoadFrom(*this, path, typeid(Asset));
}
