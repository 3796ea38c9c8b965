#pragma once

#include "engine/base/Math.h"

class AudioClip;

// The sound device. Without one, all sounds play silently for their normal length.
class AudioOutput {
 public:
  // False if there is no device. Only runs with a window call this. The main camera is the listener.
  static bool Open();
  static void Close();
  static bool IsOpen();

 private:
  friend class AudioClip;
  friend class AudioSource;

  struct Sound {
    float volume = 1;
    bool loop = false;
    std::optional<Vec3> place;  // none: the same everywhere
    float nearDistance = 1, farDistance = 1;
  };

  // A voice is 0 if there is no device, or no free voice. Stop silences it; Release lets it play to its end.
  static uint32_t Start(const AudioClip& clip, const Sound& sound);
  static void Adjust(uint32_t voice, const Sound& sound);
  static void SetPaused(uint32_t voice, bool paused);
  static void Stop(uint32_t voice);
  static void Release(uint32_t voice);
  static void Forget(const AudioClip& clip);
};
