#pragma once

#include "engine/objects/Object.h"

class Grid;
class ScrollView;
struct Reward;

// The row of icons on a screen of rewards. It is centered if it fits, and otherwise scrolls from its left
// end. If the player was looking for a reward, it has a banner with the progress of that search.
class RewardShelf final : public Component {
 public:
  // In both cases, the amounts count up when their IUIStates are made visible.
  enum class Icons { ShowAtOnce, WaitForTheirTurn };
  static void Describe(Type<RewardShelf>& type);

  Ref<Grid> currencyGrid, CardPositionGrid;  // may be the same
  Ref<ScrollView> RewardScrollList;
  Ref<Object> SearchingForGob;  // the banner's template
  bool namesStrangers = true;   // names heroes whom the player does not own; needs room below

  void Fill(std::vector<Reward> rewards, Icons icons, bool showShardCount);
  void CountUp(bool immediate);  // all of them at once

 private:
  void AddIcon(const Reward& reward, Icons icons, bool showShardCount);
  void MarkIfSought(Object& icon, const Reward& reward) const;  // missions/find/SoughtReward.cpp
  void Arrange();
};
