#pragma once

#include <future>

#include "engine/content/Asset.h"

// A sound in memory. It is decoded when it is first heard, and beside the game, so that a long piece of music
// holds up no frame.
class AudioClip final : public Asset {
 public:
  struct Samples {
    int32_t channels = 1;
    int32_t rate = 44100;
    std::vector<int16_t> data;
  };

  // From the bytes of an Ogg or WAV file. Throws when they are neither.
  explicit AudioClip(std::string bytes);
  ~AudioClip() override;

  float Length() const { return _length; }  // in seconds
  // Whether it has been decoded; the first question starts that.
  bool Ready() const;
  const Samples& Decoded() const;  // waits until it is ready

 private:
  std::shared_ptr<const std::string> _bytes;
  float _length = 0;
  mutable std::shared_future<Samples> _samples;
};
