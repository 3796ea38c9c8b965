#include "engine/content/FileSet.h"

#include <filesystem>
#include <fstream>

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/Log.h"

std::optional<std::string> ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file || std::filesystem::is_directory(path)) return std::nullopt;
  std::string bytes(static_cast<size_t>(file.tellg()), '\0');
  file.seekg(0);
  file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  return file ? std::optional(std::move(bytes)) : std::nullopt;
}

namespace {

bool StaysBelow(const std::filesystem::path& relative) {
  return !relative.is_absolute() && std::ranges::find(relative, "..") == relative.end();
}

bool WriteAll(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes.remove_prefix(static_cast<size_t>(written));
  }
  return true;
}

}  // namespace

bool WriteFile(const std::string& path, std::string_view bytes, uint32_t mode, bool flushed) {
  const std::string beside = path + ".new" + std::to_string(getpid());
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
  const int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, mode);
  const bool written = file >= 0 && WriteAll(file, bytes) && (!flushed || fsync(file) == 0);
  const int why = errno;
  if (file >= 0) close(file);
  if (written && rename(beside.c_str(), path.c_str()) == 0) return true;
  Log::Warning("Cannot write " + path + ": " + std::strerror(written ? errno : why));
  unlink(beside.c_str());
  return false;
}

bool Folder::Has(const std::string& name) const {
  std::error_code ignored;
  return StaysBelow(name) && std::filesystem::is_regular_file(_path + "/" + name, ignored);
}

std::optional<std::string> Folder::Read(const std::string& name) const {
  return StaysBelow(name) ? ReadFile(_path + "/" + name) : std::nullopt;
}

std::vector<std::string> Folder::Names() const {
  std::vector<std::string> names;
  std::error_code ignored;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(_path, ignored)) {
    if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(_path).generic_string());
  }
  std::ranges::sort(names);
  return names;
}
