#include "server/Accounts.h"
#include "server/Controller.h"

namespace {

Json::Value GetConflictInfo(Call& call) {
  return call.accounts.ConflictOf(call.player.Id(), call.token);
}

const Controller controller("AuthController", {{"GetConflictInfo", GetConflictInfo, Reply::Secret}});

}  // namespace
