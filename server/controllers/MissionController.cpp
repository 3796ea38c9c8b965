#include "server/Controller.h"
#include "server/Missions.h"

namespace {

Json::Value CollectMission(Call& call) {
  return Missions::Collect(call.player, call.body["id"].Text());
}

const Controller controller("MissionController", {{"CollectMission", CollectMission}});

}  // namespace
