#pragma once

#include "engine/base/Action.h"
#include "engine/objects/Routine.h"

class Image;

// What testers learn of the device: pictures, numbered from 0, and what a run costs it.
class RenderingInstrumentation {
 public:
  // While one of these lives, frames are drawn, also in a run that draws none otherwise.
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

  // What a player sees.
  static Routine CaptureScreenshotAtEndOfFrame(Action<const Image&> captureCallback);
  static void SaveTextureToCameraRoll(const Image& picture);

  static float GetDeviceBatteryLevel();  // 1 is full
  // Of all cores, in percent, since the last call; the first one tells of the whole run.
  static float GetProcessorInfoUsagePercent();
  static float GetTotalAllocatedMemory();                 // in bytes
  static float GetDeviceBrightnessLevel() { return -1; }  // not known here
  static float GetGPUUsagePercent() { return 1; }         // busy, and nobody says how much
};
