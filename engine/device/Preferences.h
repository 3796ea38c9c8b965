#pragma once

#include "json/Standard.h"

// Small values by key that outlive the process: numbers and text. A write is seen by everybody at once, and a
// process killed right after it has kept it. Without a data folder they live in memory only.
class Preferences {
 public:
  // The default when the key is absent or holds something of another kind.
  static int32_t GetInt(const std::string& key, int32_t absent = 0);
  static float GetFloat(const std::string& key, float absent = 0);
  static std::string GetString(const std::string& key, const std::string& absent = "");
  static bool Has(const std::string& key);

  static void SetInt(const std::string& key, int32_t value);
  static void SetFloat(const std::string& key, float value);
  static void SetString(const std::string& key, const std::string& value);
  static void Delete(const std::string& key);
  static void DeleteAll();

  // Asks for the writes to reach the disk itself, for a power cut.
  static void Save();

  // Forgets what is in memory; the next use reads the file of the device's present data folder.
  static void Reload();
};
