#pragma once

#include "json/Standard.h"

// Paths and addresses as the asset system writes them: always with "/".
struct FileUtils {
  using Parts = std::initializer_list<std::string_view>;

  static std::vector<std::string_view> Split(std::string_view text, char delim);
  // Joins the parts that are not empty, with one "/" between two of them unless there is one already.
  static std::string MakeFilePath(Parts parts) { return MakePath('/', parts); }
  static std::string MakePath(char delim, Parts parts);
  static std::string MakeReducedFilePath(Parts parts) { return ReducePath(MakeFilePath(parts)); }
  static std::string ReducePath(std::string_view path);  // without ".."

  static std::string UrlEscape(std::string_view text);               // spaces only
  static std::string TrimExtension(std::string_view fileOrPath);     // before the first "."
  static std::string StripExtensionFromFile(std::string_view file);  // before the last "."
  static std::string StripPathFromFileName(std::string_view path, char delim = '/');
  // The parts of the path that differ from those at the same place in the other path.
  static std::string GetRelativePath(std::string_view path, std::string_view relative, char delim = '/');

  // These include all contents, even write-protected files. They throw the errors of the file system.
  static void CopyDirectories(const std::string& sourceDirectory, const std::string& targetDirectory);
  static void DeleteDirectory(const std::string& targetDir);
};
