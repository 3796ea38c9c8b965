#pragma once

#include "engine/base/Tracked.h"
#include "game/net/client/NimbralHost.h"

// The addresses of the services in the current environment.
class NimbralEndpoint : public Tracked {
 public:
  // Reads the configuration that InfoService has stored.
  void Setup(const std::string& serverEnvironment);
  // Always uses the environment from the configuration, whatever ServerEnvironment returns.
  std::optional<NimbralHost> TryGetServiceHost(std::string_view serviceName) const;

  const std::string& ServerEnvironment() const { return _serverEnvironment; }
  void SetServerEnvironment(std::string name) { _serverEnvironment = std::move(name); }

 private:
  std::string _serverEnvironment;
  std::string _environment;  // the one that these services belong to
  std::map<std::string, NimbralHost, std::less<>> _services;
};
