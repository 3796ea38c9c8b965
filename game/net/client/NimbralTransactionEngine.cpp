#include "game/net/client/NimbralTransactionEngine.h"

#include "json/Merger.h"
#include "json/Writer.h"

namespace {

NimbralTransactionStat CreateStatFromTransaction(const NimbralTransaction& transaction) {
  const NimbralTransactionRequest& request = transaction.Request;
  const NimbralTransactionResponse& response = transaction.Response;
  return {.id = request.id,
          .host = request.host,
          .controller = request.controller,
          .action = request.action,
          .startTime = transaction.StartTime(),
          .endTime = transaction.EndTime(),
          .bytesSent = transaction.BytesUploaded(),
          .bytesReceived = transaction.BytesDownloaded(),
          .httpResponseCode = response.httpResponseCode,
          .transactionResponseCode = response.transactionResponseCode,
          .responseCode = response.responseCode,
          .numTimeouts = transaction.NumTimeouts(),
          .numRetries = transaction.NumRetries(),
          .error = response.error,
          .result = transaction.Result(),
          .requestHeaderes = {request.headers.begin(), request.headers.end()},
          .responseHeaders = response.headers,
          .requestData = Json::Writer::Write(request.data),
          .responseData = Json::Writer::Write(response.result)};
}

}  // namespace

void NimbralTransactionEngine::Start(const NimbralNetConfig& config) {
  _config = config;
  _identity.GameId = config.gameId;
  _constantHeaders.clear();
  SetConstantHeader(NimbralHeaders::X_Vantor_GameID, _identity.GameId);
  _dynamicHeaders.clear();
  SetDynamicHeader(NimbralHeaders::AuthUserKey, [this] { return _identity.AccountId; });
  SetDynamicHeader(NimbralHeaders::AuthToken, [this] { return _identity.AuthToken; });
  SetDynamicHeader(NimbralHeaders::DeviceId, [this] { return _identity.InitialUUID; });
  SetDynamicHeader(NimbralHeaders::X_Vantor_CASToken, [this] { return _identity.CasToken; });
  SetDynamicHeader(NimbralHeaders::X_Vantor_AnaylticsID, [this] { return _identity.AnalyticsID; });
}

void NimbralTransactionEngine::Teardown() {
  _pendingRequests.clear();
  _erroredRequests.clear();
  _running.reset();
}

void NimbralTransactionEngine::SetConstantHeader(std::string_view name, std::string value) {
  _constantHeaders[name] = std::move(value);
}

void NimbralTransactionEngine::SetDynamicHeader(std::string_view name, std::function<std::string()> value) {
  _dynamicHeaders[name] = std::move(value);
}

void NimbralTransactionEngine::SendTransaction(const std::string& controller, const std::string& action,
                                               const Json::Value& data, OnSuccess onSuccess,
                                               OnError onError) {
  SendTransactionRequest(NimbralServices::Transaction, std::string(NimbralServices::TransactionPath),
                         controller, action, data, std::move(onSuccess), std::move(onError));
}

void NimbralTransactionEngine::SendRequest(std::string_view service, const std::string& path,
                                           const Json::Value& data, OnSuccess onSuccess, OnError onError) {
  SendTransactionRequest(service, path, "", "", data, std::move(onSuccess), std::move(onError));
}

void NimbralTransactionEngine::SendTransactionRequest(std::string_view service, const std::string& path,
                                                      const std::string& controller,
                                                      const std::string& action, const Json::Value& data,
                                                      OnSuccess onSuccess, OnError onError) {
  NimbralTransactionRequest request;
  request.controller = controller;
  request.action = action;
  request.onSuccess = std::move(onSuccess);
  request.onError = std::move(onError);
  Queue(service, path, data, std::move(request));
}

