#pragma once

#include <chrono>

#include "engine/base/HandlerList.h"
#include "game/cellar/EventManager.h"
#include "game/net/client/NimbralNet.h"
#include "game/net/session/SocialAuth.h"

class BaseApp;

// The game's connection to its server: transactions, the login, the server's time, and what happens if the
// account is in use elsewhere.
class NetworkManager : public Tracked, public INimbralEventHandler {
 public:
  static constexpr EventName<> ServerTimeDeltaChanged{"ServerTimeDeltaChanged"};
  static constexpr EventName<int32_t> EventNetworkBlockingConnectionsChanged{
      "NetworkBlockingConnectionsChanged"};
  static constexpr EventName<> PoorNetworkConditionEventName{"PoorNetworkConditionEventName"};

  using OnSuccess = Action<NimbralHTTPCode, const std::string&, Json::Value>;  // code, "", the whole reply
  using OnFailure = Action<NimbralHTTPCode, const std::string&>;  // code, and the reply as JSON text

  void Setup(BaseApp& app);
  void Teardown();
  void Update();

  // --- calls. A blocking one shows the busy indicator while it runs. If the connection is lost, a call fails
  // with UNKNOWN but is kept. If the player tries again, it calls back once more, perhaps with a success.
  bool SendTransaction(const std::string& controller, const std::string& action, const Json::Value& data,
                       OnSuccess success, OnFailure failure, bool blocking);
  bool SendRequest(std::string_view service, const std::string& path, const Json::Value& data,
                   OnSuccess success, OnFailure failure, bool blocking);
  void PurgeBlockingTransactions();  // stops waiting for them; their callbacks still run
  void RetryLostTransactions();      // all that lost their connection; blocking ones block again
  int32_t BlockingConnectionCount() const { return static_cast<int32_t>(_activeBlockingConnections.size()); }
  int32_t ActiveConnectionCount() const { return Engine().InProgressCount(); }

  // --- the server's time, in Unix seconds
  int64_t CurrentServerTimeUtc() const;
  void SetServerTimeDelta(int64_t newTimeDelta);
  using Time = std::chrono::sys_time<std::chrono::milliseconds>;
  static int64_t ToUnixTime(Time time) { return time.time_since_epoch().count() / 1000; }  // cut toward zero
  static Time FromUnixTime(int64_t time) { return Time(std::chrono::seconds(time)); }

  // --- state
  bool IsLoggedIn() const { return Engine().IsAuthenticated(); }
  bool IsNetworkReachable() const;
  const std::string& AccountID() const { return Engine().Identity().AccountId; }
  void SetAccountID(std::string id) { Engine().Identity().AccountId = std::move(id); }
  void SetServerEnv(const std::string& name);
  static bool IsInAccountConflict() { return _isInAccountConflict; }

  // --- simulated replies and delays, for the developers' tools
  bool OfflineMode() const { return _offlineMode; }
  void SetOfflineMode(bool offline) { _offlineMode = offline; }
  int32_t SlowConnectionMs() const { return _slowConnectionMs; }
  void SetSlowConnectionMs(int32_t delay) { _slowConnectionMs = std::max(delay, 0); }
  int32_t FailConnectionPercent() const { return _failConnectionPercent; }
  void SetFailConnectionPercent(int32_t percent) { _failConnectionPercent = std::clamp(percent, 0, 100); }

  // --- callbacks
  using GenericNetworkError = Action<NimbralHTTPCode, const std::string&>;  // every failed login
  using ReachabilityChangedCallback = Action<bool>;                         // whether connected
  using MultiDeviceAccountConflictCallback = Action<Json::Value>;           // the other account and this one
  using SimultaneousAccountAccessCallback = Action<Json::Value>;            // the "result" of the reply
  using AccountIdChangeCallback = Action<>;  // the account has changed while the game runs

  void AddGenericErrorCallback(const GenericNetworkError& handler);
  void RemoveGenericErrorCallback(const GenericNetworkError& handler);
  void AddReachabilityChangedCallback(const ReachabilityChangedCallback& handler);
  void RemoveReachabilityChangedCallback(const ReachabilityChangedCallback& handler);
  void AddMultiDeviceAccountConflictCallback(const MultiDeviceAccountConflictCallback& handler);
  void RemoveMultiDeviceAccountConflictCallback(const MultiDeviceAccountConflictCallback& handler);
  void AddSimultaneousAccountAccessCallback(const SimultaneousAccountAccessCallback& handler);
  void RemoveSimultaneousAccountAccessCallback(const SimultaneousAccountAccessCallback& handler);
  void AddAccountIdChangeCallback(const AccountIdChangeCallback& handler);
  void RemoveAccountIdChangeCallback(const AccountIdChangeCallback& handler);

  void HandleMultiDeviceAccountConflict(const Json::Value& response);
  void HandleSimultaneousAccountAccess(const Json::Value& response);
  void HandleReachabilityChange(bool connected);
  bool HandleNimbralEvent(const NimbralEvent& event) override;

  // --- login with the device's own account. An error text means that it failed.
  void Login(OnSuccess callback);
  void CheckForAccountIdChange();

  // --- sign-in with the games platform
  SocialAuth& Social() { return _social; }

 private:
  friend class SocialAuth;
  // A call under way: its callbacks, and whether the player has to wait for it.
  struct Call {
    OnSuccess success;
    OnFailure failure;
    std::optional<int64_t> blockingId;
    const char* name;  // in the log
  };
  struct Delayed {
    double at;
    Action<> answer;
  };

  // Removes personal data before it is logged. The id of a device or of a platform's user is enough to log
  // in, and with a token, somebody else could play for the player.
  static std::string Masked(const std::string& id);
  static Json::Value WithoutSecrets(const Json::Value& value);

  NimbralTransactionEngine& Engine() const { return _inet->TransactionEngine(); }
  Call Begin(const char* name, OnSuccess success, OnFailure failure, bool blocking);
  NimbralTransactionEngine::OnSuccess SuccessOf(const Call& call);
  NimbralTransactionEngine::OnError ErrorOf(const Call& call);
  void End(const Call& call);
  void Succeed(const Call& call, NimbralHTTPCode code, const Json::Value& reply);
  void Fail(const Call& call, NimbralHTTPCode code, const std::optional<Json::Value>& reply);
  void HandleAccountError(NimbralHTTPCode code, const Json::Value& reply);
  void TakeOverConflictAccount(const Json::Value& accountB, const Json::Value& reply, Action<> then = {});
  void SimulateConnection(const Call& call);
  void RaiseBlockingConnections();

  Ref<BaseApp> _app;
  Ref<NimbralNet> _inet;
  Ref<EventManager> _events;
  int64_t _serverTimeDelta = 0;
  int64_t _nextTransactionUID = 0;
  std::vector<int64_t> _activeBlockingConnections, _lostBlockingConnections;
  static inline bool _isInAccountConflict = false;

  HandlerList<NimbralHTTPCode, const std::string&> _genericErrors;
  HandlerList<bool> _reachabilityCallbacks;
  HandlerList<Json::Value> _multiDeviceConflictCallbacks;
  HandlerList<Json::Value> _simultaneousAccountAccessCallbacks;
  HandlerList<> _accountIdChangeCallbacks;

  bool _offlineMode = false;
  int32_t _slowConnectionMs = 0;
  int32_t _failConnectionPercent = 0;
  std::vector<Delayed> _delayed;

  std::string _currentAccountId;  // the first one in this run
  SocialAuth _social{*this};
};
