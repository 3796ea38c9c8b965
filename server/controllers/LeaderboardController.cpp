#include "server/Accounts.h"
#include "server/Controller.h"

namespace {

// Only individual players are ranked here. Leagues and tournaments have empty lists.
Json::Value GetDefaultLeaderboard(Call& call) {
  return call.body["type"].Text() == "Individual" ? call.accounts.Ranking() : Json::Value::Array();
}

const Controller controller("LeaderboardController",
                            {{"GetDefaultLeaderboard", GetDefaultLeaderboard, Reply::Plain}});

}  // namespace
