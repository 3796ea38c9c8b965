#pragma once

#include "json/Standard.h"

// Files by name that belong together: a folder of the package, or an opened bundle.
class FileSet {
 public:
  virtual ~FileSet() = default;
  virtual bool Has(const std::string& name) const = 0;
  virtual std::optional<std::string> Read(const std::string& name) const = 0;
  virtual std::vector<std::string> Names() const = 0;
};

// The files below a folder. Names use "/" and never lead out of it.
class Folder final : public FileSet {
 public:
  explicit Folder(std::string path) : _path(std::move(path)) {}
  bool Has(const std::string& name) const override;
  std::optional<std::string> Read(const std::string& name) const override;
  std::vector<std::string> Names() const override;

 private:
  std::string _path;
};

// The whole content of a file anywhere on disk.
std::optional<std::string> ReadFile(const std::string& path);

// Writes the whole file or nothing: the old file is replaced only once the new one is safe on disk. If that
// fails, this logs a warning and returns false. Without `flushed`, a power cut can still do harm.
bool WriteFile(const std::string& path, std::string_view bytes, uint32_t mode = 0644, bool flushed = true);
