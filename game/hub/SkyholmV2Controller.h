#pragma once

#include "game/app/EventManager.h"
#include "game/hub/SkyholmRoom.h"
#include "game/ui/floaters/FloatersUIController.h"

class OstrelApp;

// Puts the names and locks of the rooms over the hall, and takes them away again.
class SkyholmV2Controller : public Tracked {
 public:
  static constexpr EventName<> SkyholmPanStartEventName{"SkyholmPanStart"};
  static constexpr EventName<> SkyholmPanEndEventName{"SkyholmPanEnd"};

  void Setup(OstrelApp& app) { _app = &app; }
  void Teardown();

  void ShowLabel(const Ref<Object>& tracked, const std::string& labelLocKey);
  void ShowLock(const Ref<Object>& tracked, SkyholmRoom::RequirementState state);
  void DestroyLabels();
  // later: ShowEventTimer, ShowCredits

 private:
  void Show(const char* key, const Ref<Object>& tracked, const std::any& param);

  Ref<OstrelApp> _app;
  Ref<FloatersUIController> _floatersUI;
  std::map<int32_t, Ref<UIElement>> _floaterInstances;  // by the handle that they are bound under
};
