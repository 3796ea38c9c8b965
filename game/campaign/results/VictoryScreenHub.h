#pragma once

#include <set>

#include "game/battle/Allowance.h"
#include "game/battle/BattleButton.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/cellar/Listening.h"

class RewardShelf;
class Sprite;
class Widget;

// The screen after a victory: the stars, the rewards, and the ways on. At the end of a chapter, these lead to
// the heroic maps and to the next chapter instead of the next battle.
class VictoryScreenHub final : public RewardsV2UIController {
 public:
  static constexpr const char* UIKey = "rewards.ui.victory";
  static void Describe(Type<VictoryScreenHub>& type);

  using RewardsV2UIController::OnExit;
  void OnExit(int32_t direction) override;

  void OnNextBattle();
  void OnGoToHeroic();
  void OnGoToNextChapter();

 private:
  void SetupFromBattle() override;
  std::vector<std::string> Currencies() const override;
  void ShowStars();
  void ShowRewards();
  void SetupNextBattle();
  void SetupChapterEnd();
  void DisplayFTUEArrow();
  Routine CelebrateLevelUp();
  void GoToMap(const std::string& mapId);
  void KeepToDailyLimit(const OutpostManager::MapCoolDownData& counters);
  void CountUsedUp(const BattleButton::BattleButtonEventData& status);
  void OfferOnlyTheMap();

  Ref<Label> NextChapterButtonLabel;
  Ref<BattleButton> playNextButton;
  Ref<UIButton> HeroicButton, NextChapterButton, BackToCampaignButton;
  Ref<Sprite> NextChapterButtonSprite;
  Ref<Widget> starContainer;
  std::vector<Ref<Widget>> Stars;        // only for the animation
  std::vector<Ref<Sprite>> earnedStars;  // these stay
  Ref<RewardShelf> shelf;

  std::string _nextBattleId, _nextChapterId;
  bool _playNextHidden = false;  // because of the map's daily limit
  std::set<std::string> _battlesUsedUp;
  Listening _heard;
};
