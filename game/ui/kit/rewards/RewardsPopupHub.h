#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"
#include "game/ui/kit/rewards/RewardsFlowData.h"

class Label;
class RewardShelf;
class Widget;

// Shows rewards from outside of a battle: bought, earned by a mission, or swept.
class RewardsPopupHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "rewards.ui.nobattle";
  static void Describe(Type<RewardsPopupHub>& type);

  // The texts are ids. Empty ones are replaced with "Rewards" and "Collect".
  static void ShowFromRewards(std::vector<Reward> rewards, RewardsFlowType flowType,
                              const std::string& titleLocKey, const std::string& headerLocKey,
                              Action<> onClose = {}, const std::string& groupIdentifier = "",
                              const std::string& buttonLocText = "",
                              LayerIndex layer = UILayerEnums::DefaultScreenOverlayLayer);

  void Setup(const PopupData& data, bool permanent) override;

 private:
  void ShowTexts(const RewardsFlowData& data);
  Routine MakeEntrance();

  Ref<Label> titleLabel, locationLabel, buttonLabel;
  Ref<RewardShelf> shelf;
  Ref<Widget> BackGround;
  Ref<Object> vfxCenter;
};
