#include "game/net/session/NetworkManager.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "game/cellar/LoggingManager.h"
#include "game/shell/BaseApp.h"
#include "json/Writer.h"

namespace {

std::string Name(bool flag) {
  return flag ? "True" : "False";
}

bool IsConnected(NimbralReachability reachability) {
  return reachability != NimbralReachability::NotReachable && reachability != NimbralReachability::Unknown;
}

}  // namespace

std::string NetworkManager::Masked(const std::string& id) {
  return id.empty() ? "" : "***";
}

Json::Value NetworkManager::WithoutSecrets(const Json::Value& value) {
  if (!value.IsArray() && !value.IsObject()) return value;
  const Json::Value copy = value.IsArray() ? Json::Value::Array() : Json::Value::Object();
  if (value.IsArray()) {
    for (const Json::Value item : value.Elements()) copy.Append(WithoutSecrets(item));
    return copy;
  }
  for (const auto& [name, item] : value.Members()) {
    const bool secret = name == "token" || name == "casToken" || name == "account_B_token";
    if (name != "user") copy.SetItem(name, secret ? Json::Value(Masked(item.Text())) : WithoutSecrets(item));
  }
  return copy;
}

// --- setup and teardown

void NetworkManager::Setup(BaseApp& app) {
  _app = &app;
  _inet = &app.GetNimbralNet();
  _events = &app.GetEventManager();
  _inet->EventManager().AddHandler(this, NimbralEvents::PoorNetworkConnection);
  _inet->EventManager().AddHandler(this, NimbralEvents::ReachabilityChanged);
  _isInAccountConflict = false;
}

void NetworkManager::Teardown() {
  _currentAccountId.clear();
  _reachabilityCallbacks.Clear();
  _accountIdChangeCallbacks.Clear();
  _social.Teardown();
  if (_inet) {
    _inet->EventManager().RemoveHandler(this, NimbralEvents::PoorNetworkConnection);
    _inet->EventManager().RemoveHandler(this, NimbralEvents::ReachabilityChanged);
  }
  _app = nullptr;
  _inet = nullptr;
  _events = nullptr;
}

void NetworkManager::Update() {
  const double now = Clock::SinceStart();
  const auto due = std::stable_partition(_delayed.begin(), _delayed.end(),
                                         [now](const Delayed& delayed) { return delayed.at > now; });
  const std::vector<Delayed> answers(due, _delayed.end());
  _delayed.erase(due, _delayed.end());
  for (const Delayed& delayed : answers) delayed.answer();
}

// --- calls

bool NetworkManager::SendTransaction(const std::string& controller, const std::string& action,
                                     const Json::Value& data, OnSuccess success, OnFailure failure,
                                     bool blocking) {
  LoggingManager::Log("NetworkManager: Sending Transaction. Controller: " + controller +
                      " Action: " + action);
  const Call call = Begin("Transaction", std::move(success), std::move(failure), blocking);
  if (_offlineMode) {
    SimulateConnection(call);
    return true;
  }
  Engine().SendTransaction(controller, action, data, SuccessOf(call), ErrorOf(call));
  return true;
}

bool NetworkManager::SendRequest(std::string_view service, const std::string& path, const Json::Value& data,
                                 OnSuccess success, OnFailure failure, bool blocking) {
  LoggingManager::Log("NetworkManager: Sending request. Service: " + std::string(service) + " Path: " + path);
  const Call call = Begin("Request", std::move(success), std::move(failure), blocking);
  if (_offlineMode) {
    SimulateConnection(call);
    return true;
  }
  Engine().SendRequest(service, path, data, SuccessOf(call), ErrorOf(call));
  return true;
}

NetworkManager::Call NetworkManager::Begin(const char* name, OnSuccess success, OnFailure failure,
                                           bool blocking) {
  const int64_t id = _nextTransactionUID++;
  if (!blocking) return {std::move(success), std::move(failure), std::nullopt, name};
  _activeBlockingConnections.push_back(id);
  RaiseBlockingConnections();
  return {std::move(success), std::move(failure), id, name};
}

NimbralTransactionEngine::OnSuccess NetworkManager::SuccessOf(const Call& call) {
  return {this, [this, call](const Json::Value& reply) { Succeed(call, NimbralHTTPCode::OK, reply); }};
}

NimbralTransactionEngine::OnError NetworkManager::ErrorOf(const Call& call) {
  return {this, [this, call](NimbralHTTPCode code, const Json::Value& reply) {
            HandleAccountError(code, reply);
            if (code == NimbralHTTPCode::UNKNOWN && call.blockingId)
              _lostBlockingConnections.push_back(*call.blockingId);
            Fail(call, code, reply);
          }};
}

