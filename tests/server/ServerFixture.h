#pragma once

#include "engine/web/WebRequest.h"
#include "json/Parser.h"
#include "json/Writer.h"
#include "tests/engine/Fixtures.h"
#include "tests/server/ServerProcess.h"

// The running server, asked without the game's client.
class ServerTest : public WorldTest {
 protected:
  explicit ServerTest(const char* profile = "new",
                      ServerProcess::Content content = ServerProcess::Content::Small)
      : server(profile, content) {}
  ServerTest(const char* profile, const std::string& world, int64_t unixTime)
      : server(profile, world, unixTime) {}

  struct Session {
    std::string account, token;
  };
  using Headers = std::vector<std::pair<std::string, std::string>>;

  Json::Value Post(const std::string& path, const std::string& body, const Headers& headers = {}) {
    WebRequest request(server.Url() + path);
    request.SetHeader("Content-Type", "application/json");
    request.SetBody(body);
    for (const auto& [name, value] : headers) request.SetHeader(name, value);
    request.Send();
    while (!request.Done()) {
      WebRequest::Await(0.1f);
      World::Frame(0);
    }
    return request.Failed() ? Json::Value() : Json::Parser::Parse(request.Body());
  }
  Session LogIn(const std::string& device) {
    const Json::Value reply = Post("/", R"({"UUID": ")" + device + R"(", "type": "anonymous"})");
    return {reply["account_id"].Text(), reply["token"].Text()};
  }
  // An action with members written as JSON, such as "\"name\": \"X\"".
  Json::Value Do(const Session& session, const std::string& action, const std::string& members = "",
                 const std::string& id = "") {
    const size_t slash = action.find('/');
    const std::string body = R"({"controller": ")" + action.substr(0, slash) + R"(", "action": ")" +
                             action.substr(slash + 1) + "\"" + (members.empty() ? "" : ", ") + members + "}";
    return Post(
        "/transaction", body,
        {{"auth-user-key", session.account}, {"auth-token", session.token}, {"x-vantor-transaction-id", id}});
  }
  static std::string Write(const Json::Value& value) { return Json::Writer::Write(value, false); }
  static int64_t Energy(const Json::Value& reply) {
    return reply["user"]["ProfileData"]["Currencies"]["Energy"].AsLong();
  }

  const std::string firstBattle =
      R"("scriptedBattleID": "first", "superteamIndex": 0, "Cost": {"Energy": 6})";
  ServerProcess server;
};
