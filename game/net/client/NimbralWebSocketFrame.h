#pragma once

#include "json/Enum.h"

JSON_ENUM(NimbralWebSocketFrameOpCode, Continuation, Text, Binary, ReservedNonControl0, ReservedNonControl1,
          ReservedNonControl2, ReservedNonControl3, ReservedNonControl4, ConnectionClose, Ping, Pong,
          ReservedControl0, ReservedControl1, ReservedControl2, ReservedControl3, ReservedControl4);

JSON_ENUM(NimbralWebSocketCloseStatus, Normal = 1000, Away, ProtocolError, UnsupportedData, Undefined,
          NoStatus, Abnormal, InvalidData, PolicyViolation, TooBig, MandatoryExtension, ServerError,
          TlsHandshakeFailure = 1015);

// One frame of RFC 6455, as it is sent or received. Frames from the client are masked.
class NimbralWebSocketFrame {
 public:
  static constexpr size_t MaxPayloadLength = 16 << 20;

  bool fin = true;
  bool rsv1 = false, rsv2 = false, rsv3 = false;  // for extensions, which we do not use
  NimbralWebSocketFrameOpCode opCode = NimbralWebSocketFrameOpCode::Text;
  std::string maskKey;  // four bytes; empty for an unmasked frame
  std::string data;     // never masked

  static NimbralWebSocketFrame Create(NimbralWebSocketFrameOpCode opCode, std::string_view data,
                                      bool fin = true);
  static NimbralWebSocketFrame CreateText(std::string_view text, bool fin = true);
  static NimbralWebSocketFrame CreateBinary(std::string_view data, bool fin = true);
  static NimbralWebSocketFrame CreatePing(std::string_view data);
  static NimbralWebSocketFrame CreatePong(std::string_view data);
  // With NoStatus, the frame is empty, and `reason` is ignored.
  static NimbralWebSocketFrame CreateClose(NimbralWebSocketCloseStatus code, std::string_view reason);

  // Removes the first frame from `received`. Empty if the frame is incomplete. Throws std::length_error if it
  // is longer than MaxPayloadLength.
  static std::optional<NimbralWebSocketFrame> CreateFromResponseData(std::string_view& received);

  std::string GetBytes() const;
  std::string ToString() const;  // for diagnostics
};
