#include "server/GameServer.h"

#include <httplib.h>

#include <filesystem>
#include <iostream>

#include "json/Parser.h"
#include "server/Controller.h"
#include "server/Text.h"

struct GameServer::Http {
  httplib::Server server;
};

namespace {

constexpr size_t longestBody = 4 << 20;
constexpr size_t longestHeader = 200;
constexpr int64_t repliesKept = 16;  // of each account, for requests that come again

Json::Value Failure(int32_t code, const std::string& text) {
  return Json::Value::Object({{"code", code}, {"serverNow", UnixTime()}, {"error", text}});
}

std::string DatabaseIn(const std::string& folder) {
  std::filesystem::create_directories(folder);
  return folder + "/players.db";
}

Json::Value ProfileNamed(const std::string& name, const std::string& content) {
  return Json::Parser::ParseFile(content + "/server/players/" + name + ".json");
}

Json::Value UserOf(const Player& player, bool withMap) {
  const Json::Value user = Json::Value::Object();
  for (const auto& [key, value] : player.User().Members()) {
    if (key != "MapStateData" || withMap) user.SetItem(key, value);
  }
  user.SetItem("levelUp", player.LevelledUp());
  return user;
}

// One line for each request; never what is in it.
void Note(const std::string& what, const std::string& outcome) {
  std::cout << what + " " + outcome + "\n" << std::flush;
}

}  // namespace

GameServer::GameServer(const ServerOptions& options)
    : _http(std::make_unique<Http>()),
      _delivery(options.delivery),
      _content(options.content),
      _database(DatabaseIn(options.data)),
      _accounts(_database, _content, ProfileNamed(options.profile, options.content)),
      _chat(_database, _chatSocket) {
  _database.Run(
      "CREATE TABLE IF NOT EXISTS replies (number INTEGER PRIMARY KEY, account TEXT, request TEXT, reply "
      "TEXT, "
      "UNIQUE (account, request))");
  AddRoutes();
  _port = options.port;
  if (_port == 0)
    _port = _http->server.bind_to_any_port("127.0.0.1");
  else if (!_http->server.bind_to_port("127.0.0.1", _port))
    _port = -1;
  if (_port < 0) throw std::runtime_error("Port " + std::to_string(options.port) + " is not to be had");
}

GameServer::~GameServer() = default;

void GameServer::Run() {
  _http->server.listen_after_bind();
}

void GameServer::Stop() {
  _http->server.stop();
}

void GameServer::AddRoutes() {
  httplib::Server& server = _http->server;
  server.set_payload_max_length(longestBody);
  server.set_tcp_nodelay(true);
  // A connection that is kept open keeps its thread.
  server.new_task_queue = [] { return new httplib::ThreadPool(64); };
  if (!_delivery.empty()) server.set_mount_point("/", _delivery);

  const auto answer = [](httplib::Response& response, const std::string& json) {
    response.set_content(json, "application/json");
  };
  const auto environment = [this, answer](const httplib::Request&, httplib::Response& response) {
    answer(response, Environment());
  };
  server.Post("/+api/v1/getenvironmentconfig", environment);
  server.Get("/", environment);

  server.Post("/", [this, answer](const httplib::Request& request, httplib::Response& response) {
    answer(response, WriteJson(LogIn(request.body)));
  });
  server.Post("/transaction", [this, answer](const httplib::Request& request, httplib::Response& response) {
    const auto header = [&request](const char* name) {
      const std::string value = request.get_header_value(name);
      return value.size() <= longestHeader ? value : "";
    };
    answer(response, Transact(request.body, {header("auth-user-key"), header("auth-token"),
                                             header("device-id"), header("x-vantor-transaction-id")}));
  });
  server.Post("/registerDevice", [answer](const httplib::Request&, httplib::Response& response) {
    answer(response, WriteJson(Json::Value::Object({{"code", 200}, {"serverNow", UnixTime()}})));
  });
  server.set_error_handler([answer](const httplib::Request& request, httplib::Response& response) {
    answer(response, WriteJson(Failure(response.status, "There is nothing at " + request.path)));
  });
}

