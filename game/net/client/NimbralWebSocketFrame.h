#pragma once

#include "json/Enum.h"

JSON_ENUM(NimbralWebSocketFrameOpCode, Continuation, Text, Binary, ReservedNonControl0, ReservedNonControl1,
          ReservedNonControl2, ReservedNonControl3, ReservedNonControl4, ConnectionClose, Ping, Pong,
          ReservedControl0, ReservedControl1, ReservedControl2, ReservedControl3, ReservedControl4);

JSON_ENUM(NimbralWebSocketCloseStatus, Normal = 1000, Away, ProtocolError, UnsupportedData, Undefined,
          NoStatus, Abnormal, InvalidData, PolicyViolation, TooBig, MandatoryExtension, ServerError,
          TlsHandshakeFailure = 1015);

// One frame of RFC 6455, as it is sent or received. What the client sends is masked.
class NimbralWebSocketFrame {
 public:
  static constexpr size_t MaxPayloadLength = 16 << 20;

  bool fin = true;
  bool rsv1 = false, rsv2 = false, rsv3 = false;  // no extension of ours uses them
  NimbralWebSocketFrameOpCode opCode = NimbralWebSocketFrameOpCode::Text;
  std::string maskKey;  // four bytes; none for a frame that travels unmasked
  std::string data;     // never masked

  static NimbralWebSocketFrame Create(NimbralWebSocketFrameOpCode opCode, std::string_view data,
                                      bool fin = true);
  static NimbralWebSocketFrame CreateText(std::string_view text, bool fin = true);
  static NimbralWebSocketFrame CreateBinary(std::string_view data, bool fin = true);
  static NimbralWebSocketFrame CreatePing(std::string_view data);
  static NimbralWebSocketFrame CreatePong(std::string_view data);
  // With NoStatus the frame is empty, whatever the reason.
  static NimbralWebSocketFrame CreateClose(NimbralWebSocketCloseStatus code, std::string_view reason);

  // Takes the first frame off the bytes; none while it is not there whole. Throws std::length_error for one
  // that is longer than anybody should send.
  static std::optional<NimbralWebSocketFrame> CreateFromResponseData(std::string_view& received);

  std::string GetBytes() const;
  std::string ToString() const;  // for diagnostics
};
