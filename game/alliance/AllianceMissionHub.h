#pragma once

#include "game/alliance/BaseAllianceHUB.h"

// The missions of the player's alliance, and its place in the ranking.
class AllianceMissionHub final : public BaseAllianceHUB {
 public:
  static constexpr const char* UIKey = "skyholm.alliance.mission";
  static void Describe(Type<AllianceMissionHub>& type);
  static void Show(AllianceTabType tab);

 private:
  std::span<const Tab> Tabs() const override;
  const char* GetTopBarName() const override { return "tf_alliance_mission_topbar_title"; }
};
