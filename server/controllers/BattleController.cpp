// The battles on the campaign maps. The client fights them. The server decides whether they may take place,
// what they cost and what they earn.
#include "server/Campaigns.h"
#include "server/Fights.h"
#include "server/Road.h"

namespace {

constexpr int32_t mostSweeps = 10000;

// For all kinds of fights.
Json::Value FinishBattle(Call& call) {
  return Fights::Finish(call, call.body["battleInstanceID"].Text(), call.body["battleResults"]);
}

// Only the last replay is kept.
Json::Value LoadBattleReplay(Call& call) {
  const Json::Value last = call.player.Hidden("LastBattle");
  if (last.IsEmpty() || last["Verdict"]["battleID"].View() != call.body["battleReplayId"].Text())
    throw Refusal("There is no such replay");
  return Json::Value::Object({{"Replay", last["Replay"]}});
}

Json::Value AutoResolveBattle(Call& call) {
  return Road::Sweep(call, 1);
}

Json::Value MultiAutoResolveBattle(Call& call) {
  return Road::Sweep(call, call.body["AutoResolveCount"].Int(1, mostSweeps));
}

// --- nodes: each gives a reward of its own, once, when all its battles have been won

struct Node {
  Json::Value design;
  std::string lastBattle;
  bool isWon = true;
  bool isHarvested = false;
};

Node NodeNamed(const Call& call) {
  Node node;
  node.design = call.content.Record("Map", call.body["mapId"].Text())["Nodes"][call.body["nodeId"].Text()];
  if (IndexOf(node.design["Battles"], call.body["battleId"].Text()) < 0)
    throw Refusal("There is no such node");
  for (const Json::Value battle : node.design["Battles"].Elements()) {
    node.lastBattle = battle.Text();
    node.isWon &= call.player.Wins(node.lastBattle) > 0;
  }
  node.isHarvested = IndexOf(call.player.User()["PveNodeStateData"], node.lastBattle) >= 0;
  return node;
}

Json::Value GetPveNodeState(Call& call) {
  const Node node = NodeNamed(call);
  return Json::Value::Object({{"Conquered", node.isWon}, {"Harvested", node.isHarvested}});
}

Json::Value HarvestPveRewards(Call& call) {
  const Node node = NodeNamed(call);
  if (!node.isWon) throw Refusal("This node has not been won");
  if (node.isHarvested) throw Refusal("This node has been harvested");
  call.player.User()["PveNodeStateData"].Append(node.lastBattle);
  return Json::Value::Object({{"Rewards", call.player.GrantPrize(node.design["XP"].AsLong(),
                                                                 node.design["CaptureLootTable"].View())}});
}

const Controller controller("BattleController", {{"StartPvEBattle", Road::Start},
                                                 {"FinishBattle", FinishBattle},
                                                 {"LoadBattleReplay", LoadBattleReplay, Reply::Plain},
                                                 {"AutoResolveBattle", AutoResolveBattle},
                                                 {"MultiAutoResolveBattle", MultiAutoResolveBattle},
                                                 {"GetPveNodeState", GetPveNodeState, Reply::Plain},
                                                 {"HarvestPveRewards", HarvestPveRewards}});

}  // namespace
