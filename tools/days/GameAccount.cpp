#include "tools/days/GameAccount.h"

#include <httplib.h>

#include <filesystem>

#include "json/Parser.h"
#include "json/Writer.h"

struct GameAccount::Line {
  explicit Line(const std::string& url) : http(url) {
    http.set_keep_alive(true);
    http.set_tcp_nodelay(true);
  }
  httplib::Client http;
};

GameAccount::GameAccount(const std::string& kind, int64_t unixTime, uint32_t seed)
    : _server(kind, "", unixTime, seed), _now(unixTime), _line(std::make_unique<Line>(_server.Url())) {
  const Json::Value session = Post("/", Json::Value::Object({{"UUID", "days"}, {"type", "anonymous"}}));
  _account = session["account_id"].Text();
  _token = session["token"].Text();
  Do("UserController/UserInit", Json::Value::Object({{"profileName", "Player"}}));
}

GameAccount::~GameAccount() = default;

void GameAccount::ComeBackAt(int64_t unixTime) {
  _now = unixTime;
  _server.RestartAt(unixTime);
  _line = std::make_unique<Line>(_server.Url());
  Do("UserController/UserInit");
}

Json::Value GameAccount::Post(const char* path, const Json::Value& body) {
  const httplib::Headers headers = {{"auth-user-key", _account},
                                    {"auth-token", _token},
                                    {"x-vantor-transaction-id", std::to_string(++_requests)}};
  const httplib::Result reply =
      _line->http.Post(path, headers, Json::Writer::Write(body, false), "application/json");
  if (!reply) throw std::runtime_error("The server does not answer");
  return Json::Parser::Parse(reply->body);
}

Json::Value GameAccount::Do(const std::string& action, const Json::Value& body) {
  const size_t slash = action.find('/');
  const Json::Value request = Json::Factory::Clone(body);
  request.SetItem("controller", action.substr(0, slash));
  request.SetItem("action", action.substr(slash + 1));
  const Json::Value reply = Post("/transaction", request);
  if (reply["code"].AsInt() == 500 || reply["code"].AsInt() == 404)
    throw std::runtime_error(action + ": " + reply["error"].Text());
  for (const auto& [part, value] : reply["user"].Members()) _user.SetItem(part, value);
  return reply.Has("result") ? reply["result"] : Json::Value::Object({{"error", reply["error"].Text()}});
}

const Json::Value& GameAccount::Table(const std::string& name) const {
  const auto known = _tables.find(name);
  if (known != _tables.end()) return known->second;
  const std::filesystem::path built = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  return _tables[name] = Json::Parser::ParseFile(built / "package/Data/data" / (name + ".json"));
}
