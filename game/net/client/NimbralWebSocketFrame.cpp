#include "game/net/client/NimbralWebSocketFrame.h"

#include "engine/base/Crypto.h"
#include "json/Base64.h"

namespace {

using Op = NimbralWebSocketFrameOpCode;

constexpr uint8_t finBit = 0x80, rsv1Bit = 0x40, rsv2Bit = 0x20, rsv3Bit = 0x10, maskBit = 0x80;
constexpr uint8_t ShortPayloadLength = 126, LongPayloadLength = 127;
constexpr size_t maskBytes = 4;

// The seven bits in the second byte: the length itself, or a code for the size of the number that follows.
uint8_t LengthField(size_t length) {
  if (length < ShortPayloadLength) return static_cast<uint8_t>(length);
  return length <= 0xFFFF ? ShortPayloadLength : LongPayloadLength;
}

size_t LengthBytes(uint8_t lengthField) {
  return lengthField == LongPayloadLength ? 8 : lengthField == ShortPayloadLength ? 2 : 0;
}

// Masks and unmasks.
std::string Masked(std::string data, std::string_view key) {
  if (key.empty()) return data;
  for (size_t i = 0; i < data.size(); ++i) data[i] ^= key[i % maskBytes];
  return data;
}

std::string BigEndian(uint64_t number, size_t bytes) {
  std::string text;
  while (bytes-- > 0) text += static_cast<char>(number >> (8 * bytes));
  return text;
}

}  // namespace

NimbralWebSocketFrame NimbralWebSocketFrame::Create(Op opCode, std::string_view data, bool fin) {
  return {.fin = fin, .opCode = opCode, .maskKey = Crypto::RandomBytes(maskBytes), .data = std::string(data)};
}

NimbralWebSocketFrame NimbralWebSocketFrame::CreateText(std::string_view text, bool fin) {
  return Create(Op::Text, text, fin);
}
NimbralWebSocketFrame NimbralWebSocketFrame::CreateBinary(std::string_view data, bool fin) {
  return Create(Op::Binary, data, fin);
}
NimbralWebSocketFrame NimbralWebSocketFrame::CreatePing(std::string_view data) {
  return Create(Op::Ping, data);
}
NimbralWebSocketFrame NimbralWebSocketFrame::CreatePong(std::string_view data) {
  return Create(Op::Pong, data);
}

NimbralWebSocketFrame NimbralWebSocketFrame::CreateClose(NimbralWebSocketCloseStatus code,
                                                         std::string_view reason) {
  std::string payload;
  if (code != NimbralWebSocketCloseStatus::NoStatus)
    payload = BigEndian(static_cast<uint64_t>(code), 2) + std::string(reason);
  return Create(Op::ConnectionClose, payload);
}

std::optional<NimbralWebSocketFrame> NimbralWebSocketFrame::CreateFromResponseData(
    std::string_view& received) {
  const auto byte = [&received](size_t i) { return static_cast<uint8_t>(received[i]); };
  if (received.size() < 2) return std::nullopt;
  const uint8_t lengthField = byte(1) & ~maskBit;
  const size_t lengthBytes = LengthBytes(lengthField), keyBytes = byte(1) & maskBit ? maskBytes : 0;
  const size_t start = 2 + lengthBytes + keyBytes;
  if (received.size() < start) return std::nullopt;

  uint64_t length = lengthBytes == 0 ? lengthField : 0;
  for (size_t i = 0; i < lengthBytes; ++i) length = length << 8 | byte(2 + i);
  if (length > MaxPayloadLength) throw std::length_error("a frame of " + std::to_string(length) + " bytes");
  if (received.size() < start + length) return std::nullopt;

  NimbralWebSocketFrame frame;
  frame.fin = byte(0) & finBit;
  frame.rsv1 = byte(0) & rsv1Bit;
  frame.rsv2 = byte(0) & rsv2Bit;
  frame.rsv3 = byte(0) & rsv3Bit;
  frame.opCode = static_cast<Op>(byte(0) & 0x0F);
  frame.maskKey = received.substr(start - keyBytes, keyBytes);
  frame.data = Masked(std::string(received.substr(start, length)), frame.maskKey);
  received.remove_prefix(start + length);
  return frame;
}

std::string NimbralWebSocketFrame::GetBytes() const {
  const uint8_t lengthField = LengthField(data.size());
  std::string head;
  head += static_cast<char>((fin ? finBit : 0) | (rsv1 ? rsv1Bit : 0) | (rsv2 ? rsv2Bit : 0) |
                            (rsv3 ? rsv3Bit : 0) | static_cast<uint8_t>(opCode));
  head += static_cast<char>((maskKey.empty() ? 0 : maskBit) | lengthField);
  return head + BigEndian(data.size(), LengthBytes(lengthField)) + maskKey + Masked(data, maskKey);
}

std::string NimbralWebSocketFrame::ToString() const {
  const auto flag = [](bool set) { return set ? "True" : "False"; };
  const uint8_t lengthField = LengthField(data.size());
  uint32_t key = 0;
  for (size_t i = 0; i < maskKey.size(); ++i) key |= uint32_t{static_cast<uint8_t>(maskKey[i])} << (8 * i);
  const std::pair<const char*, std::string> lines[] = {
      {"Fin:  ", flag(fin)},
      {"Rsv1: ", flag(rsv1)},
      {"Rsv2: ", flag(rsv2)},
      {"Rsv3: ", flag(rsv3)},
      {"Op:   ", std::string(Json::NameOf(opCode))},
      {"Mask: ", flag(!maskKey.empty())},
      {"Len:  ", std::to_string(lengthField)},
      {"ELen: ", std::to_string(LengthBytes(lengthField) > 0 ? data.size() : 0)},
      {"Key:  ", std::to_string(static_cast<int32_t>(key))},
      {"Data: ", opCode == Op::Text ? data : Json::ToBase64(data)},
  };
  std::string text;
  for (const auto& [label, value] : lines) text += label + value + "\n";
  return text;
}
