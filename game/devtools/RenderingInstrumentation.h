#pragma once

#include "engine/base/Action.h"
#include "engine/objects/Routine.h"

class Image;

// What testers can measure on the device: screenshots, numbered from 0, and what the game costs the device.
class RenderingInstrumentation {
 public:
  // Frames are drawn while one of these exists, even if the game normally draws none.
  class Waking {
   public:
    Waking();
    ~Waking();
    Waking(const Waking&) = delete;

   private:
    static int32_t _count;
    static bool _wasResting;
  };

  static std::string ScreenshotSaveDir;  // "": "screenshots" in the device's data folder
  static std::string ScreenshotFolder();

  // The picture that the player sees.
  static Routine CaptureScreenshotAtEndOfFrame(Action<const Image&> captureCallback);
  static void SaveTextureToCameraRoll(const Image& picture);

  static float GetDeviceBatteryLevel();  // 1 is full
  // Of all cores, in percent, since the last call. The first call covers the time since the start.
  static float GetProcessorInfoUsagePercent();
  static float GetTotalAllocatedMemory();                 // in bytes
  static float GetDeviceBrightnessLevel() { return -1; }  // unknown on this device
  static float GetGPUUsagePercent() { return 1; }         // busy, as nothing reports how much
};
