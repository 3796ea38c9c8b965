#include "game/battle/hud/AffinityWheelPopup.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "game/battle/hud/AffinityWheelHub.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<AffinityWheelPopup> registered;

void AffinityWheelPopup::Describe(Type<AffinityWheelPopup>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(AffinityWheelPopup, wheel, strong, weak, DeltaTime);
}

std::string AffinityWheelPopup::Show() {
  return App().GetPopupManager().QueuePopup(UIKey, nullptr, UILayerEnums::DefaultScreenOverlayLayer,
                                            PopupImportance::Unimportant);
}

void AffinityWheelPopup::Setup(const PopupData&, bool) {
  const std::map<AttackSeverity, float>& bonuses = App().GetGlobalConfig().matchupBonuses;
  const auto say = [&](Label& label, const char* text, AttackSeverity severity) {
    const auto bonus = bonuses.find(severity);
    const float change = bonus == bonuses.end() ? 0 : std::abs(bonus->second - 1);
    label.SetText(T(text, {{"percent", std::to_string(std::lround(change * 100))}}));
  };
  say(*strong, "battle_wheel_strong", AttackSeverity::Strong);
  say(*weak, "battle_wheel_weak", AttackSeverity::Weak);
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
