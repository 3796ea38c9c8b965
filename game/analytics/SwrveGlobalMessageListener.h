#pragma once

#include "engine/services/Engagement.h"

// Darkens the game while the engagement service shows a message on top of it.
class SwrveGlobalMessageListener final : public Tracked, public IEngagementMessageListener {
 public:
  static constexpr const char* ScrimUIKey = "swrvescrim";

  void OnShow(const std::string& format) override;
  void OnShowing(const std::string&) override {}
  void OnDismiss(const std::string& format) override;
};
