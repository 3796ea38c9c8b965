#include "game/battle/hud/AffinityWheelPopup.h"

#include "engine/objects/References.h"
#include "game/battle/hud/AffinityWheelHub.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<AffinityWheelPopup> registered;

void AffinityWheelPopup::Describe(Type<AffinityWheelPopup>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(AffinityWheelPopup, wheel, DeltaTime);
}

std::string AffinityWheelPopup::Show() {
  return App().GetPopupManager().QueuePopup(UIKey, nullptr, UILayerEnums::DefaultScreenOverlayLayer,
                                            PopupImportance::Unimportant);
}

void AffinityWheelPopup::Setup(const PopupData&, bool) {
  Start(GoRound());
}

Routine AffinityWheelPopup::GoRound() {
  using enum BattleWords::DamageType;
  static constexpr std::array round{DamageTypeA, DamageTypeC, DamageTypeB};
  wheel->SetupDamageType(DamageTypeA);
  for (size_t step = 0;; ++step) {
    co_await Seconds(DeltaTime);
    wheel->SetupDamageType(round[step % round.size()]);
    UISoundManager::Play("AbilityIcon");
  }
}
