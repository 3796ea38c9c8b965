#pragma once

#include "json/Standard.h"

// Writes numbers, texts and lists as plain bytes, for files that only our own tools write.
class ByteWriter {
 public:
  template <class T>
  requires std::is_trivially_copyable_v<T>
  void Write(const T& value) { _bytes.append(reinterpret_cast<const char*>(&value), sizeof value); }
  void Write(std::string_view text) {
    Write(static_cast<uint32_t>(text.size()));
    _bytes.append(text);
  }
  void Write(const std::string& text) { Write(std::string_view(text)); }
  template <class T>
  void Write(const std::vector<T>& list) {
    static_assert(std::is_standard_layout_v<T> && std::is_trivially_destructible_v<T>);
    Write(static_cast<uint32_t>(list.size()));
    _bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(T));
  }
  std::string Take() { return std::move(_bytes); }

 private:
  std::string _bytes;
};

// Throws std::runtime_error when the bytes end too early.
class ByteReader {
 public:
  explicit ByteReader(std::string_view bytes) : _bytes(bytes) {}

  template <class T>
  requires std::is_trivially_copyable_v<T>
  void Read(T& value) { std::memcpy(&value, Next(sizeof value), sizeof value); }
  template <class T>
  void Read(std::vector<T>& list) {
    static_assert(std::is_standard_layout_v<T> && std::is_trivially_destructible_v<T>);
    const size_t count = Count();
    if (count > _bytes.size() / sizeof(T)) Next(_bytes.size() + 1);
    const char* from = Next(count * sizeof(T));
    list.resize(count);
    if (count) std::memcpy(static_cast<void*>(list.data()), from, count * sizeof(T));
  }
  std::string Text() {
    const uint32_t size = Number();
    return std::string(Next(size), size);
  }
  // The number of items that follow. Each takes at least one byte.
  size_t Count() {
    const uint32_t count = Number();
    if (count > _bytes.size()) throw std::runtime_error("the file is damaged");
    return count;
  }

 private:
  uint32_t Number() {
    uint32_t number = 0;
    Read(number);
    return number;
  }
  const char* Next(size_t size) {
    if (size > _bytes.size()) throw std::runtime_error("the file is damaged or cut off");
    const char* begin = _bytes.data();
    _bytes.remove_prefix(size);
    return begin;
  }

  std::string_view _bytes;
};
