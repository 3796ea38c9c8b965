#pragma once

#include "engine/base/Action.h"
#include "game/data/records/Reward.h"

class BattleResultData;

enum class RewardsFlowType { Battle, Harvest, Store, Mission, AutoComplete };

// What the screens after a battle are entered with, as a shared pointer, and what the pop-up of rewards
// shows.
struct RewardsFlowData {
  std::vector<Reward> rewards = {};
  RewardsFlowType type = RewardsFlowType::Battle;
  std::shared_ptr<BattleResultData> battleResults = {};
  std::string titleText = {}, headerText = {}, buttonText = {};  // ids; the pop-up has its own for empty ones
  bool noAnimation = false;                                      // it has been shown before
  bool hasStoppedAuto = false;                                   // and says so whenever it is shown
};
