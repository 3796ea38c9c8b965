#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/alliance/BaseAllianceHUB.h"

// For players without an alliance: how to find one, how to create one, and what it is good for.
class NotInAllianceHub final : public BaseAllianceHUB {
 public:
  static constexpr const char* UIKey = "skyholm.notInAlliance";
  // What the player has typed into the form so far.
  static constexpr EventName<std::string> UpdateAllianceNameEventName{"UpdateAllianceName"};
  static constexpr EventName<std::string> UpdateAllianceDescriptionEventName{"UpdateAllianceDescription"};
  static constexpr EventName<bool> UpdateAlliancePrivacyEventName{"UpdateAlliancePrivacy"};
  static constexpr EventName<AllianceEmblemData> UpdateAllianceEmblemEventName{"UpdateAllianceEmblem"};
  static void Describe(Type<NotInAllianceHub>& type);
  static void Show(AllianceTabType tab);

  void OnEnter(const Json::Value& args) override;
  void OnBack() override;

 private:
  std::span<const Tab> Tabs() const override;
  Json::Value DataFor(AllianceTabType tab) const override;

  AllianceInfoData _currentAllianceData;
};
