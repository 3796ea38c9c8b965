#include "game/cellar/FileUtils.h"

#include <filesystem>

namespace fs = std::filesystem;

std::vector<std::string_view> FileUtils::Split(std::string_view text, char delim) {
  std::vector<std::string_view> parts;
  for (size_t end; (end = text.find(delim)) != std::string_view::npos; text.remove_prefix(end + 1)) {
    parts.push_back(text.substr(0, end));
  }
  parts.push_back(text);
  return parts;
}

std::string FileUtils::MakePath(char delim, Parts parts) {
  std::string path;
  for (const std::string_view part : parts) {
    if (part.empty()) continue;
    if (!path.empty() && !path.ends_with(delim) && !part.starts_with(delim)) path += delim;
    path += part;
  }
  return path;
}

std::string FileUtils::ReducePath(std::string_view path) {
  std::vector<std::string_view> kept;
  for (const std::string_view part : Split(path, '/')) {
    if (part != "..") {
      if (!part.empty()) kept.push_back(part);
    } else if (!kept.empty()) {
      kept.pop_back();
    }
  }
  std::string reduced = path.starts_with('/') ? "/" : "";
  for (const std::string_view part : kept) {
    if (!reduced.empty() && !reduced.ends_with('/')) reduced += '/';
    reduced += part;
  }
  return reduced;
}

std::string FileUtils::UrlEscape(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    if (c == ' ') {
      escaped += "%20";
    } else {
      escaped += c;
    }
  }
  return escaped;
}

std::string FileUtils::TrimExtension(std::string_view fileOrPath) {
  return std::string(fileOrPath.substr(0, fileOrPath.find('.')));
}
std::string FileUtils::StripExtensionFromFile(std::string_view file) {
  return std::string(file.substr(0, file.rfind('.')));
}
std::string FileUtils::StripPathFromFileName(std::string_view path, char delim) {
  return std::string(path.substr(path.rfind(delim) + 1));  // npos + 1 is 0, if there is no folder
}

std::string FileUtils::GetRelativePath(std::string_view path, std::string_view relative, char delim) {
  const std::vector<std::string_view> parts = Split(path, delim);
  const std::vector<std::string_view> others = Split(relative, delim);
  std::string result;
  for (size_t i = 0; i < parts.size(); ++i) {
    if (i < others.size() && parts[i] == others[i]) continue;
    result += parts[i];
    if (i + 1 < parts.size()) result += delim;
  }
  return result;
}

void FileUtils::CopyDirectories(const std::string& sourceDirectory, const std::string& targetDirectory) {
  fs::create_directories(targetDirectory);
  for (const fs::directory_entry& entry : fs::directory_iterator(sourceDirectory)) {
    const fs::path target = targetDirectory / entry.path().filename();
    if (entry.is_directory()) {
      CopyDirectories(entry.path(), target);
    } else {
      fs::remove(target);
      fs::copy_file(entry, target);
    }
  }
}

void FileUtils::DeleteDirectory(const std::string& targetDir) {
  fs::remove_all(targetDir);
}
