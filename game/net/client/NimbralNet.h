#pragma once

#include "game/net/client/NimbralSocketEngine.h"
#include "game/net/client/NimbralTransactionEngine.h"

// As the device reports it. Unknown means that it has not been asked yet.
JSON_ENUM(NimbralReachability, Unknown = -1, NotReachable, CarrierDataNetwork, LocalAreaDataNetwork);

// The client of the online services: requests, sockets, the addresses of the services, and whether there is a
// network. Nothing in this folder depends on the game.
class NimbralNet : public Tracked {
 public:
  void Setup();
  void Start(const NimbralNetConfig& config);
  void SetupServerEnvironment(const std::string& serverEnvironment);  // once it is known
  void Update(float dt);
  void Teardown();
  void RecheckReachability();

  // These throw before Setup and after Teardown.
  NimbralEndpoint& Endpoint() const { return *Ref<NimbralEndpoint>(_endpoint.get()); }
  NimbralEventManager& EventManager() const { return *Ref<NimbralEventManager>(_eventManager.get()); }
  NimbralTransactionEngine& TransactionEngine() const {
    return *Ref<NimbralTransactionEngine>(_transactionEngine.get());
  }
  NimbralSocketEngine& SocketEngine() const { return *Ref<NimbralSocketEngine>(_socketEngine.get()); }
  NimbralReachability NetworkReachability() const { return _currentReachability; }

 private:
  NimbralNetConfig _config;
  std::unique_ptr<NimbralEndpoint> _endpoint;
  std::unique_ptr<NimbralEventManager> _eventManager;
  std::unique_ptr<NimbralTransactionEngine> _transactionEngine;
  std::unique_ptr<NimbralSocketEngine> _socketEngine;
  float _reachabiliyTimer = 0;
  NimbralReachability _currentReachability = NimbralReachability::Unknown;
};
