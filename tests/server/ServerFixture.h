#pragma once

#include "json/Writer.h"
#include "tests/engine/Fixtures.h"
#include "tests/server/ServerProcess.h"
#include "tests/server/ServerTalk.h"

// The running server, without the game's client.
class ServerTest : public WorldTest, protected ServerTalk {
 protected:
  explicit ServerTest(const char* profile = "new",
                      ServerProcess::Content content = ServerProcess::Content::Small)
      : server(profile, content) {}
  ServerTest(const char* profile, const std::string& world, int64_t unixTime)
      : server(profile, world, unixTime) {}

  std::string ServerUrl() const override { return server.Url(); }
  static std::string Write(const Json::Value& value) { return Json::Writer::Write(value, false); }
  static std::string WriteWithoutTime(const Json::Value& reply) {
    reply.Remove("serverNow");
    return Write(reply);
  }
  static int64_t Energy(const Json::Value& reply) {
    return reply["user"]["ProfileData"]["Currencies"]["Energy"].AsLong();
  }

  static constexpr int64_t noon = 1767268800;  // 1 January 2026
  const std::string firstBattle =
      R"("scriptedBattleID": "first", "superteamIndex": 0, "Cost": {"Energy": 6})";
  ServerProcess server;
};
