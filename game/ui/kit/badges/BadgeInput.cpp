#include "game/ui/kit/badges/BadgeInput.h"

#include "game/common/OstrelApp.h"

void BadgeInput::Setup(const BadgeContext&, Action<int32_t> onValueChanged) {
  _onValueChanged = std::move(onValueChanged);
}

void BadgeInput::ListenTo(std::initializer_list<std::string_view> eventNames) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _heard.OnAny(app->GetEventManager(), eventNames, {this, &BadgeInput::OnEvent});
}

int32_t BadgeInput::Clamp(int64_t value, BadgeDefinition::Range range) {
  const auto [low, high] = std::minmax(range.min, range.max);
  return static_cast<int32_t>(std::clamp<int64_t>(value, low, high));
}
