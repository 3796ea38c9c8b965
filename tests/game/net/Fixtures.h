#pragma once

#include "engine/web/WebRequest.h"
#include "game/net/client/InfoService.h"
#include "game/net/client/NimbralNet.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"

// The client of the online services without an application. Its time stands still until a test moves it.
class ClientTest : public WorldTest {
 protected:
  ClientTest() {
    net.Setup();
    NimbralNetConfig config{.gameId = "game", .retryTimeout = 15, .maxRetires = 5};
    config.transactionConstants = Json::Value::Object({{"assetVersion", 22}, {"Platform", "Android"}});
    net.Start(config);
  }
  ~ClientTest() override { net.Teardown(); }

  // As if the info service had named this port for everything.
  void UseServicesAt(int port) {
    const std::string service = "{\"port\": " + std::to_string(port) + "}";
    InfoService::gameserverEnvData =
        "{\"name\": \"Dev\", \"defaultUrl\": \"http://127.0.0.1\", \"auth\": " + service +
        ", \"transaction\": " + service + ", \"chat\": " + service + "}";
    InfoService::gameServerEnvName = "Dev";
    net.SetupServerEnvironment("Dev");
  }

  virtual void Frame(float seconds) {
    WebRequest::Await(0.01f);
    World::Frame(seconds);
    net.Update(seconds);
  }
  // Frames that take no time, until it is so.
  template <class F>
  bool Until(F condition) {
    for (int frames = 0; frames < 2000; ++frames) {
      if (condition()) return true;
      Frame(0);
    }
    return false;
  }

  NimbralNet net;
};
