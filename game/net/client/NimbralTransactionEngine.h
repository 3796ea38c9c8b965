#pragma once

#include <deque>

#include "game/net/client/NimbralEndpoint.h"
#include "game/net/client/NimbralIdentity.h"
#include "game/net/client/NimbralTransaction.h"

struct NimbralHeaders {
  static constexpr std::string_view AuthUserKey = "auth-user-key";
  static constexpr std::string_view AuthToken = "auth-token";
  static constexpr std::string_view DeviceId = "device-id";
  static constexpr std::string_view X_Vantor_TransactionId = "x-vantor-transaction-id";
  static constexpr std::string_view X_Vantor_CASToken = "x-vantor-cas-token";
  static constexpr std::string_view X_Vantor_GameID = "x-vantor-game-id";
  static constexpr std::string_view X_Vantor_Locale = "x-vantor-locale";  // part of every body
  static constexpr std::string_view X_Vantor_AnaylticsID = "x-vantor-analytics-id";
};

struct NimbralAuthTypes {
  static constexpr std::string_view Anonymous = "anonymous";
  static constexpr std::string_view GameCenter = "gameCenter";
  static constexpr std::string_view GooglePlay = "googlePlay";
};
enum class NimbralAuthType : int32_t { Anonymous = 0, GameCenter = 1, GooglePlay = 2 };

struct NimbralNetConfig {
  std::string gameId;
  float retryTimeout = 15;        // seconds without any data before a request is sent again
  float reachabilityTimeout = 5;  // seconds between two checks of the network
  std::string serverEnvironment;
  std::string envConfigFilePath;
  int32_t maxRunningTransactions = 1;  // ignored: the engine runs one at a time
  int32_t maxRetires = 5;
  bool useStatTracking = false;
  Json::Value transactionConstants;  // an object; part of every body
};

// The result of one transaction, for the developers' tools.
struct NimbralTransactionStat {
  std::string id;
  NimbralHost host;
  std::string controller, action;
  int64_t startTime, endTime;  // UTC milliseconds
  int64_t bytesSent, bytesReceived;
  NimbralHTTPCode httpResponseCode, transactionResponseCode;
  NimbralResponseCode responseCode;
  int32_t numTimeouts, numRetries;
  std::string error;
  NimbralTransactionResult result;
  std::vector<std::pair<std::string, std::string>> requestHeaderes, responseHeaders;
  std::string requestData, responseData;  // as indented JSON
};

// Sends all requests to the services, one at a time, in the order in which they were queued. Each calls one
// of its two callbacks, one frame after its reply is complete. If there is no reply, the request fails but is
// kept, while the others go on. RetryLastTransaction sends it again, and then it calls back a second time.
class NimbralTransactionEngine : public Tracked {
 public:
  using OnSuccess = Action<Json::Value>;                 // the whole reply
  using OnError = Action<NimbralHTTPCode, Json::Value>;  // the JSON is null if there was no reply

  NimbralTransactionEngine(Ref<NimbralEventManager> events, Ref<NimbralEndpoint> endpoint)
      : _eventManager(std::move(events)), _endpoint(std::move(endpoint)) {}

  void Start(const NimbralNetConfig& config);
  void Update(float dt);
  void Teardown();  // no callbacks run after this

  void SendTransaction(const std::string& controller, const std::string& action, const Json::Value& data,
                       OnSuccess onSuccess, OnError onError);
  void SendRequest(std::string_view service, const std::string& path, const Json::Value& data,
                   OnSuccess onSuccess, OnError onError);
  void SendTransactionRequest(std::string_view service, const std::string& path,
                              const std::string& controller, const std::string& action,
                              const Json::Value& data, OnSuccess onSuccess, OnError onError);
  void Auth(NimbralAuthType type, std::string uuid, const std::string& socialPlatformId, OnSuccess onSuccess,
            OnError onError);
  // Sends all requests without a reply again. They keep their ids, so the server does not do anything twice.
  void RetryLastTransaction();

  void SetConstantHeader(std::string_view name, std::string value);
  void SetDynamicHeader(std::string_view name, std::function<std::string()> value);

  NimbralIdentity& Identity() { return _identity; }
  bool IsAuthenticated() const { return !_identity.AuthToken.empty() && !_identity.AccountId.empty(); }

  int32_t PendingRequestCount() const { return static_cast<int32_t>(_pendingRequests.size()); }
  int32_t InProgressCount() const { return _running ? 1 : 0; }
  const std::deque<NimbralTransactionRequest>& PendingRequests() const { return _pendingRequests; }
  NimbralTransaction* InProgress() const { return _running.get(); }
  const std::vector<NimbralTransactionStat>& Stats() const { return _stats; }
  void TrackStats() { _config.useStatTracking = true; }  // for all requests that end from now on

 private:
  void Queue(std::string_view service, const std::string& path, const Json::Value& data,
             NimbralTransactionRequest request);
  void StartNext();
  void Deliver(const NimbralTransaction& transaction);

  NimbralNetConfig _config;
  NimbralIdentity _identity;
  const Ref<NimbralEventManager> _eventManager;
  const Ref<NimbralEndpoint> _endpoint;
  Json::OrderedMap<std::string> _constantHeaders;
  Json::OrderedMap<std::function<std::string()>> _dynamicHeaders;  // read for each request
  std::deque<NimbralTransactionRequest> _pendingRequests;
  std::unique_ptr<NimbralTransaction> _running;
  std::vector<NimbralTransactionRequest> _erroredRequests;
  std::vector<NimbralTransactionStat> _stats;
};
