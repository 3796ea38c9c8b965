#pragma once

#include "json/Standard.h"

// Secrets of the device, the player's identity among them. Only the file's owner can read them; they are
// never logged. Without a data folder they live in memory only.
class Keychain {
 public:
  static std::string Get(const std::string& key);  // "" when there is none
  static void Set(const std::string& key, const std::string& value);

  // Forgets what is in memory; the next use reads the file of the device's present data folder.
  static void Reload();
};
