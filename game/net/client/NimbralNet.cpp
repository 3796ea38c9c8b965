#include "game/net/client/NimbralNet.h"

#include "engine/base/Bin.h"

void NimbralNet::Setup() {
  _reachabiliyTimer = 0;
  _currentReachability = NimbralReachability::Unknown;
  _eventManager = std::make_unique<NimbralEventManager>();
  _endpoint = std::make_unique<NimbralEndpoint>();
  _transactionEngine = std::make_unique<NimbralTransactionEngine>(_eventManager.get(), _endpoint.get());
  _socketEngine = std::make_unique<NimbralSocketEngine>();
}

void NimbralNet::Start(const NimbralNetConfig& config) {
  _config = config;
  TransactionEngine().Start(config);
}

void NimbralNet::SetupServerEnvironment(const std::string& serverEnvironment) {
  Endpoint().Setup(serverEnvironment);
}

void NimbralNet::Update(float dt) {
  EventManager().Update();
  _reachabiliyTimer -= dt;
  if (_reachabiliyTimer < 0) {
    _reachabiliyTimer += _config.reachabilityTimeout;
    RecheckReachability();
  }
  TransactionEngine().Update(dt);
  SocketEngine().Update();
}

void NimbralNet::RecheckReachability() {
  _currentReachability = static_cast<NimbralReachability>(Device::Network());
}

void NimbralNet::Teardown() {
  if (_socketEngine) _socketEngine->Teardown();
  if (_transactionEngine) _transactionEngine->Teardown();
  Bin::Add(std::move(_socketEngine));
  Bin::Add(std::move(_transactionEngine));
  Bin::Add(std::move(_endpoint));
  Bin::Add(std::move(_eventManager));
}
