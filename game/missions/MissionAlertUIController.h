#pragma once

#include "game/missions/MissionManager.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class Widget;

// What the banner says about a group of alerts.
struct MissionAlertData : IPopupData {
  std::string title;        // ready to show
  std::string missionName;  // "" if it is about several
  std::string missionCategory;
};

// A banner that reports new, finished and expiring missions in one line. It disappears by itself.
class MissionAlertUIController final : public PopupBehaviour {
 public:
  using Alerts = std::vector<MissionManager::MissionAlert>;

  static constexpr const char* UIKey = "missionAlertPopup";
  static void Describe(Type<MissionAlertUIController>& type);

  // Does nothing while another banner is shown.
  static void Show(const Alerts& alerts, Action<> onClosed);
  static std::shared_ptr<MissionAlertData> BuildMissionAlertDataFromAlerts(const Alerts& alerts);

  void OnClick();    // fades out
  void OnConfirm();  // opens the missions

  void Setup(const PopupData& data, bool permanent) override;
  void OnEnter(int32_t direction, const std::any& param) override;
  using PopupBehaviour::OnExit;
  void OnExit(int32_t direction) override;

 private:
  Routine Live();

  static bool IsShowingAlerts;

  float autoDismissTime = 5, tweenTime = 0.75f;
  Vec3 tweenInOrigin = Vec3(0);
  Ref<Widget> containerObject;
  Ref<Label> titleLabel, missionNameLabel, missionLabel;

  bool _isFading = false;
};
