#pragma once

#include "json/Standard.h"

// Secrets of the device, such as the player's identity. Only the file's owner can read them, and they are
// never logged. Without a data folder, they are only kept in memory.
class Keychain {
 public:
  static std::string Get(const std::string& key);  // "" when there is none
  static void Set(const std::string& key, const std::string& value);

  // Clears the memory. The next use reads the file in the current data folder.
  static void Reload();
};
