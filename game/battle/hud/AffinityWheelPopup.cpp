#include "game/battle/hud/AffinityWheelPopup.h"

#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "game/battle/hud/AffinityWheelHub.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/ProgressionDataManager.h"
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
  // All heroes share these numbers. The "matchupBonuses" of the settings only help the AI to choose a target.
  const HeroStatsData& heroes = App().GetProgressionDataManager().HeroStatsData();
  const auto stats = heroes.GetHeroStats(heroes.MemberNames().front(), 0);
  const auto say = [](Label& label, const char* text, float share) {
    label.SetText(T(text, {{"percent", std::to_string(std::lround(share * 100))}}));
  };
  say(*strong, "battle_wheel_strong", stats->AffinityPwrBase);
  say(*weak, "battle_wheel_weak", stats->AffinityResBase);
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
