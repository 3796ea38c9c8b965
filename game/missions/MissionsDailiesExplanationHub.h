#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;

// Explains once how the daily missions work.
class MissionsDailiesExplanationHub final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "skyholm.missions.dailiesExplanation";
  static constexpr UILayerEnums uiLayer = UILayerEnums::DefaultPopoverLayer;
  static void Describe(Type<MissionsDailiesExplanationHub>& type);

  static void Show(PopupImportance importance, const std::string& uiGroupIdentifier, Action<> onCloseCB);

  void Setup(const PopupData& data, bool permanent) override;

 private:
  void ShowTimeLeft();

  Ref<Label> descLabel, closeButtonLabel, dailyTimeLeftLabel;
  Listening _heard;
};