void NetworkManager::End(const Call& call) {
  if (call.blockingId && std::erase(_activeBlockingConnections, *call.blockingId) > 0)
    RaiseBlockingConnections();
}

void NetworkManager::Succeed(const Call& call, NimbralHTTPCode code, const Json::Value& reply) {
  const int64_t serverTime = reply["serverNow"].AsLong();
  if (serverTime > 0) SetServerTimeDelta(serverTime - Clock::UtcSeconds());
  End(call);
  call.success(code, "", reply);
}

// A simulated failure has no reply at all, not even a null value.
void NetworkManager::Fail(const Call& call, NimbralHTTPCode code, const std::optional<Json::Value>& reply) {
  const std::string logged = reply ? Json::Writer::Write(WithoutSecrets(*reply), false) : "";
  LoggingManager::LogWarning("NetworkManager: Send " + std::string(call.name) +
                             " Fail. StatusCode: " + TextOf(code) + " Error: " + logged);
  End(call);
  call.failure(code, reply ? Json::Writer::Write(*reply, false) : "");
}

void NetworkManager::PurgeBlockingTransactions() {
  _activeBlockingConnections.clear();
  _lostBlockingConnections.clear();
  RaiseBlockingConnections();
}

void NetworkManager::RetryLostTransactions() {
  _activeBlockingConnections = std::exchange(_lostBlockingConnections, {});
  RaiseBlockingConnections();
  Engine().RetryLastTransaction();
}

void NetworkManager::RaiseBlockingConnections() {
  if (_events) _events->TriggerEvent(EventNetworkBlockingConnectionsChanged, BlockingConnectionCount());
}

void NetworkManager::SimulateConnection(const Call& call) {
  const bool fails = _failConnectionPercent > 0 && _failConnectionPercent >= Random::Range(0, 100);
  const auto answer = [this, call, fails](NimbralHTTPCode code) {
    if (fails)
      Fail(call, code, std::nullopt);
    else
      Succeed(call, code, {});
  };
  if (_slowConnectionMs == 0)
    return answer(fails ? NimbralHTTPCode::INTERNAL_SERVER_ERROR : NimbralHTTPCode::OK);
  const double delay = _slowConnectionMs * (fails ? 2 : 1) / 1000.0;
  const NimbralHTTPCode code = fails ? NimbralHTTPCode::CONNECTION_TIMEOUT : NimbralHTTPCode::OK;
  _delayed.push_back({Clock::SinceStart() + delay, [answer, code] { answer(code); }});
}

// --- callbacks

void NetworkManager::AddGenericErrorCallback(const GenericNetworkError& handler) {
  _genericErrors.Add(handler);
}
void NetworkManager::RemoveGenericErrorCallback(const GenericNetworkError& handler) {
  _genericErrors.Remove(handler);
}

void NetworkManager::AddReachabilityChangedCallback(const ReachabilityChangedCallback& handler) {
  _reachabilityCallbacks.Add(handler);
}
void NetworkManager::RemoveReachabilityChangedCallback(const ReachabilityChangedCallback& handler) {
  _reachabilityCallbacks.Remove(handler);
}

void NetworkManager::AddMultiDeviceAccountConflictCallback(
    const MultiDeviceAccountConflictCallback& handler) {
  _multiDeviceConflictCallbacks.Add(handler);
}
void NetworkManager::RemoveMultiDeviceAccountConflictCallback(
    const MultiDeviceAccountConflictCallback& handler) {
  _multiDeviceConflictCallbacks.Remove(handler);
}

void NetworkManager::AddSimultaneousAccountAccessCallback(const SimultaneousAccountAccessCallback& handler) {
  _simultaneousAccountAccessCallbacks.Add(handler);
}
void NetworkManager::RemoveSimultaneousAccountAccessCallback(
    const SimultaneousAccountAccessCallback& handler) {
  _simultaneousAccountAccessCallbacks.Remove(handler);
}

void NetworkManager::AddAccountIdChangeCallback(const AccountIdChangeCallback& handler) {
  _accountIdChangeCallbacks.Add(handler);
}
void NetworkManager::RemoveAccountIdChangeCallback(const AccountIdChangeCallback& handler) {
  _accountIdChangeCallbacks.Remove(handler);
}

// --- account errors

void NetworkManager::HandleAccountError(NimbralHTTPCode code, const Json::Value& reply) {
  if (code == NimbralHTTPCode::PRECONDITION_FAILED)
    TakeOverConflictAccount(reply["error"]["data"], reply);
  else if (code == NimbralHTTPCode::UNAUTHORIZED)
    HandleSimultaneousAccountAccess(reply["result"]);
  else if (code == NimbralHTTPCode::UNKNOWN)
    HandleReachabilityChange(false);
}

