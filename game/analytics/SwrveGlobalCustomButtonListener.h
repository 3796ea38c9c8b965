#pragma once

#include "engine/services/Engagement.h"

// A button in a message of the engagement service opens whatever its address leads to.
class SwrveGlobalCustomButtonListener final : public Tracked, public IEngagementButtonListener {
 public:
  void OnAction(const std::string& customAction) override;
};
