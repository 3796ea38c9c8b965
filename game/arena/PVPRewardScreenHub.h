#pragma once

#include "game/battle/results/RewardsV2UIController.h"

class RewardShelf;
class RewardsPvPAnimationController;
class Widget;

// The result of a battle in the arena: both leaders with their trophies, the stars, the rewards, and the way
// back to the arena.
class PVPRewardScreenHub final : public RewardsV2UIController {
 public:
  static constexpr const char* UIKey = "rewards.ui.pvp";
  static void Describe(Type<PVPRewardScreenHub>& type);

  void OnBack() override;  // opens the arena on the tab where the battle began

 private:
  struct VsCharacterInfo {
    Ref<Widget> CharacterPortrait;
    Ref<Label> CharacterName, CharacterLevel, CharacterVpCount;
    static void Describe(Type<VsCharacterInfo>& type);
  };

  void SetupFromBattle() override;
  std::vector<std::string> Currencies() const override;
  void SetupStars();
  void SetupVsSection();
  void ShowSide(const VsCharacterInfo& side, const std::string& name, int32_t level,
                const std::string& leader, int32_t rank, int32_t prestigeCount);

  Ref<RewardsPvPAnimationController> animationController;
  Ref<Label> newLeagueText;
  Ref<Widget> starContainer;
  std::vector<Ref<Widget>> Stars;
  Ref<RewardShelf> shelf;
  VsCharacterInfo Player, Enemy;
};
