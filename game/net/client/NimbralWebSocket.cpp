#include "game/net/client/NimbralWebSocket.h"

#include "engine/base/Clock.h"
#include "engine/base/Crypto.h"
#include "json/Base64.h"
#include "json/Text.h"

namespace {

constexpr size_t longestHandshake = 16384;
constexpr size_t longestControlFrame = 125;
constexpr int32_t mostUnreadAnswers = 1000;

std::string NewKey() {
  return Json::ToBase64(Crypto::RandomBytes(16));
}

bool IsMalformedControl(const NimbralWebSocketFrame& frame) {
  using Op = NimbralWebSocketFrameOpCode;
  if (frame.opCode < Op::ConnectionClose) return false;
  const bool hasHalfAStatus = frame.opCode == Op::ConnectionClose && frame.data.size() == 1;
  return !frame.fin || frame.data.size() > longestControlFrame || hasHalfAStatus;
}

}  // namespace

NimbralWebSocket::NimbralWebSocket(NimbralSocketAddressType addressType)
    : _addressType(addressType),
      _socketId(NextSocketID<NimbralWebSocket>(Clock::Milliseconds())),
      _socket(Socket::Protocol::Tcp, FamilyOf(addressType)),
      _webSocketKey(NewKey()) {}

void NimbralWebSocket::Connect(const NimbralHost& host) {
  if (_state != NimbralWebSocketState::None) _webSocketKey = NewKey();  // each key is for one handshake only
  _host = host;
  _received.clear();
  _fragments.reset();
  _state = NimbralWebSocketState::Connecting;
  _socket.Connect(host.url, host.port);
}

void NimbralWebSocket::Update() {
  if (_state == NimbralWebSocketState::None || _state == NimbralWebSocketState::Closed) return;
  _socket.Poll();
  if (_state == NimbralWebSocketState::Connecting && IsConnected()) {
    _state = NimbralWebSocketState::Connected;
    Queue(NimbralWebSocketEventType::Connected);
    SendHandshake();
  }
  _received += _socket.Receive();
  if (_state == NimbralWebSocketState::Connected) ReadHandshake();
  if (_state == NimbralWebSocketState::Open) ReadFrames();
  if (_state == NimbralWebSocketState::Closing) _received.clear();
  if (_socket.Now() == Socket::State::Closed) Disconnect();
}

void NimbralWebSocket::SendHandshake() {
  _socket.Send(
      "GET " + _host.GetPath() + " HTTP/1.1\r\nHost: " + _host.url + ":" + std::to_string(_host.port) +
      "\r\nPragma: no-cache\r\nCache-Control: no-cache\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
      "Origin: *\r\nSec-WebSocket-Key: " +
      _webSocketKey + "\r\nSec-WebSocket-Version: 13\r\n\r\n");
}

