#pragma once

#include "engine/objects/World.h"
#include "engine/web/WebRequest.h"
#include "json/Parser.h"

// Sends requests to a running server without the game's client.
class ServerTalk {
 protected:
  virtual ~ServerTalk() = default;
  virtual std::string ServerUrl() const = 0;

  struct Session {
    std::string account, token;
  };
  using Headers = std::vector<std::pair<std::string, std::string>>;

  Json::Value Post(const std::string& path, const std::string& body, const Headers& headers = {}) {
    WebRequest request(ServerUrl() + path);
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
  // Calls an action. The members are JSON, such as "\"name\": \"X\"".
  Json::Value Do(const Session& session, const std::string& action, const std::string& members = "",
                 const std::string& id = "") {
    const size_t slash = action.find('/');
    const std::string body = R"({"controller": ")" + action.substr(0, slash) + R"(", "action": ")" +
                             action.substr(slash + 1) + "\"" + (members.empty() ? "" : ", ") + members + "}";
    return Post(
        "/transaction", body,
        {{"auth-user-key", session.account}, {"auth-token", session.token}, {"x-vantor-transaction-id", id}});
  }
};
