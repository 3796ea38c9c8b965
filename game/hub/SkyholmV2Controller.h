#pragma once

#include "game/data/records/CampaignPrototype.h"
#include "game/hub/SkyholmRoom.h"

class FloatersUIController;
class UIElement;

// Puts the names, locks and countdowns of the rooms over the hub, and takes them away again.
class SkyholmV2Controller : public Tracked {
 public:
  static constexpr EventName<> SkyholmPanStartEventName{"SkyholmPanStart"};
  static constexpr EventName<> SkyholmPanEndEventName{"SkyholmPanEnd"};

  void Teardown();

  void ShowLabel(const Ref<Object>& tracked, const std::string& labelLocKey, const std::string& uiKey);
  void ShowLock(const Ref<Object>& tracked, SkyholmRoom::RequirementState requirementState,
                const std::vector<Currency>& price);
  void DestroyLabels();  // and the locks
  // Part of the scene; disappears with the tracked object (screen/SkyholmEventTimerUIHub.cpp).
  void ShowEventTimer(const Ref<Object>& tracked, CampaignSubType subType);

 private:
  Ref<UIElement> ShowFloater(const char* key, const Ref<Object>& tracked, const std::any& param);
  Ref<UIElement> Enter(const char* key, const Ref<Object>& parent, const std::any& param);

  Ref<FloatersUIController> _floatersUI;
  std::map<int32_t, Ref<UIElement>> _floaterInstances;  // by the handle of their binding
};
