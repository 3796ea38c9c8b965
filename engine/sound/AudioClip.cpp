#include "engine/sound/AudioClip.h"

#include <sndfile.h>

#include "engine/content/Resources.h"
#include "engine/sound/AudioOutput.h"

namespace {

// A file in memory, as the decoder reads it.
class Reader {
 public:
  explicit Reader(const std::string& bytes) : _bytes(bytes) {
    static SF_VIRTUAL_IO access = {&Size, &Seek, &Read, nullptr, &Tell};
    _file = sf_open_virtual(&access, SFM_READ, &info, this);
    if (!_file || info.samplerate <= 0 || info.channels < 1 || info.channels > 2) {
      const std::string why = _file ? "more than two channels" : sf_strerror(nullptr);
      sf_close(_file);
      throw std::runtime_error("No sound that can be played: " + why);
    }
  }
  ~Reader() { sf_close(_file); }
  Reader(const Reader&) = delete;

  std::vector<int16_t> ReadAll() {
    std::vector<int16_t> samples(static_cast<size_t>(info.frames * info.channels));
    const sf_count_t frames = sf_readf_short(_file, samples.data(), info.frames);
    samples.resize(static_cast<size_t>(frames * info.channels));
    return samples;
  }

  SF_INFO info{};

 private:
  static sf_count_t Size(void* reader) {
    return static_cast<sf_count_t>(static_cast<Reader*>(reader)->_bytes.size());
  }
  static sf_count_t Seek(sf_count_t offset, int whence, void* self) {
    Reader& reader = *static_cast<Reader*>(self);
    const sf_count_t base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? reader._place : Size(self);
    return reader._place = std::clamp<sf_count_t>(base + offset, 0, Size(self));
  }
  static sf_count_t Read(void* target, sf_count_t count, void* self) {
    Reader& reader = *static_cast<Reader*>(self);
    count = std::min(count, Size(self) - reader._place);
    std::memcpy(target, reader._bytes.data() + reader._place, static_cast<size_t>(count));
    reader._place += count;
    return count;
  }
  static sf_count_t Tell(void* reader) { return static_cast<Reader*>(reader)->_place; }

  const std::string& _bytes;
  sf_count_t _place = 0;
  SNDFILE* _file;
};

AudioClip::Samples Decode(const std::shared_ptr<const std::string>& bytes) {
  Reader reader(*bytes);
  return {reader.info.channels, reader.info.samplerate, reader.ReadAll()};
}

std::unique_ptr<Asset> Load(const std::string&, std::string bytes) {
  return std::make_unique<AudioClip>(std::move(bytes));
}
const ResourceLoader loaders[] = {{typeid(AudioClip), ".ogg", Load}, {typeid(AudioClip), ".wav", Load}};

}  // namespace

AudioClip::AudioClip(std::string bytes) : _bytes(std::make_shared<const std::string>(std::move(bytes))) {
  const Reader reader(*_bytes);
  _length = static_cast<float>(static_cast<double>(reader.info.frames) / reader.info.samplerate);
}

AudioClip::~AudioClip() {
  AudioOutput::Forget(*this);
}

bool AudioClip::Ready() const {
  if (!_samples.valid()) _samples = std::async(std::launch::async, Decode, _bytes).share();
  return _samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

const AudioClip::Samples& AudioClip::Decoded() const {
  Ready();
  return _samples.get();
}
