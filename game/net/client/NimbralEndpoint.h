#pragma once

#include "engine/base/Tracked.h"
#include "game/net/client/NimbralHost.h"

// Where the services of the discovered environment live.
class NimbralEndpoint : public Tracked {
 public:
  // Reads the document that InfoService has stored.
  void Setup(const std::string& serverEnvironment);
  // Looks in the discovered environment, whatever ServerEnvironment says.
  std::optional<NimbralHost> TryGetServiceHost(std::string_view serviceName) const;

  const std::string& ServerEnvironment() const { return _serverEnvironment; }
  void SetServerEnvironment(std::string name) { _serverEnvironment = std::move(name); }

 private:
  std::string _serverEnvironment;
  std::string _environment;  // whose services these are
  std::map<std::string, NimbralHost, std::less<>> _services;
};
