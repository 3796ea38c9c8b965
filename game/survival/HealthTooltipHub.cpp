#include "game/survival/HealthTooltipHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/UIRoot.h"
#include "game/battle/hud/CharacterHealthBar.h"
#include "game/battle/hud/CombatAbilityUIElement.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LocalizationManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/CharacterStatusData.h"
#include "game/common/App.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"

namespace {

const Json::Registered<HealthTooltipHub> registered;

bool IsSelectable(const MoveModel& move, int32_t rank) {
  return move.AbilityType >= AbilityMoveType::Basic && move.AbilityType <= AbilityMoveType::Epic &&
         !move.IsLockedByRank(rank);
}

// Even a move that needs no rest counts the turn in which it was used.
int32_t RestLeft(const MoveModel& move, const CharacterStatusData* status) {
  const int32_t stored = status ? status->GetAbilityCooldownOrDefault(move.Id, 0) : 0;
  return std::max(move.Cooldown == 0 ? stored - 1 : stored, 0);
}

std::string OutOf(int32_t amount, int32_t maximum) {
  return Helpers::GetNumberWithAbbreviation(amount) + "/" + Helpers::GetNumberWithAbbreviation(maximum);
}

}  // namespace

void HealthTooltipHub::Describe(Type<HealthTooltipHub>& type) {
  type.Base<TooltipHub>();
  JSON_FIELDS(HealthTooltipHub, nameTitle, hpLabel, shieldLabel, hpBar, overHpBar, shieldBar, abilityGrid,
              abilityFramePrefab);
}

void HealthTooltipHub::Setup(Vec3 tapPosition, const TooltipData& data, Action<> onClose) {
  _close = std::move(onClose);
  OstrelApp& app = *OstrelApp::Instance();
  const auto hero = app.GetProfile().CharacterManager().GetCharacterByProtoId(data.characterProtoId);
  if (!hero) return;
  nameTitle->SetText(app.GetLocalizationManager().T(hero->GetName()));
  topLevelContainer->Owner().SetPosition(
      {tapPosition.x, Within(tapPosition.y, BottomRightLimit().y, TopLeftLimit().y), 0});
  UIRoot::KeepOnScreen(topLevelContainer->Owner(), *clickBorder, 8);
  ShowStatus(*hero, app.GetSurvivalModeManager().PlayerData.TryGetCharacterStatus(hero->ID()));
}

void HealthTooltipHub::ShowStatus(const CharacterInstance& hero, const CharacterStatusData* status) {
  const int32_t maximum = std::max(hero.MaxHP(), 1);
  SetHealthBars(status ? status->Health() : maximum, status ? std::min(status->Shields(), maximum) : 0,
                maximum);
  ShowMoves(hero, status);
}

void HealthTooltipHub::SetHealthBars(int32_t health, int32_t shields, int32_t maximum) {
  const float fraction = static_cast<float>(health) / static_cast<float>(maximum);
  hpBar->SetValue(fraction);
  As<Sprite>(hpBar->foreground)
      ->SetSpriteName(fraction < CharacterHealthBar::RedPercentage      ? "survival_meter_low"
                      : fraction < CharacterHealthBar::YellowPercentage ? "survival_meter_med"
                                                                        : "survival_meter_high");
  const int32_t overheals = std::max<int32_t>(App().GetGlobalConfig().maxOverhealFactor, 1);
  overHpBar->Owner().SetActive(health > maximum);
  overHpBar->SetValue((fraction - 1) / static_cast<float>(overheals));
  shieldBar->SetValue(static_cast<float>(shields) / static_cast<float>(maximum));
  hpLabel->SetText(OutOf(health, maximum));
  shieldLabel->SetText(OutOf(shields, maximum));
}

void HealthTooltipHub::ShowMoves(const CharacterInstance& hero, const CharacterStatusData* status) {
  Object& row = abilityGrid->Owner();
  FrameworkHelpers::ClearChildrenUnderRootObject(row);
  for (const auto& move : hero.MoveList()) {
    if (!IsSelectable(*move, hero.Rank())) continue;
    const int32_t index = row.ChildCount(), rest = RestLeft(*move, status);
    const Ref<Object> icon = Object::Copy(*abilityFramePrefab, &row);
    icon->SetLocalScale(Vec3(0.5f));
    icon->Get<CombatAbilityUIElement>()->Setup(move->Icon, rest, move->Cooldown, index, rest == 0);
  }
  abilityGrid->Reposition();
}

void HeroPickerItemController::SetupHealthTooltip() {
  if (!tooltip) return;
  tooltip->tooltipDataDelegate = {this, [this] {
                                    return std::make_shared<const TooltipData>(TooltipData{
                                        .characterProtoId = _characterPrototypeID,
                                        .toolTipPrefabName = std::string(HealthTooltipHub::UIKey)});
                                  }};
}
