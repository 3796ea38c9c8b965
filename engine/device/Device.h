#pragma once

#include "engine/base/Action.h"
#include "engine/base/Math.h"

enum class Reachability : int32_t { None = 0, Carrier = 1, Lan = 2 };

// The device as the game sees it: an Android phone. No other code decides this.
class Device {
 public:
  static std::string_view Platform() { return "Android"; }
  static int32_t ApiLevel() { return 33; }
  static std::string OperatingSystem();  // one line of text for people
  static std::string Model();
  static std::string Name();        // its owner's name for it; may be empty
  static std::string Identifier();  // stays the same as long as the data folder exists
  static int32_t Cores();
  static int32_t MemoryMegabytes();
  static void SetMemoryMegabytes(std::optional<int32_t> megabytes);  // overrides the machine's
  static int64_t AllocatedMemory();                                  // by the game, in bytes
  static float BatteryLevel();                                       // 1 is full; also 1 without a battery

  static std::string Language();  // an English name: "English", "German", "ChineseSimplified"
  static std::string Country();   // two letters: "US"
  static void SetLocale(const std::string& locale);  // overrides the system's

  static Vec2 ScreenSize();  // in pixels
  static void SetScreenSize(Vec2 size);
  static Reachability Network();
  static void SetNetwork(Reachability network);

  // The program's version, and the folders that it may write to. They are set when the program starts, before
  // anything else runs. Files in the cache folder may be deleted between two runs.
  static const std::string& Version();
  static void SetVersion(std::string version);
  static const std::string& DataFolder();
  static const std::string& CacheFolder();
  static void SetFolders(std::string data, std::string cache);
  static int64_t FreeSpace();  // in bytes, on the disk of the data folder

  static void SetCanSleep(bool state);  // whether the screen may go dark

  // Shows a web address in the browser. Refuses everything but http and https.
  static bool OpenUrl(const std::string& url);
  // Replaces the browser, in tests and in runs that nobody watches.
  static void SetBrowser(Action<const std::string&> browser);
};
