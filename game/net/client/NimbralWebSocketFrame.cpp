#include "game/net/client/NimbralWebSocketFrame.h"

#include "engine/base/Crypto.h"
#include "json/Base64.h"

namespace {

constexpr uint8_t finBit = 0x80, reservedBits = 0x70, maskBit = 0x80;
constexpr uint8_t shortPayloadLength = 126, longPayloadLength = 127;

void Mask(std::string& data, std::string_view key) {
  for (size_t i = 0; i < data.size(); ++i) data[i] ^= key[i % 4];
}

std::string BigEndian(uint64_t number, int bytes) {
  std::string text;
  while (bytes-- > 0) text += static_cast<char>(number >> (8 * bytes));
  return text;
}

}  // namespace

NimbralWebSocketFrame NimbralWebSocketFrame::Create(NimbralWebSocketFrameOpCode opCode,
                                                    std::string_view data) {
  NimbralWebSocketFrame frame;
  frame.mask = true;
  frame.opCode = opCode;
  frame.data = data;
  return frame;
}

NimbralWebSocketFrame NimbralWebSocketFrame::CreateClose(NimbralWebSocketCloseStatus code,
                                                         std::string_view reason) {
  std::string payload;
  if (code != NimbralWebSocketCloseStatus::NoStatus)
    payload = BigEndian(static_cast<uint64_t>(code), 2) + std::string(reason);
  return Create(NimbralWebSocketFrameOpCode::ConnectionClose, payload);
}

std::optional<NimbralWebSocketFrame> NimbralWebSocketFrame::TakeFrom(std::string& received) {
  const auto byte = [&received](size_t i) { return static_cast<uint8_t>(received[i]); };
  if (received.size() < 2) return std::nullopt;
  NimbralWebSocketFrame frame;
  frame.fin = byte(0) & finBit;
  frame.reserved = byte(0) & reservedBits;
  frame.opCode = static_cast<NimbralWebSocketFrameOpCode>(byte(0) & 0x0F);
  frame.mask = byte(1) & maskBit;

  uint64_t length = byte(1) & 0x7F;
  const size_t lengthBytes = length == longPayloadLength ? 8 : length == shortPayloadLength ? 2 : 0;
  const size_t start = 2 + lengthBytes + (frame.mask ? 4 : 0);
  if (received.size() < start) return std::nullopt;
  if (lengthBytes > 0) length = 0;
  for (size_t i = 0; i < lengthBytes; ++i) length = length << 8 | byte(2 + i);
  if (length > MaxPayloadLength) throw std::length_error("a frame of " + std::to_string(length) + " bytes");
  if (received.size() < start + length) return std::nullopt;

  frame.data = received.substr(start, length);
  if (frame.mask) Mask(frame.data, std::string_view(received).substr(start - 4, 4));
  received.erase(0, start + length);
  return frame;
}

std::string NimbralWebSocketFrame::GetBytes() const {
  std::string bytes;
  bytes += static_cast<char>((fin ? finBit : 0) | static_cast<uint8_t>(opCode));
  const auto lengthByte = [this](uint64_t length) {
    return static_cast<char>((mask ? maskBit : 0) | length);
  };
  if (data.size() < shortPayloadLength)
    bytes += lengthByte(data.size());
  else if (data.size() <= 0xFFFF)
    bytes += lengthByte(shortPayloadLength) + BigEndian(data.size(), 2);
  else
    bytes += lengthByte(longPayloadLength) + BigEndian(data.size(), 8);
  if (!mask) return bytes + data;

  const std::string key = Crypto::RandomBytes(4);
  std::string masked = data;
  Mask(masked, key);
  return bytes + key + masked;
}

std::string NimbralWebSocketFrame::ToString() const {
  const bool isText = opCode == NimbralWebSocketFrameOpCode::Text;
  return std::string("Fin:  ") + (fin ? "True" : "False") + "\nOp:   " + std::string(Json::NameOf(opCode)) +
         "\nMask: " + (mask ? "True" : "False") + "\nLen:  " + std::to_string(data.size()) +
         "\nData: " + (isText ? data : Json::ToBase64(data)) + "\n";
}
