#pragma once

#include "engine/services/Engagement.h"

// Opens the links of buttons in the engagement service's messages.
class SwrveGlobalCustomButtonListener final : public Tracked, public IEngagementButtonListener {
 public:
  void OnAction(const std::string& customAction) override;
};