void NimbralWebSocket::ReadHandshake() {
  const size_t end = _received.find("\r\n\r\n");
  if (end == _received.npos) {
    if (_received.size() > longestHandshake) Disconnect();
    return;
  }
  constexpr std::string_view name = "\r\nSec-WebSocket-Accept:";
  const std::string_view reply(_received.data(), end);
  std::string accept;
  if (const size_t start = reply.find(name); start != reply.npos) {
    const std::string_view value = reply.substr(start + name.size());
    accept = Json::Trim(value.substr(0, value.find("\r\n")));
  }
  const std::string expected =
      Json::ToBase64(Crypto::Sha1(_webSocketKey + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11"));
  if (accept != expected) return Disconnect();
  _received.erase(0, end + 4);
  _webSocketKey = accept;
  _state = NimbralWebSocketState::Open;
  Queue(NimbralWebSocketEventType::Open);
}

void NimbralWebSocket::ReadFrames() {
  std::string_view rest = _received;
  try {
    while (_state == NimbralWebSocketState::Open) {
      std::optional<NimbralWebSocketFrame> frame = NimbralWebSocketFrame::CreateFromResponseData(rest);
      if (!frame) break;
      if (!frame->rsv1 && !frame->rsv2 && !frame->rsv3) Process(std::move(*frame));
    }
  } catch (const std::length_error&) {
    Fail(NimbralWebSocketCloseStatus::TooBig);
  }
  _received.erase(0, _received.size() - rest.size());
}

void NimbralWebSocket::Process(NimbralWebSocketFrame frame) {
  using Op = NimbralWebSocketFrameOpCode;
  if (IsMalformedControl(frame)) return Fail(NimbralWebSocketCloseStatus::ProtocolError);
  switch (frame.opCode) {
    case Op::Text:
    case Op::Binary:
      return frame.fin ? OnMessage(std::move(frame)) : AddFragment(std::move(frame));
    case Op::Continuation:
      return AddFragment(std::move(frame));
    case Op::ConnectionClose:
      Send(NimbralWebSocketFrame::Create(Op::ConnectionClose, frame.data.substr(0, 2)));
      return Disconnect();
    case Op::Ping:
      return Answer(NimbralWebSocketFrame::CreatePong(frame.data));
    case Op::Pong:
      return Answer(NimbralWebSocketFrame::CreatePing(frame.data));
    default:
      Close(NimbralWebSocketCloseStatus::UnsupportedData);
  }
}

// If a server keeps asking but never reads the answers, they would fill up the memory.
void NimbralWebSocket::Answer(const NimbralWebSocketFrame& frame) {
  if (!_socket.IsSending()) _unreadAnswers = 0;
  if (++_unreadAnswers > mostUnreadAnswers) return Fail(NimbralWebSocketCloseStatus::PolicyViolation);
  Send(frame);
}

void NimbralWebSocket::Fail(NimbralWebSocketCloseStatus code) {
  Close(code);
  Disconnect();
}

// The first fragment defines the type of the message.
void NimbralWebSocket::AddFragment(NimbralWebSocketFrame frame) {
  const bool isLast = frame.fin;
  if (!_fragments) {
    _fragments = std::move(frame);
  } else if (_fragments->data.size() + frame.data.size() > NimbralWebSocketFrame::MaxPayloadLength) {
    throw std::length_error("a message of many fragments");
  } else {
    _fragments->data += frame.data;
  }
  if (isLast) OnMessage(*std::exchange(_fragments, std::nullopt));
}

void NimbralWebSocket::OnMessage(NimbralWebSocketFrame whole) {
  if (whole.opCode == NimbralWebSocketFrameOpCode::Text)
    Queue(NimbralWebSocketEventType::Text, Json::RepairUtf8(whole.data));
  if (whole.opCode == NimbralWebSocketFrameOpCode::Binary)
    Queue(NimbralWebSocketEventType::Binary, std::move(whole.data));
}

void NimbralWebSocket::Send(std::string_view text) {
  Send(NimbralWebSocketFrame::CreateText(text));
}

void NimbralWebSocket::SendBinary(std::string_view data) {
  Send(NimbralWebSocketFrame::CreateBinary(data));
}

void NimbralWebSocket::Send(const NimbralWebSocketFrame& frame) {
  if (IsConnected()) _socket.Send(frame.GetBytes());  // nothing may be sent before the handshake
}

void NimbralWebSocket::Close(NimbralWebSocketCloseStatus code, std::string_view reason) {
  if (!IsConnected()) return Disconnect();
  _state = NimbralWebSocketState::Closing;
  Send(NimbralWebSocketFrame::CreateClose(code, reason));
}

void NimbralWebSocket::Disconnect() {
  if (_state == NimbralWebSocketState::Closed) return;
  _socket.Close();
  _state = NimbralWebSocketState::Closed;
  Queue(NimbralWebSocketEventType::Closed);
}

void NimbralWebSocket::Abandon() {
  if (_state == NimbralWebSocketState::Open) Close(NimbralWebSocketCloseStatus::Normal);
  Disconnect();
  MarkGone();
}

void NimbralWebSocket::Queue(NimbralWebSocketEventType type, std::string data) {
  _events.push_back({_socketId, type, std::move(data)});
}

NimbralWebSocketEvent NimbralWebSocket::NextEvent() {
  NimbralWebSocketEvent event = std::move(_events.back());
  _events.pop_back();
  return event;
}
