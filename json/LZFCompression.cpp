#include "json/LZFCompression.h"

namespace Json {
namespace {

constexpr size_t maxLiteral = 32;
constexpr size_t maxOffset = 8192;
constexpr size_t maxReference = 264;

// Where four bytes were last seen; position 0 means nowhere.
class RecentPlaces {
 public:
  uint32_t& At(uint32_t bytes) { return _places[bytes * 57321 >> 9 & (_places.size() - 1)]; }

 private:
  std::array<uint32_t, 16384> _places{};
};

class BlockWriter {
 public:
  BlockWriter() : _output(1, '\0') {}

  void AddLiteral(char byte) {
    _output += byte;
    if (++_literals == maxLiteral) StartRun();
  }

  void AddReference(size_t offset, size_t length) {
    StartRun();
    _output.pop_back();
    const auto put = [this](size_t byte) { _output += static_cast<char>(byte); };
    const size_t count = length - 2;
    put(offset >> 8 | std::min<size_t>(count, 7) << 5);
    if (count >= 7) put(count - 7);
    put(offset & 255);
    _output += '\0';
  }

  std::string Finish() {
    StartRun();
    _output.pop_back();
    return std::move(_output);
  }

 private:
  // Each run of literals begins with its length. An empty run is used for the next one.
  void StartRun() {
    if (_literals == 0) return;
    _output[_output.size() - _literals - 1] = static_cast<char>(_literals - 1);
    _output += '\0';
    _literals = 0;
  }

  std::string _output;
  size_t _literals = 0;
};

}  // namespace

std::string LZFCompression::Compress(std::string_view input) {
  const auto byte = [input](size_t at) { return static_cast<uint8_t>(input[at]); };
  const size_t end = input.size();
  RecentPlaces recent;
  BlockWriter output;
  size_t at = 0;
  uint32_t seen = end > 4 ? byte(0) << 8 | byte(1) : 0;
  while (at + 4 < end) {
    seen = seen << 8 | byte(at + 2);
    const size_t earlier = std::exchange(recent.At(seen), static_cast<uint32_t>(at));
    const size_t offset = at - earlier - 1;
    if (earlier == 0 || offset >= maxOffset || input.substr(earlier, 3) != input.substr(at, 3)) {
      output.AddLiteral(input[at++]);
      continue;
    }
    const size_t longest = std::min(end - at - 2, maxReference);
    size_t length = 3;
    while (length < longest && input[earlier + length] == input[at + length]) ++length;
    output.AddReference(offset, length);
    at += length;
    seen = byte(at - 2) << 16 | byte(at - 1) << 8 | byte(at);
    recent.At(seen) = static_cast<uint32_t>(at - 2);
    seen = seen << 8 | byte(at + 1);
    recent.At(seen) = static_cast<uint32_t>(at - 1);
  }
  while (at < end) output.AddLiteral(input[at++]);
  return output.Finish();
}

size_t LZFCompression::Expand(std::string_view input, std::span<char> output) {
  const auto check = [](bool sound) {
    if (!sound) throw std::out_of_range("A compressed block is damaged");
  };
  size_t from = 0;
  size_t to = 0;
  const auto next = [&] {
    check(from < input.size());
    return static_cast<uint8_t>(input[from++]);
  };
  while (from < input.size() && to < output.size()) {
    const size_t control = next();
    if (control < maxLiteral) {
      const size_t length = control + 1;
      check(length <= input.size() - from && length <= output.size() - to);
      std::memcpy(output.data() + to, input.data() + from, length);
      from += length;
      to += length;
      continue;
    }
    size_t length = (control >> 5) + 2;
    if (length == 9) length += next();
    const size_t distance = (control & 31) << 8 | next();
    check(distance < to && length <= output.size() - to);
    for (; length > 0; --length, ++to) output[to] = output[to - distance - 1];  // the two may overlap
  }
  return to;
}

}  // namespace Json
