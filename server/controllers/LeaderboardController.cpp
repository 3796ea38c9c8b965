#include "server/Accounts.h"
#include "server/Controller.h"

namespace {

// Leagues and tournaments have nobody in them here.
Json::Value GetDefaultLeaderboard(Call& call) {
  return call.body["type"].Text() == "Individual" ? call.accounts.Ranking() : Json::Value::Array();
}

const Controller controller("LeaderboardController",
                            {{"GetDefaultLeaderboard", GetDefaultLeaderboard, Reply::Plain}});

}  // namespace
