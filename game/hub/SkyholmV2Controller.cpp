#include "game/hub/SkyholmV2Controller.h"

#include "engine/objects/World.h"
#include "game/app/OstrelApp.h"
#include "game/app/services/LocalizationManager.h"
#include "game/hub/SkyholmLabelUIHub.h"
#include "game/ui/framework/UIManager.h"

namespace {

constexpr int32_t roomFloaters = 10;

}  // namespace

void SkyholmV2Controller::Teardown() {
  DestroyLabels();
  _floaterInstances.clear();
  _floatersUI = nullptr;
  _app = nullptr;
}

void SkyholmV2Controller::ShowLabel(const Ref<Object>& tracked, const std::string& labelLocKey) {
  Show(SkyholmLabelUIHub::UIKey, tracked, _app->GetLocalizationManager().T(labelLocKey));
}

void SkyholmV2Controller::ShowLock(const Ref<Object>& tracked, SkyholmRoom::RequirementState state) {
  Show(SkyholmRoomLockUIHub::UIKey, tracked, state == SkyholmRoom::RequirementState::Unmet);
}

void SkyholmV2Controller::Show(const char* key, const Ref<Object>& tracked, const std::any& param) {
  if (!_floatersUI) _floatersUI = World::FindFirst<FloatersUIController>();
  if (!_floatersUI) return;
  const Ref<Object> made = _app->GetUIManager().InstantiateUIElement(key, &_floatersUI->Owner());
  const Ref<UIElement> element = made ? made->Get<UIElement>() : nullptr;
  if (!element) return;
  element->InvokeOnEnter(0, param);
  _floaterInstances[_floatersUI->BindFloaterToObject(tracked, made, roomFloaters, false)] = element;
}

void SkyholmV2Controller::DestroyLabels() {
  if (!_floatersUI) return;
  for (const auto& [handle, element] : std::exchange(_floaterInstances, {})) {
    if (!element) continue;
    element->InvokeOnExit(0, false);
    _floatersUI->UnbindFloater(handle);
    Object::Destroy(&element->Owner());
  }
}
