#pragma once

#include "engine/objects/Object.h"

class Grid;
class ScrollView;
struct Reward;

// The row of icons on a screen of rewards: centered while it fits, else scrolled from its left end. What the
// player has been looking for carries a banner that says how far the search has come.
class RewardShelf final : public Component {
 public:
  // The amounts count up in either case, when their IUIStates are told to show.
  enum class Icons { ShowAtOnce, WaitForTheirTurn };
  static void Describe(Type<RewardShelf>& type);

  Ref<Grid> currencyGrid, CardPositionGrid;  // may be the same
  Ref<ScrollView> RewardScrollList;
  Ref<Object> SearchingForGob;  // the banner's template
  bool namesStrangers = true;   // whose shards they are, if the player has not met them; takes room below

  void Fill(std::vector<Reward> rewards, Icons icons, bool showShardCount);
  void CountUp(bool immediate);  // all of them at once

 private:
  void AddIcon(const Reward& reward, Icons icons, bool showShardCount);
  void MarkIfSought(Object& icon, const Reward& reward) const;  // missions/find/SoughtReward.cpp
  void Arrange();
};