// The server has named another account that is linked to this device's game. This logs in as that account, to
// ask for the state of both accounts.
void NetworkManager::TakeOverConflictAccount(const Json::Value& accountB, const Json::Value& reply,
                                             Action<> then) {
  NimbralIdentity& identity = Engine().Identity();
  const std::string token = accountB["account_B_token"].Text();
  const std::string ownId = std::exchange(identity.AccountId, accountB["account_B_id"].Text());
  const std::string ownToken = std::exchange(identity.AuthToken, token);
  Engine().SendTransaction("AuthController", "GetConflictInfo", reply,
                           {this,
                            [this, then](const Json::Value& conflict) {
                              HandleMultiDeviceAccountConflict(conflict["result"]);
                              then();
                            }},
                           {this, [=, this](NimbralHTTPCode code, const Json::Value&) {
                              LoggingManager::LogError("GetConflictInfo error " + TextOf(code));
                              // If the request fails, the player continues with the old account.
                              NimbralIdentity& present = Engine().Identity();
                              if (present.AuthToken == token) {
                                present.AccountId = ownId;
                                present.AuthToken = ownToken;
                              }
                              if (then && code == NimbralHTTPCode::UNKNOWN) HandleReachabilityChange(false);
                              then();
                            }});
}

void NetworkManager::HandleMultiDeviceAccountConflict(const Json::Value& response) {
  _isInAccountConflict = true;
  _multiDeviceConflictCallbacks(response);
}

void NetworkManager::HandleSimultaneousAccountAccess(const Json::Value& response) {
  _simultaneousAccountAccessCallbacks(response);
}

void NetworkManager::HandleReachabilityChange(bool connected) {
  _reachabilityCallbacks(connected);
  LoggingManager::Log("SDK Reachability State Changed to: " + Name(connected));
}

bool NetworkManager::HandleNimbralEvent(const NimbralEvent& event) {
  if (event.Name() == NimbralEvents::PoorNetworkConnection && _events)
    _events->TriggerEvent(PoorNetworkConditionEventName);
  if (event.Name() == NimbralEvents::ReachabilityChanged && !_reachabilityCallbacks.IsEmpty())
    HandleReachabilityChange(IsConnected(std::any_cast<NimbralReachability>(event.Param())));
  return false;
}

// --- time and state

int64_t NetworkManager::CurrentServerTimeUtc() const {
  return Clock::UtcSeconds() + _serverTimeDelta;
}

void NetworkManager::SetServerTimeDelta(int64_t newTimeDelta) {
  if (newTimeDelta == _serverTimeDelta) return;
  _serverTimeDelta = newTimeDelta;
  if (_events) _events->TriggerEvent(ServerTimeDeltaChanged);
}

bool NetworkManager::IsNetworkReachable() const {
  return IsConnected(_inet->NetworkReachability());
}

void NetworkManager::SetServerEnv(const std::string& name) {
  if (_inet) _inet->Endpoint().SetServerEnvironment(name);
}

// --- login

void NetworkManager::Login(OnSuccess callback) {
  if (_offlineMode || IsLoggedIn()) {
    LoggingManager::Log("-- Skipping SDK Auth. Offline: " + Name(_offlineMode) +
                        "   IsLoggedIn: " + Name(IsLoggedIn()));
    callback(NimbralHTTPCode::OK, "", Json::Value::Object());
    return CheckForAccountIdChange();
  }
  LoggingManager::Log("-- Attemping SDK Auth " + Masked(Engine().Identity().UUID));
  const auto onSuccess = [this, callback](const Json::Value& reply) {
    callback(NimbralHTTPCode::OK, "", reply);
    CheckForAccountIdChange();
  };
  const auto onError = [this, callback](NimbralHTTPCode code, const Json::Value& reply) {
    callback(code, "Login failed: " + TextOf(code), reply);
    LoggingManager::LogWarning("NetworkManager: Auth Error. Code: " + TextOf(code));
    HandleAccountError(code, reply);
    _genericErrors(code, "");
  };
  Engine().Auth(NimbralAuthType::Anonymous, Engine().Identity().UUID, "", {this, onSuccess}, {this, onError});
}

void NetworkManager::CheckForAccountIdChange() {
  const std::string& now = Engine().Identity().AccountId;
  if (_currentAccountId.empty()) {
    _currentAccountId = now;
  } else if (_currentAccountId != now) {
    LoggingManager::Log("======== Has " + _currentAccountId + "   but SDK has " + now);
    _accountIdChangeCallbacks();
  }
}
