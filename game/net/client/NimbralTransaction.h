#pragma once

#include "engine/base/Action.h"
#include "game/net/client/NimbralCodes.h"
#include "game/net/client/NimbralEventManager.h"
#include "game/net/client/NimbralWebRequest.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

struct NimbralTransactionRequest {
  NimbralTransactionRequest() : id(GenerateTransactionID()) {}

  std::string id;
  NimbralHost host;
  std::string controller, action;  // both empty if it does not go to the game server
  Json::Value data;                // complete, exactly as it is sent
  Json::OrderedMap<std::string> headers;

  bool isAuthentication = false;
  Action<Json::Value> onSuccess;
  Action<NimbralHTTPCode, Json::Value> onError;

  // Unique within a run. Can be called from any thread.
  static std::string GenerateTransactionID();
};

struct NimbralTransactionResponse {
  Json::Value result;  // the whole reply
  std::vector<std::pair<std::string, std::string>> headers;
  std::string error;  // from the transport
  NimbralHTTPCode httpResponseCode = NimbralHTTPCode::UNKNOWN;
  NimbralHTTPCode transactionResponseCode = NimbralHTTPCode::UNKNOWN;  // decides whether it was a success
  NimbralResponseCode responseCode = NimbralResponseCode::UNKNOWN;
};

JSON_ENUM(NimbralTransactionState, Idle, InProgress, Retry, Finished);
JSON_ENUM(NimbralTransactionResult, Unknown, Success, Failed, Errored);

struct NimbralTransactionConfig {
  NimbralWebRequestType webRequestType = NimbralWebRequestType::EngineWebRequest;
  int32_t maxRetires = 0;
  float timeout = 0;  // seconds without any data in either direction
};

// A request under way. If no data moves for too long, it sends the same request with the same id again, until
// there are no retries left.
class NimbralTransaction {
 public:
  NimbralTransaction(NimbralTransactionRequest request, const NimbralTransactionConfig& config,
                     Ref<NimbralEventManager> events);

  void Update(float dt);
  void Abort();

  const std::string& ID() const { return Request.id; }
  const NimbralHost& Host() const { return Request.host; }
  bool IsDone() const { return _state == NimbralTransactionState::Finished; }
  NimbralTransactionResult Result() const { return _result; }
  int32_t NumRetries() const { return _numRetries; }
  int32_t NumTimeouts() const { return _numTimeouts; }
  int64_t StartTime() const { return _startTime; }  // UTC milliseconds
  int64_t EndTime() const { return _endTime; }
  float Progress() const { return _webRequest ? _webRequest->Progress() : 0; }
  int64_t BytesUploaded() const { return _webRequest ? _webRequest->BytesUploaded() : 0; }
  int64_t BytesDownloaded() const { return _webRequest ? _webRequest->BytesDownloaded() : 0; }

  NimbralTransactionRequest Request;
  NimbralTransactionResponse Response;

 private:
  void Send();
  void OnTimeout();
  void OnTransactionFinished();
  void ReadReply(const std::optional<std::string>& body);

  const NimbralTransactionConfig _config;
  const Ref<NimbralEventManager> _eventManager;
  std::unique_ptr<INimbralWebRequest> _webRequest;
  NimbralTransactionState _state = NimbralTransactionState::Idle;
  NimbralTransactionResult _result = NimbralTransactionResult::Unknown;
  int64_t _startTime = 0, _endTime = 0;
  int32_t _numRetries = 0, _numTimeouts = 0;
  float _timeInProgress = 0;  // seconds since the last data
  int64_t _lastBytesUploaded = 0, _lastBytesDownloaded = 0;
};
