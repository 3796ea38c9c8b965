#pragma once

#include "engine/base/Action.h"
#include "engine/objects/Routine.h"

class Image;

// Pictures for testers, numbered from 0.
class RenderingInstrumentation {
 public:
  static std::string ScreenshotSaveDir;

  // What a player sees, also in a run that draws no frames otherwise.
  static Routine CaptureScreenshotAtEndOfFrame(Action<const Image&> captureCallback);
  static void SaveTextureToCameraRoll(const Image& picture);
};
