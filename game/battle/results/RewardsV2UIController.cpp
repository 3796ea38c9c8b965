#include "game/battle/results/RewardsV2UIController.h"

#include "game/ui/kit/rewards/RewardsPopupHub.h"

void RewardsV2UIController::ShowFromRewards(std::vector<Reward> rewards, RewardsFlowType flowType,
                                            const std::string& titleLocKey, const std::string& headerLocKey,
                                            Action<> onClose, const std::string& buttonLocText,
                                            LayerIndex layer) {
  RewardsPopupHub::ShowFromRewards(std::move(rewards), flowType, titleLocKey, headerLocKey,
                                   std::move(onClose), "", buttonLocText, layer);
}
