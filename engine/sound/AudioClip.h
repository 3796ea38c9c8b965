#pragma once

#include <future>

#include "engine/content/Asset.h"

// A sound in memory. It is decoded when it is first played, on another thread, so that long music does not
// delay a frame.
class AudioClip final : public Asset {
 public:
  struct Samples {
    int32_t channels = 1;
    int32_t rate = 44100;
    std::vector<int16_t> data;
  };

  // Takes the bytes of an Ogg or WAV file. Throws if they are neither.
  explicit AudioClip(std::string bytes);
  ~AudioClip() override;

  float Length() const { return _length; }  // in seconds
  // Whether it has been decoded. The first call starts the decoding.
  bool Ready() const;
  const Samples& Decoded() const;  // waits until it is ready

 private:
  std::shared_ptr<const std::string> _bytes;
  float _length = 0;
  mutable std::shared_future<Samples> _samples;
};
