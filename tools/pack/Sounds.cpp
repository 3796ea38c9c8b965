#include <sndfile.h>

#include "json/Parser.h"
#include "tools/pack/Packing.h"
#include "tools/pack/Synthesis.h"

// Plays each score in content/sounds once, and stores it as Ogg Vorbis: Sounds/<path>.ogg.
namespace {

// A file in memory that can only grow at its end.
SF_VIRTUAL_IO AppendingToText() {
  const auto size = [](void* bytes) {
    return static_cast<sf_count_t>(static_cast<std::string*>(bytes)->size());
  };
  const auto write = [](const void* more, sf_count_t count, void* bytes) {
    static_cast<std::string*>(bytes)->append(static_cast<const char*>(more), static_cast<size_t>(count));
    return count;
  };
  const auto seek = [](sf_count_t offset, int, void*) { return offset; };
  const auto read = [](void*, sf_count_t, void*) { return sf_count_t{0}; };
  return {size, seek, read, write, size};
}

// The encoder gives its stream a random number. With a fixed number, the same sound is always the same file,
// and players do not download it again.
void FixStreamNumber(std::string& ogg) {
  constexpr size_t numberAt = 14, checksumAt = 22, segmentsAt = 26;
  const auto byte = [&ogg](size_t at) { return static_cast<uint8_t>(ogg.at(at)); };
  for (size_t page = 0, end; page < ogg.size(); page = end) {
    const size_t segments = byte(page + segmentsAt);
    end = page + segmentsAt + 1 + segments;
    for (size_t i = 1; i <= segments; ++i) end += byte(page + segmentsAt + i);
    ogg.replace(page + numberAt, 4, 4, '\1');
    ogg.replace(page + checksumAt, 4, 4, '\0');
    uint32_t checksum = 0;
    for (size_t at = page; at < end; ++at) {
      checksum ^= uint32_t{byte(at)} << 24;
      for (int bit = 0; bit < 8; ++bit) checksum = checksum << 1 ^ (checksum >> 31 ? 0x04C11DB7 : 0);
    }
    for (size_t i = 0; i < 4; ++i) ogg[page + checksumAt + i] = static_cast<char>(checksum >> 8 * i);
  }
}

std::string Encode(const Recording& recording) {
  std::string ogg;
  SF_VIRTUAL_IO access = AppendingToText();
  SF_INFO format{.samplerate = Recording::rate,
                 .channels = static_cast<int>(recording.channels.size()),
                 .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
  SNDFILE* file = sf_open_virtual(&access, SFM_WRITE, &format, &ogg);
  if (!file) throw std::runtime_error(sf_strerror(nullptr));
  double quality = 0.4;
  sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);

  constexpr size_t framesAtOnce = 4096;  // the encoder copies them to its stack
  for (size_t first = 0; first < recording.Frames(); first += framesAtOnce) {
    std::vector<float> block;
    for (size_t i = first; i < std::min(first + framesAtOnce, recording.Frames()); ++i) {
      for (const std::vector<float>& channel : recording.channels) block.push_back(channel[i]);
    }
    sf_write_float(file, block.data(), std::ssize(block));
  }
  sf_close(file);
  FixStreamNumber(ogg);
  return ogg;
}

}  // namespace

void PackSounds(Packing& packing) {
  for (const std::string& file : packing.Files("sounds")) {
    const size_t begin = file.find('/');
    const std::string target = "Sounds" + file.substr(begin, file.rfind('.') - begin) + ".ogg";
    packing.Make(target, {file}, [&] {
      return Packing::Outputs{{target, Encode(Synthesize(packing.Parse(file)))}};
    });
  }
}
