#include "game/hub/SkyholmV2Controller.h"

#include "engine/objects/World.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/hub/SkyholmLabelUIHub.h"
#include "game/hub/SkyholmRoomLockUIHub.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Managed<SkyholmV2Controller> managed({.madeAnew = true,
                                                   .tearDown = &SkyholmV2Controller::Teardown});

SkyholmV2Controller& OstrelApp::GetSkyholmController() const {
  return managed.Of(*this);
}

static constexpr int32_t roomFloaters = 10;

void SkyholmV2Controller::Teardown() {
  DestroyLabels();
  _floaterInstances.clear();
  _floatersUI = nullptr;
}

void SkyholmV2Controller::ShowLabel(const Ref<Object>& tracked, const std::string& labelLocKey,
                                    const std::string& uiKey) {
  const SkyholmLabelUIHub::SkyholmLabelParams params{&App().GetEventManager(), T(labelLocKey)};
  ShowFloater(uiKey.c_str(), tracked, params);
}

// A single tap on a lock that can be opened pays for it, so the lock shows the price.
void SkyholmV2Controller::ShowLock(const Ref<Object>& tracked, SkyholmRoom::RequirementState requirementState,
                                   const std::vector<Currency>& price) {
  const bool isLocked = requirementState == SkyholmRoom::RequirementState::Unmet;
  const auto lock = As<SkyholmRoomLockUIHub>(ShowFloater(SkyholmRoomLockUIHub::UIKey, tracked, isLocked));
  if (lock && !isLocked && !price.empty()) lock->ShowPrice(price);
}

Ref<UIElement> SkyholmV2Controller::ShowFloater(const char* key, const Ref<Object>& tracked,
                                                const std::any& param) {
  if (!_floatersUI) _floatersUI = World::FindFirst<FloatersUIController>();
  const Ref<UIElement> element = _floatersUI ? Enter(key, &_floatersUI->Owner(), param) : nullptr;
  if (!element) return nullptr;
  // A tap on it is a tap on its room.
  const Ref<SkyholmRoom> room = tracked->GetInParents<SkyholmRoom>();
  if (const auto button = element->Owner().GetInTree<UIButton>(); button && room)
    button->onClick.Set({room.Get(), &SkyholmRoom::OnClick});
  _floaterInstances[_floatersUI->BindFloaterToObject(tracked, &element->Owner(), roomFloaters, false)] =
      element;
  return element;
}

Ref<UIElement> SkyholmV2Controller::Enter(const char* key, const Ref<Object>& parent, const std::any& param) {
  const Ref<Object> made = App().GetUIManager().InstantiateUIElement(key, parent);
  const Ref<UIElement> element = made ? made->Get<UIElement>() : nullptr;
  if (element) element->InvokeOnEnter(0, param);
  return element;
}

void SkyholmV2Controller::DestroyLabels() {
  for (const auto& [handle, element] : std::exchange(_floaterInstances, {})) {
    if (!element) continue;
    element->InvokeOnExit(0, false);
    if (_floatersUI) _floatersUI->UnbindFloater(handle);
    Object::Destroy(&element->Owner());
  }
}
