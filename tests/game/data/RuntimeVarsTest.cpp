#include "game/data/config/RuntimeVarsManager.h"

#include "tests/game/net/BadServer.h"
#include "tests/game/net/Fixtures.h"

namespace {

class RuntimeVarsTest : public SessionTest, public IEventListener {
 protected:
  RuntimeVarsTest() {
    UseServicesAt(net, server.Port());
    app.GetEventManager().AddListener(this, RuntimeVarsManager::RuntimeVarsUpdatedEvent);
    vars.Setup(network, app.GetEventManager());
  }
  bool HandleEvent(const IEvent&) override { return ++updates, false; }
  void Reload(std::string_view reply, std::string_view status = "200 OK") {
    vars.Reload();
    EXPECT_TRUE(Until([this] { return server.TakeRequest().has_value(); }));
    server.Reply(reply, status);
    EXPECT_TRUE(Until([this] { return net.TransactionEngine().InProgressCount() == 0; }));
  }

  BadServer server;
  RuntimeVarsManager vars;
  int updates = 0;
};

TEST_F(RuntimeVarsTest, KeepsTheLastGoodAnswer) {
  EXPECT_TRUE(vars.GetVar("PRESTIGE_ACTIVE").IsNull());
  Reload(R"({"code": 200, "result": {"PRESTIGE_ACTIVE": true}})");
  EXPECT_TRUE(vars.GetVar("PRESTIGE_ACTIVE").AsBoolean());
  EXPECT_TRUE(vars.GetVar("OTHER").IsNull());
  Reload(R"({"code": 200, "error": "busy"})");
  EXPECT_TRUE(vars.GetVar("PRESTIGE_ACTIVE").AsBoolean());
  EXPECT_EQ(updates, 1);
  Reload(R"({"code": 500})");
  EXPECT_TRUE(vars.GetVar("PRESTIGE_ACTIVE").AsBoolean());
}

}  // namespace
