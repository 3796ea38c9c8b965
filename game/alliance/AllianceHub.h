#pragma once

#include "game/alliance/BaseAllianceHUB.h"

class BadgeBehaviour;

// The player's own alliance: its description, its members, and the requests to join it.
class AllianceHub final : public BaseAllianceHUB {
 public:
  static constexpr const char* UIKey = "skyholm.alliance";
  static void Describe(Type<AllianceHub>& type);
  static void Show(AllianceTabType tab);

  using BaseAllianceHUB::OnExit;
  void OnEnter(const Json::Value& args) override;
  void OnExit(int32_t direction) override;

 private:
  std::span<const Tab> Tabs() const override;
  void OnHubInfo(const Json::Value& info);

  Ref<Object> requestsTab;
  Ref<BadgeBehaviour> requestBadge;
};
