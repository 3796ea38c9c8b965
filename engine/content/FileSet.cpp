#include "engine/content/FileSet.h"

#include <filesystem>
#include <fstream>

std::optional<std::string> ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  if (!file || std::filesystem::is_directory(path)) return std::nullopt;
  std::string bytes(static_cast<size_t>(file.tellg()), '\0');
  file.seekg(0);
  file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  return file ? std::optional(std::move(bytes)) : std::nullopt;
}

std::optional<std::string> Folder::Read(const std::string& name) const {
  const std::filesystem::path relative(name);
  if (relative.is_absolute() || std::ranges::find(relative, "..") != relative.end()) return std::nullopt;
  return ReadFile(_path + "/" + name);
}

std::vector<std::string> Folder::Names() const {
  std::vector<std::string> names;
  std::error_code ignored;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(_path, ignored)) {
    if (entry.is_regular_file()) names.push_back(std::filesystem::relative(entry, _path).generic_string());
  }
  std::ranges::sort(names);
  return names;
}
