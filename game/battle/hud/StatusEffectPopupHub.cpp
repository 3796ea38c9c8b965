#include "game/battle/hud/StatusEffectPopupHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/battle/hud/CharacterStatusEffect.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/sim/CombatantInstance.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/icons/HelpersIcons.h"

namespace {

const Json::Registered<StatusEffectPopupHub> registered;

struct StatusEffectPopupHubData : IPopupData {
  std::weak_ptr<const CombatantInstance> Combatant;
};

std::string TurnsOf(const StatusEffectSnapshot& effect, const LocalizationManager& texts) {
  if (effect.LifecycleType == "OwnerLifecycle" || effect.LifecycleTicks < 1)
    return texts.T("tf_battle_turn_infinity");
  return texts.T(effect.LifecycleTicks == 1 ? "tf_battle_turn_one" : "tf_battle_turn",
                 {{"turn", std::to_string(effect.LifecycleTicks)}});
}

}  // namespace

void StatusEffectPopupHub::Describe(Type<StatusEffectPopupHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(StatusEffectPopupHub, heroName, heroSubName, heroPicture, Grid, ScrollView, StatusEffectGob,
              NoStatusEffect);
}

std::string StatusEffectPopupHub::ShowPopup(CombatantInstance& combatant) {
  const auto data = std::make_shared<StatusEffectPopupHubData>();
  data->Combatant = combatant.shared_from_this();
  return App().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::DefaultPopupLayer,
                                            PopupImportance::Unimportant);
}

void StatusEffectPopupHub::Setup(const PopupData& data, bool) {
  const auto given = Expect<StatusEffectPopupHubData>(data);
  if (const auto combatant = given ? given->Combatant.lock() : nullptr) SetData(*combatant);
}

void StatusEffectPopupHub::SetData(const CombatantInstance& combatant) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  heroName->SetText(texts.T(combatant.Name()));
  heroSubName->SetText(combatant.SubName().empty() ? "" : texts.T(combatant.SubName()));
  Helpers::AddCharacterUItoComponent({}, heroPicture, combatant.ProtoId(), combatant.Rank(),
                                     combatant.PrestigeCount(), true, false,
                                     Helpers::ElementFragmentSize::_70);

  for (const StatusEffectSnapshot& effect : CharacterStatusEffect::Displayed(combatant.GetStatusEffectList()))
    AddRow(effect);
  NoStatusEffect->SetActive(Grid->Owner().ChildCount() == 0);
  Grid->Reposition();
  Area::UpdateAnchorsBelow(Owner());
  ScrollView->ShowStart();
}

void StatusEffectPopupHub::AddRow(const StatusEffectSnapshot& effect) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  const Ref<Object> row = Object::Copy(*StatusEffectGob, &Grid->Owner());
  row->SetActive(true);
  FrameworkUIHelpers::SetSprite(row, "Icon", std::string(effect.Icon));
  FrameworkUIHelpers::SetText(row, "00_SEName", texts.T(std::string(effect.Name)));
  FrameworkUIHelpers::SetText(row, "01_SEDesc", texts.T(std::string(effect.Description)));
  FrameworkUIHelpers::SetText(row, "02_Turn", TurnsOf(effect, texts));
}
