#pragma once

#include "json/Standard.h"

// Numbers and texts by key, kept from one run to the next. Each change is written at once, so it is not lost
// when the process is killed. Without a data folder, they are only kept in memory.
class Preferences {
 public:
  // Returns `absent` if there is no such key, or if its value is of another kind.
  static int32_t GetInt(const std::string& key, int32_t absent = 0);
  static float GetFloat(const std::string& key, float absent = 0);
  static std::string GetString(const std::string& key, const std::string& absent = "");
  static bool Has(const std::string& key);

  static void SetInt(const std::string& key, int32_t value);
  static void SetFloat(const std::string& key, float value);
  static void SetString(const std::string& key, const std::string& value);
  static void Delete(const std::string& key);
  static void DeleteAll();

  // Flushes the writes to disk, so that they survive a power cut.
  static void Save();

  // Clears the memory. The next use reads the file in the current data folder.
  static void Reload();
};