void NimbralTransactionEngine::Auth(NimbralAuthType type, std::string uuid,
                                    const std::string& socialPlatformId, OnSuccess onSuccess,
                                    OnError onError) {
  const Json::Value body = Json::Value::Object();
  std::string_view typeName = NimbralAuthTypes::Anonymous;
  if (type == NimbralAuthType::GooglePlay) {
    body.SetItem("socialId", socialPlatformId);
    typeName = NimbralAuthTypes::GooglePlay;
  } else if (type == NimbralAuthType::GameCenter) {
    uuid = socialPlatformId + ":" + uuid;
    typeName = NimbralAuthTypes::GameCenter;
  }
  _identity.UUID = uuid;
  body.SetItem("UUID", uuid);
  body.SetItem("type", typeName);

  // This login replaces earlier ones without a reply, because a retry must not send all of them.
  std::erase_if(_erroredRequests, [](const auto& request) { return request.isAuthentication; });
  NimbralTransactionRequest request;
  request.isAuthentication = true;
  request.onSuccess = std::move(onSuccess);
  request.onError = std::move(onError);
  Queue(NimbralServices::Auth, "", body, std::move(request));
}

void NimbralTransactionEngine::Queue(std::string_view service, const std::string& path,
                                     const Json::Value& data, NimbralTransactionRequest request) {
  if (_endpoint) request.host = _endpoint->TryGetServiceHost(service).value_or(NimbralHost());
  request.host.path = path;

  request.data = Json::Factory::Clone(data);
  if (!request.data.IsObject()) request.data = Json::Value::Object();
  if (!_config.transactionConstants.IsNull()) Json::Merger::Merge(request.data, _config.transactionConstants);
  if (!request.controller.empty()) request.data.SetItem("controller", request.controller);
  if (!request.action.empty()) request.data.SetItem("action", request.action);
  _pendingRequests.push_back(std::move(request));
}

void NimbralTransactionEngine::RetryLastTransaction() {
  for (NimbralTransactionRequest& request : std::exchange(_erroredRequests, {}))
    _pendingRequests.push_back(std::move(request));
}

void NimbralTransactionEngine::Update(float dt) {
  if (_running && _running->IsDone()) {
    // Remove it before the callbacks run. If a callback throws, it must not be called again.
    const std::unique_ptr<NimbralTransaction> finished = std::move(_running);
    if (_config.useStatTracking) _stats.push_back(CreateStatFromTransaction(*finished));
    if (finished->Result() == NimbralTransactionResult::Errored)
      _erroredRequests.push_back(finished->Request);
    Deliver(*finished);
  }
  if (!_running && !_pendingRequests.empty()) StartNext();
  if (_running) _running->Update(dt);
}

void NimbralTransactionEngine::StartNext() {
  NimbralTransactionRequest request = std::move(_pendingRequests.front());
  _pendingRequests.pop_front();
  // While the game starts, it may report an error before it knows the server's address.
  if (request.host.url.empty() && !request.controller.empty() && _endpoint) {
    request.host = _endpoint->TryGetServiceHost(NimbralServices::Transaction).value_or(NimbralHost());
    request.host.path = NimbralServices::TransactionPath;
  }
  request.headers.clear();
  request.headers[NimbralHeaders::X_Vantor_TransactionId] = request.id;
  for (const auto& [name, value] : _constantHeaders) request.headers[name] = value;
  for (const auto& [name, read] : _dynamicHeaders) {
    if (std::string value = read(); !value.empty()) request.headers[name] = std::move(value);
  }
  const NimbralTransactionConfig config{.maxRetires = _config.maxRetires, .timeout = _config.retryTimeout};
  _running = std::make_unique<NimbralTransaction>(std::move(request), config, _eventManager);
}

void NimbralTransactionEngine::Deliver(const NimbralTransaction& transaction) {
  const NimbralTransactionRequest& request = transaction.Request;
  const NimbralTransactionResponse& response = transaction.Response;
  const Json::Value reply = response.result;
  const bool succeeded = response.transactionResponseCode == NimbralHTTPCode::OK;

  if (request.isAuthentication && succeeded) {
    const auto take = [&reply](const char* key, std::string& into) {
      if (!reply[key].IsNull()) into = reply[key].Text();
    };
    take("account_id", _identity.AccountId);
    take("token", _identity.AuthToken);
    take("casToken", _identity.CasToken);
  }
  if (!request.isAuthentication) {
    for (const auto& [name, value] : response.headers) {
      if (name == NimbralHeaders::X_Vantor_CASToken) _identity.CasToken = value;
    }
  }
  if (succeeded)
    request.onSuccess(reply);
  else
    request.onError(response.transactionResponseCode, reply);
}
