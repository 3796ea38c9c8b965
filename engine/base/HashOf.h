#pragma once

// Of a value that is nothing but its bytes, without gaps between them.
template <class T>
size_t HashOf(const T& plain) {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(&plain), sizeof plain});
}
