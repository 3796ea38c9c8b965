#include "game/net/client/NimbralTransaction.h"

#include <atomic>

#include "engine/base/Clock.h"
#include "json/Base64.h"
#include "json/Parser.h"
#include "json/Text.h"
#include "json/Writer.h"

std::string TextOf(NimbralHTTPCode code) {
  const std::string_view name = Json::NameOf(code);
  return name.empty() ? std::to_string(static_cast<int32_t>(code)) : std::string(name);
}

std::string NimbralTransactionRequest::GenerateTransactionID() {
  constexpr int64_t ticksOf1970 = 621355968000000000;  // in units of 100 nanoseconds, since the year 1
  static std::atomic<int64_t> lastId = ticksOf1970 + Clock::UtcMilliseconds() * 10000;
  const int64_t id = ++lastId;
  char bytes[8];
  for (int i = 0; i < 8; ++i) bytes[i] = static_cast<char>(id >> (8 * i));
  return Json::ToBase64({bytes, 8});
}

NimbralTransaction::NimbralTransaction(NimbralTransactionRequest request,
                                       const NimbralTransactionConfig& config,
                                       Ref<NimbralEventManager> events)
    : Request(std::move(request)), _config(config), _eventManager(std::move(events)) {}

void NimbralTransaction::Update(float dt) {
  if (_state == NimbralTransactionState::Idle) {
    _state = NimbralTransactionState::InProgress;
    _startTime = Clock::UtcMilliseconds();
    return Send();
  }
  if (_state != NimbralTransactionState::InProgress) return;

  const int64_t up = BytesUploaded(), down = BytesDownloaded();
  if (up != _lastBytesUploaded || down != _lastBytesDownloaded) _timeInProgress = 0;
  _lastBytesUploaded = up;
  _lastBytesDownloaded = down;
  _timeInProgress += dt;

  if (_webRequest->IsDone()) return OnTransactionFinished();
  if (_timeInProgress > _config.timeout) OnTimeout();
}

void NimbralTransaction::Send() {
  _webRequest = NimbralWebRequestFactory::Create(_config.webRequestType, Request.host);
  _webRequest->SetMethod(NimbralHTTPMethods::Post);
  _webRequest->SetTimeout(_config.timeout);
  for (const auto& [name, value] : Request.headers) _webRequest->SetRequestHeader(name, value);
  _webRequest->Send(Json::Writer::Write(Request.data, false));
}

void NimbralTransaction::OnTimeout() {
  _timeInProgress -= _config.timeout;
  const bool isFirst = ++_numTimeouts == 1;
  _webRequest->Abort();
  if (_numRetries == _config.maxRetires) return OnTransactionFinished();
  ++_numRetries;
  Send();
  if (isFirst && _eventManager)
    _eventManager->TriggerEvent(NimbralEvent(NimbralEvents::PoorNetworkConnection, Request.id));
}

void NimbralTransaction::Abort() {
  if (_state == NimbralTransactionState::Finished) return;
  if (!_webRequest) Send();
  _webRequest->Abort();
  OnTransactionFinished();
}

void NimbralTransaction::OnTransactionFinished() {
  _endTime = Clock::UtcMilliseconds();
  Response.httpResponseCode = static_cast<NimbralHTTPCode>(_webRequest->ResponseCode());
  Response.headers = _webRequest->ResponseHeaders();
  Response.error = _webRequest->Error();
  ReadReply(_webRequest->ResponseData());

  _state = NimbralTransactionState::Finished;
  if (_webRequest->IsError())
    _result = NimbralTransactionResult::Errored;
  else if (Response.transactionResponseCode == NimbralHTTPCode::OK)
    _result = NimbralTransactionResult::Success;
  else
    _result = NimbralTransactionResult::Failed;
}

void NimbralTransaction::ReadReply(const std::optional<std::string>& body) {
  Response.transactionResponseCode = NimbralHTTPCode::BAD_REQUEST;
  Response.responseCode = NimbralResponseCode::ERROR_BAD_REQUEST;
  if (!body) return;
  try {
    Response.result = Json::Parser::Parse(Json::RepairUtf8(*body));
  } catch (const Json::ParseException&) {
    return;
  }
  const Json::Value code = Response.result["code"], reason = Response.result["ir_code"];
  Response.transactionResponseCode =
      code.IsNumber() ? static_cast<NimbralHTTPCode>(code.AsInt()) : Response.httpResponseCode;
  Response.responseCode =
      reason.IsNumber() ? static_cast<NimbralResponseCode>(reason.AsInt()) : NimbralResponseCode::OK;
}
