// The server with ten thousand players: which opponents it offers in the arena, and who leads there.
#include <benchmark/benchmark.h>
#include <sqlite3.h>

#include "engine/objects/World.h"
#include "engine/web/WebRequest.h"
#include "json/Parser.h"
#include "tests/server/ServerProcess.h"

namespace {

// One real player, and copies with other strengths and trophies.
class FullServer {
 public:
  FullServer() {
    const Json::Value login = Ask("/", R"({"UUID": "bench", "type": "anonymous"})");
    _account = login["account_id"].Text();
    _token = login["token"].Text();
    Act("UserController", "UserInit");
    Act("PvPMatchController", "GetMatchData");
    _server.Kill();
    sqlite3* players = nullptr;
    sqlite3_open((_server.Folder() + "/players.db").c_str(), &players);
    const char* crowd = R"(
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 10000)
          INSERT INTO arena_players SELECT 'p' || i, i * 20, card FROM n, arena_players;
        INSERT INTO arena_scores SELECT event, cycle, arena_players.player, arena_players.strength % 2000
          FROM arena_players, arena_scores WHERE arena_players.player != arena_scores.player;)";
    if (sqlite3_exec(players, crowd, nullptr, nullptr, nullptr) != SQLITE_OK)
      throw std::runtime_error(sqlite3_errmsg(players));
    sqlite3_close(players);
    _server.Restart();
  }

  Json::Value Act(const std::string& controller, const std::string& action) {
    return Ask("/transaction",
               R"({"eventId": "proto_pvpeventdata_default_weekly_tournament", "profileName": "Ada",
                                   "Cost": {"Stamina": 3}, "controller": ")" +
                   controller + R"(", "action": ")" + action + "\"}")["result"];
  }

 private:
  Json::Value Ask(const std::string& path, const std::string& body) {
    WebRequest request(_server.Url() + path);
    request.SetHeader("Content-Type", "application/json");
    request.SetHeader("auth-user-key", _account);
    request.SetHeader("auth-token", _token);
    request.SetBody(body);
    request.Send();
    while (!request.Done()) {
      WebRequest::Await(0.1f);
      World::Frame(0);
    }
    return Json::Parser::Parse(request.Body());
  }

  ServerProcess _server{"ready", ServerProcess::Content::Whole};
  std::string _account, _token;
};

void ServerFindsOpponents(benchmark::State& state) {
  FullServer server;
  for (auto run : state) {
    // The first list costs nothing. Another one may be refused, and would then contain no matches.
    if (server.Act("PvPMatchController", "GetNewMatchList")["matches"].Size() != 5)
      state.SkipWithError("no list");
    state.PauseTiming();
    server.Act("UserController", "ResetProfile");
    server.Act("UserController", "UserInit");
    state.ResumeTiming();
  }
}
BENCHMARK(ServerFindsOpponents)->Unit(benchmark::kMillisecond)->Iterations(50);

void ServerListsTheFirstHundred(benchmark::State& state) {
  FullServer server;
  for (auto run : state) {
    if (server.Act("RollingLeaderboardController", "GetTop100")["top100"].Size() != 100)
      state.SkipWithError("no board");
  }
}
BENCHMARK(ServerListsTheFirstHundred)->Unit(benchmark::kMillisecond)->Iterations(50);

}  // namespace
