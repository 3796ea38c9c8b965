#include "server/Text.h"

#include <openssl/rand.h>
#include <openssl/sha.h>
#include <unicode/bytestream.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <chrono>
#include <ctime>

#include "json/Text.h"
#include "json/Writer.h"

namespace {

// This clock goes on while the machine sleeps, and does not change when somebody sets the date.
int64_t SinceItWasSwitchedOn() {
  timespec time;
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec;
}

int64_t SwitchedOnAt() {
  const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  return std::chrono::duration_cast<std::chrono::seconds>(sinceEpoch).count() - SinceItWasSwitchedOn();
}

int64_t switchedOnAt = SwitchedOnAt();

// Folding removes all invisible characters except these: control characters, the blank Braille pattern, the
// null notehead, and the marks around interlinear notes.
bool IsUnseen(UChar32 code) {
  return u_charType(code) == U_CONTROL_CHAR || code == 0x2800 || code == 0x1D159 ||
         (code >= 0xFFF9 && code <= 0xFFFB);
}

// Whether this text, written in brackets, is markup for labels.
bool SteersLabel(std::string_view code) {
  constexpr std::string_view words[] = {"-", "b", "/b", "i", "/i", "/url"};
  const bool isColor =
      (code.size() == 6 || code.size() == 8) && code.find_first_not_of("0123456789abcdef") == code.npos;
  return isColor || code.starts_with("url=") || std::ranges::find(words, code) != std::end(words);
}

std::string Hexadecimal(std::span<const uint8_t> bytes) {
  std::string text;
  for (const uint8_t byte : bytes) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

}  // namespace

std::string WriteJson(const Json::Value& value) {
  return Json::Writer::Write(value, false);
}

std::string Printable(std::string_view text, size_t longest) {
  std::string line(text.substr(0, longest));
  std::ranges::replace_if(
      line, [](uint8_t c) { return c < 0x20 || c > 0x7E; }, '?');
  return line;
}

std::string Folded(std::string_view text) {
  std::string folded, seen;
  icu::StringByteSink<std::string> sink(&folded);
  UErrorCode error = U_ZERO_ERROR;
  const icu::Normalizer2* letters = icu::Normalizer2::getNFKCCasefoldInstance(error);
  letters->normalizeUTF8(0, {text.data(), static_cast<int32_t>(text.size())}, sink, nullptr, error);
  const auto length = static_cast<int32_t>(folded.size());
  for (int32_t begin = 0, end = 0; begin < length; begin = end) {
    UChar32 code = 0;
    U8_NEXT_OR_FFFD(reinterpret_cast<const uint8_t*>(folded.data()), end, length, code);
    if (!IsUnseen(code)) seen.append(folded, begin, end - begin);
  }
  return seen;
}

bool IsBlank(std::string_view text) {
  std::string seen;
  for (const char letter : Folded(text)) {  // removes markup, and also markup that this creates
    seen += letter;
    const size_t begin = letter == ']' ? seen.rfind('[') : seen.npos;
    if (begin != seen.npos && SteersLabel(std::string_view(seen).substr(begin + 1, seen.size() - begin - 2)))
      seen.resize(begin);
  }
  return Json::Trim(seen).empty();
}

std::string Sha256(std::string_view bytes) {
  uint8_t digest[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size(), digest);
  return Hexadecimal(digest);
}

std::string RandomText() {
  uint8_t bytes[16];
  if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("There are no random bytes to be had");
  return Hexadecimal(bytes);
}

int64_t UnixTime() {
  return switchedOnAt + SinceItWasSwitchedOn();
}

void SetUnixTime(int64_t now) {
  switchedOnAt = now - SinceItWasSwitchedOn();
}
