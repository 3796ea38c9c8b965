#include "json/File.h"

#include <unistd.h>

#include <cerrno>
#include <cstdio>

namespace Json {
namespace {

using OpenFile = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

[[noreturn]] void Fail(const char* action, const std::string& path) {
  throw std::runtime_error(std::string("Cannot ") + action + " " + path + ": " + std::strerror(errno));
}

}  // namespace

std::string ReadFile(const std::string& path) {
  const OpenFile file(std::fopen(path.c_str(), "rb"), std::fclose);
  if (!file) Fail("read", path);
  std::string bytes;
  size_t length = 0;
  do {
    bytes.resize(std::max<size_t>(2 * length, 64 * 1024));
    length += std::fread(bytes.data() + length, 1, bytes.size() - length, file.get());
  } while (length == bytes.size());
  if (std::ferror(file.get())) Fail("read", path);
  bytes.resize(length);
  return bytes;
}

void WriteFile(const std::string& path, std::string_view bytes) {
  const std::string fresh = path + ".new";
  OpenFile file(std::fopen(fresh.c_str(), "wb"), std::fclose);
  if (!file) Fail("write", path);
  // Written to disk before it gets its name: a power cut leaves the old or the new file, never half of it.
  const bool written = std::fwrite(bytes.data(), 1, bytes.size(), file.get()) == bytes.size() &&
                       std::fflush(file.get()) == 0 && fsync(fileno(file.get())) == 0;
  if (std::fclose(file.release()) != 0 || !written || std::rename(fresh.c_str(), path.c_str()) != 0) {
    const int error = errno;
    std::remove(fresh.c_str());
    errno = error;
    Fail("write", path);
  }
}

}  // namespace Json
