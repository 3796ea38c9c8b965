#pragma once

#include "engine/objects/Object.h"
#include "json/Value.h"

class Label;
class ProgressBar;
class ProgressionDataManager;

// One of the two games that the player can choose: its name, progress and currencies.
class AccountConflictProfileElement final : public Component {
 public:
  static void Describe(Type<AccountConflictProfileElement>& type);

  Ref<Label> userLevel, username, userEssence, userTempus;
  Ref<ProgressBar> userLevelProgress;

  // `profile` is a player in the form that the server stores.
  void Setup(const Json::Value& profile, const ProgressionDataManager& progressionData);
};
