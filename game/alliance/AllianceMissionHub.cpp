#include "game/alliance/AllianceMissionHub.h"

static const Json::Registered<AllianceMissionHub> registered;

void AllianceMissionHub::Describe(Type<AllianceMissionHub>& type) {
  type.Base<BaseAllianceHUB>();
}

void AllianceMissionHub::Show(AllianceTabType tab) {
  BaseAllianceHUB::Show(UIKey, UILayerEnums::StorePopupLayer, "alliance", tab);
}

std::span<const BaseAllianceHUB::Tab> AllianceMissionHub::Tabs() const {
  static constexpr Tab all[] = {{AllianceTabType::Missions, "AllianceMissionsTabUI"},
                                {AllianceTabType::Leaderboard, "AllianceLeaderboardTabUI"}};
  return all;
}
