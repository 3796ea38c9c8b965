#pragma once

#include "engine/device/Preferences.h"
#include "engine/services/GamesPlatform.h"
#include "engine/web/WebRequest.h"
#include "game/net/client/InfoService.h"
#include "game/net/client/NimbralNet.h"
#include "game/net/session/NetworkManager.h"
#include "json/Writer.h"
#include "tests/game/app/TestApp.h"

// Game time advances only when a test says so. Requests still take real time.
class NetTest : public WorldTest {
 protected:
  // Sets this port for all services, as if the info service had returned it.
  static void UseServicesAt(NimbralNet& net, int port) {
    const std::string service = "{\"port\": " + std::to_string(port) + "}";
    InfoService::gameserverEnvData =
        "{\"name\": \"Dev\", \"defaultUrl\": \"http://127.0.0.1\", \"auth\": " + service +
        ", \"transaction\": " + service + ", \"chat\": " + service + "}";
    InfoService::gameServerEnvName = "Dev";
    net.SetupServerEnvironment("Dev");
  }

  virtual void Update(float seconds) = 0;
  void Frame(float seconds) {
    WebRequest::Await(0.002f);
    World::Frame(seconds);
    Update(seconds);
  }
  template <class F>
  bool Until(F condition) {
    for (int frames = 0; frames < 20000; ++frames) {
      if (condition()) return true;
      Frame(0);
    }
    return false;
  }
};

// The client of the online services, without an application.
class ClientTest : public NetTest {
 protected:
  ClientTest() {
    net.Setup();
    NimbralNetConfig config{.gameId = "game", .retryTimeout = 15, .maxRetires = 5};
    config.transactionConstants = Json::Value::Object({{"assetVersion", 22}, {"Platform", "Android"}});
    net.Start(config);
  }
  ~ClientTest() override { net.Teardown(); }
  void Update(float seconds) override { net.Update(seconds); }

  NimbralNet net;
};

// An application with nothing but its connection to the server.
class SessionTest : public NetTest {
 protected:
  SessionTest() {
    Preferences::DeleteAll();
    GamesPlatform::SignOut();
    SocialAuth::HasAuthedThisSession = false;
    app.Setup();
    net.Start({.gameId = "game"});
    net.TransactionEngine().Identity().UUID = "this device";
    net.TransactionEngine().Identity().InitialUUID = "this device";
  }
  ~SessionTest() override { app.Teardown(); }
  void Update(float) override { app.Update(); }

  TestApp app;
  NimbralNet& net = app.GetNimbralNet();
  NetworkManager& network = app.GetNetworkManager();
};
