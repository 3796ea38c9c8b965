#pragma once

#include "game/ui/framework/UIElement.h"
#include "game/ui/kit/rewards/RewardsFlowData.h"

// The base of the screens that tell how a battle has ended. Each is entered with a RewardsFlowData.
class RewardsV2UIController : public UIElement {
 public:
  // For rewards outside a battle: the pop-up. The texts are ids.
  static void ShowFromRewards(std::vector<Reward> rewards, RewardsFlowType flowType,
                              const std::string& titleLocKey, const std::string& headerLocKey,
                              Action<> onClose = {}, const std::string& buttonLocText = "",
                              LayerIndex layer = UILayerEnums::DefaultScreenOverlayLayer);
};
