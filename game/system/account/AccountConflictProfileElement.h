#pragma once

#include "engine/objects/Object.h"
#include "json/Value.h"

class Label;
class ProgressBar;
class ProgressionDataManager;

// One of the two games between which the player chooses: who, how far, how rich.
class AccountConflictProfileElement final : public Component {
 public:
  static void Describe(Type<AccountConflictProfileElement>& type);

  Ref<Label> userLevel, username, userEssence, userTempus;
  Ref<ProgressBar> userLevelProgress;

  // The profile is a player as the server keeps it.
  void Setup(const Json::Value& profile, const ProgressionDataManager& progressionData);
};
