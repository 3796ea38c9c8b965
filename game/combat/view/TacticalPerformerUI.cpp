#include "game/combat/view/TacticalPerformerUI.h"

#include "game/cellar/LoggingManager.h"
#include "game/combat/view/TacticalPerformer.h"

static const Json::Registered<TacticalPerformerUI> registered;

void TacticalPerformerUI::TacticalPerformerUIHealthBar::Describe(Type<TacticalPerformerUIHealthBar>& type) {
  JSON_FIELDS(TacticalPerformerUIHealthBar, aspectRatio, healthBarPosition);
}

void TacticalPerformerUI::Describe(Type<TacticalPerformerUI>& type) {
  type.Base<Component>();
  JSON_FIELDS(TacticalPerformerUI, HealthBarPositionBasedOnAspectRation);
}

void TacticalPerformerUI::UpdateHealthBar(Object& model3D) const {
  const auto& bars = HealthBarPositionBasedOnAspectRation;
  const auto barFor = [&](AspectRatio::Ratio shape) {
    return std::ranges::find(bars, shape, &TacticalPerformerUIHealthBar::aspectRatio);
  };
  auto bar = barFor(AspectRatio::GetAspectRatio());
  if (bar == bars.end()) {
    LoggingManager::LogWarning(
        "TacticalPerformerUI: No information to offset with this aspect ratio fall back to 16x9");
    bar = barFor(AspectRatio::Ratio::r_16_9);
  }
  if (bar == bars.end()) {
    return LoggingManager::LogWarning(
        "TacticalPerformerUI: No information to offset with this aspect ratio for 16x9");
  }
  if (const Ref<Object> node = model3D.FindChild(TacticalPerformer::HealthBarNode))
    node->SetLocalPosition(bar->healthBarPosition);
}