std::string GameServer::Environment() const {
  const Json::Value service = Json::Value::Object({{"port", _port}});
  const Json::Value broadcast =
      Json::Value::Object({{"url", "ws://127.0.0.1"}, {"port", _chatSocket.Port()}});
  return WriteJson(Json::Value::Object({{"name", "Dev"},
                                        {"gameId", "VORSK"},
                                        {"defaultUrl", "http://127.0.0.1"},
                                        {"auth", service},
                                        {"transaction", service},
                                        {"account", service},
                                        {"chat", service},
                                        {"chat_broadcast", broadcast}}));
}

Json::Value GameServer::LogIn(const std::string& body) {
  const std::lock_guard guard(_lock);
  Json::Value reply;
  try {
    Database::Transaction transaction(_database);
    reply = _accounts.LogIn(Json::Parser::Parse(body), UnixTime());
    // A new session counts its requests anew.
    _database.Run("DELETE FROM replies WHERE account = ?", {reply["account_id"].Text()});
    transaction.Commit();
  } catch (const Refusal& refusal) {
    reply = Failure(400, refusal.what());
  } catch (const Json::ParseException&) {
    reply = Failure(400, "The body is not JSON");
  } catch (const std::exception& exception) {
    std::cerr << "login: " << exception.what() << std::endl;
    reply = Failure(500, "The server has failed");
  }
  Note("login", reply["code"].Text());
  return reply;
}

std::string GameServer::Transact(const std::string& text, const Sender& sender) {
  const std::lock_guard guard(_lock);
  std::string name = "transaction", reply;
  try {
    const Json::Value body = Json::Parser::Parse(text);
    name = body["controller"].Text() + "/" + body["action"].Text();
    reply = ActFor(sender, body);
  } catch (const Json::ParseException&) {
    reply = WriteJson(Failure(400, "The body is not JSON"));
  } catch (const std::exception& exception) {
    std::cerr << name << ": " << exception.what() << std::endl;
    reply = WriteJson(Failure(500, "The server has failed"));
  }
  Note(name, Json::Parser::Parse(reply)["code"].Text());
  return reply;
}

std::string GameServer::ActFor(const Sender& sender, const Json::Value& body) {
  const int64_t now = UnixTime();
  const Controller::Action* action = nullptr;
  try {
    action = &Controller::Find(body["controller"].View(), body["action"].View());
  } catch (const Refusal& refusal) {
    return WriteJson(Failure(404, refusal.what()));
  }
  const bool needsPlayer = action->reply != Controller::Reply::BeforeLogin;
  if (needsPlayer && !_accounts.IsLoggedIn(sender.account, sender.token))
    return WriteJson(Failure(401, "This session has ended"));

  Database::Transaction transaction(_database);
  if (needsPlayer) {
    const std::vector<Database::Row> given = _database.Run(
        "SELECT reply FROM replies WHERE account = ? AND request = ?", {sender.account, sender.transaction});
    if (!given.empty()) return given[0][0];
  }

  const Json::Value state = needsPlayer ? _accounts.Load(sender.account) : Json::Value::Object();
  const std::string mapBefore = WriteJson(state["User"]["MapStateData"]);
  Player player(sender.account, state, _content, now);
  Call call{player, body, _content, _accounts, _chat, sender.token, sender.device, now, _delivery};
  const Json::Value reply = Json::Value::Object({{"code", 200}, {"serverNow", now}});
  try {
    reply.SetItem("result", action->run(call));
  } catch (const Refusal& refusal) {
    reply.SetItem("result", Json::Value::Object({{"success", false}, {"error", refusal.what()}}));
    return WriteJson(reply);
  }
  if (!needsPlayer) return WriteJson(reply);

  if (action->reply != Controller::Reply::Plain) {
    // The map animates what is new to it, and takes a repetition for news.
    const bool withMap =
        action->reply == Controller::Reply::Login || mapBefore != WriteJson(state["User"]["MapStateData"]);
    reply.SetItem("user", UserOf(player, withMap));
  }
  const std::string text = WriteJson(reply);
  _accounts.Store(sender.account, state);
  Remember(sender, text);
  transaction.Commit();
  _chat.Publish();
  return text;
}

void GameServer::Remember(const Sender& sender, const std::string& reply) {
  if (sender.transaction.empty()) return;
  _database.Run("INSERT INTO replies (account, request, reply) VALUES (?, ?, ?)",
                {sender.account, sender.transaction, reply});
  _database.Run(
      "DELETE FROM replies WHERE account = ?1 AND number <= "
      "(SELECT max(number) FROM replies WHERE account = ?1) - ?2",
      {sender.account, repliesKept});
}
