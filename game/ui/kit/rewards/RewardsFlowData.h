#pragma once

#include "engine/base/Action.h"
#include "game/data/records/Reward.h"

class BattleResultData;

enum class RewardsFlowType { Battle, Harvest, Store, Mission, AutoComplete };

// The parameters of the screens after a battle, passed as a shared pointer, and of the pop-up with rewards.
struct RewardsFlowData {
  std::vector<Reward> rewards = {};
  RewardsFlowType type = RewardsFlowType::Battle;
  std::shared_ptr<BattleResultData> battleResults = {};
  std::string titleText = {}, headerText = {}, buttonText = {};  // ids; if empty, the pop-up uses its own
  bool noAnimation = false;                                      // it has been shown before
  bool hasStoppedAuto = false;                                   // auto play was stopped; the screen says so
};
