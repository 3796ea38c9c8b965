#pragma once

// Hashes the bytes of a plain value, which must have no padding.
template <class T>
size_t HashOf(const T& plain) {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(&plain), sizeof plain});
}
