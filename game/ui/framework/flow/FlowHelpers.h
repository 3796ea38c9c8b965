#pragma once

#include "game/ui/framework/UITransition.h"
#include "game/ui/framework/flow/Chain.h"

class UIManager;

// Ready-made chains for common tasks of screens. They are not committed yet, so that steps can be added.
class FlowHelpers {
 public:
  using Transition = UITransitionManager::Transition;

  // Handles a "ui://" URI, and blocks all taps until that is done.
  static std::shared_ptr<Chain> CreateHandleUiUriChain(UIManager& uiManager, const std::string& chainName,
                                                       const std::string& uiUri,
                                                       bool conditionalOnCurrentTCBeingUnchanged);
  static std::shared_ptr<Chain> CreateGoToUiChain(UIManager& uiManager, const std::string& chainName,
                                                  const std::string& uiKey, const std::any& uiParam,
                                                  bool attemptUIHistoryRollback,
                                                  SingleUseCallback<> onComplete,
                                                  bool conditionalOnCurrentTCBeingUnchanged);
  // hub/WaysHome.cpp
  static std::shared_ptr<Chain> CreateReturnToSkyholmChain(UIManager& uiManager, const std::string& chainName,
                                                           Transition transition);

  // Steps for use in other chains.
  static void PushInputBlocker(SingleUseCallback<> onComplete);
  static void PopInputBlocker(SingleUseCallback<> onComplete);
};
