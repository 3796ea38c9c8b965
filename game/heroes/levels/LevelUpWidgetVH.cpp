#include "game/heroes/levels/LevelUpWidgetVH.h"

#include "engine/base/Clock.h"
#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/levels/HeroLevelUpStatsHUB.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

static const Json::Registered<LevelUpWidgetVH> registered;

using namespace HeroScreens;

namespace {

constexpr float fullBarTime = 0.6f;
constexpr Color ivory{0.97f, 0.92f, 0.83f, 1}, ink{0.16f, 0.13f, 0.21f, 1};

HeroLevelUpUC& LevelUps() {
  return App().GetHeroLevelUpController();
}

// At the last level no more experience is needed, and the bar is full.
float PartOf(int64_t xp, int64_t needed) {
  return needed > 0 ? static_cast<float>(xp) / static_cast<float>(needed) : 1;
}

}  // namespace

void LevelUpWidgetVH::Describe(Type<LevelUpWidgetVH>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(LevelUpWidgetVH, levelLabel, xpLabel, levelDeltaLabel, xpDeltaLabel, currentProgress,
              previewProgress, openButton, actualLevelUpCurrencyButton, badge, backGround, buttonGlow,
              heroSprite, legendSprite, levelUpVFX);
  type.Operation("OnButtonPress", &LevelUpWidgetVH::OnButtonPress);
}

void LevelUpWidgetVH::Setup(const CharacterInstance& hero) {
  _characterProtoId = hero.ProtoID();
  Listen();
  if (badge) badge->Setup(std::make_shared<CharacterBadgeContext>(hero.ID()));
  SetWidgetState(false);
  UpdateProgressBar();
  UpdateLegendaryBackGround();
}

void LevelUpWidgetVH::Teardown() {
  if (badge) badge->Teardown();
  if (!_popupGuid.empty()) App().GetPopupManager().CancelPopup(_popupGuid);
}

void LevelUpWidgetVH::UpdateLegendaryBackGround() {
  backGround->SetSpriteName(HeroOf(_characterProtoId)->IsAscended() ? legendSprite : heroSprite);
}

void LevelUpWidgetVH::Listen() {
  EventManager& events = App().GetEventManager();
  const auto onRankUp = [this] {
    UpdateProgressBar();
    UpdateCurrencyButton();
  };
  const auto onRefused = [] {
    Helpers::QueueBasicPopup(T("hero_level_refused_title"), T("hero_level_refused"), T("tf_okay"));
  };
  _heard.On(events, HeroEvents::LevelUpToggle, {this, &LevelUpWidgetVH::SetWidgetState});
  _heard.On(events, HeroEvents::UpdateShoppingCart, {this, &LevelUpWidgetVH::OnCartChanged});
  _heard.On(events, HeroEvents::AddedToShoppingCart, {this, [this] { _playFx = true; }});
  _heard.On(events, HeroEvents::RemovedToShoppingCart, {this, [this] { _playFx = true; }});
  _heard.On(events, HeroEvents::LevelUpApplyXP, {this, &LevelUpWidgetVH::OnLearned});
  _heard.On(events, HeroEvents::LevelUp, {this, &LevelUpWidgetVH::CelebrateInTheRoom});
  _heard.On(events, HeroEvents::LevelUpTransactionFailed, {this, onRefused});
  _heard.On(events, HeroEvents::RankUpUpdated, {this, onRankUp});
}

void LevelUpWidgetVH::OnCartChanged() {
  UpdateProgressBar();
  UpdateCurrencyButton();
  if (actualLevelUpCurrencyButton->Owner().Active()) App().GetFTUEManager().TriggerEvent("ApplyLevelUp");
}

void LevelUpWidgetVH::OnLearned(const HeroEvents::LevelUpData& change) {
  if (change.characterProtoID != _characterProtoId) return;  // a late reply, about another hero
  previewProgress->SetValue(0);
  _tween.Stop();
  _tween = Start(LevelBarTween(change));
  UpdateCurrencyButton();
}

void LevelUpWidgetVH::CelebrateInTheRoom(const std::string& hero) {
  if (hero != _characterProtoId) return;
  const Ref<SkyholmState> hub = SkyholmState::Current();
  const Ref<HeroesSkyholmRoom> room = hub ? As<HeroesSkyholmRoom>(hub->GetActiveRoom()) : nullptr;
  if (!room) return;
  room->PlayFX("Character_Level_Up");
  room->Act(AnimationAction::LevelUp);
  App().GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, "CharacterLevelUp");
}

// --- the button

void LevelUpWidgetVH::SetWidgetState(bool panelOpen) {
  LevelUps().ResetShoppingCart();
  openButton->SetEnabled(!panelOpen);
  UpdateCurrencyButton();
}

void LevelUpWidgetVH::UpdateCurrencyButton() {
  const std::vector<Currency> cost{LevelUps().GetCurrencyForShoppingCart(_characterProtoId)};
  const bool isTop = LevelUps().IsMaxLevel(_characterProtoId), isPriced = !isTop && cost.front().Value > 0;
  const Ref<Label> caption = openButton->Owner().GetInTree<Label>(true);
  caption->SetText(T(isTop ? "tf_herolevel_maxlevel" : "tf_herolevel_levelup_button"));
  openButton->SetNormalSprite(isTop ? "button_quiet" : "button_go");  // at the top, it explains how to go on
  actualLevelUpCurrencyButton->UpdateCurrency(cost, T("tf_apply"), "", "",
                                              {.showInvalidClickMessage = false, .currencyPrompt = true});
  SetShown(openButton, !isPriced);
  SetShown(actualLevelUpCurrencyButton, isPriced);
  if (openButton->Enabled()) caption->SetTint(isTop ? ivory : ink);
}

void LevelUpWidgetVH::OnButtonPress() {
  if (!LevelUps().IsMaxLevel(_characterProtoId))
    return static_cast<void>(App().GetEventManager().QueueEvent(HeroEvents::LevelUpButton, true));
  GenericConfirmController::ShowPopup(
      {.title = T("tf_herolevel_maxlevel"),
       .body = T("tf_herolevel_maxlevel_desc", {{"next", LevelUps().WhatOpensMore(_characterProtoId)}}),
       .okButton = T("tf_continue"),
       .hasCancelButton = false});
}

void LevelUpWidgetVH::OnFrame() {
  if (std::exchange(_playFx, false)) ToggleButtonReadyVFX();
}

void LevelUpWidgetVH::ToggleButtonReadyVFX() {
  SetShown(buttonGlow, LevelUps().GetCurrencyForShoppingCart(_characterProtoId).Value > 0);
}

// --- the bar

void LevelUpWidgetVH::ShowLevel(int32_t level) {
  levelLabel->SetText(T("tf_herolevel_levelbar", {{"value", Culture::Format(level)}}));
}

void LevelUpWidgetVH::SetXPLabel(int64_t current, int64_t max, bool isTop) {
  xpLabel->SetText(isTop ? T("tf_fusion_max_level_banner")
                         : std::to_string(current) + "/" + std::to_string(max));
}

void LevelUpWidgetVH::UpdateProgressBar() {
  const auto hero = HeroOf(_characterProtoId);
  const HeroLevelUpUC::Potential potential = LevelUps().GetPotential(_characterProtoId);
  const int64_t applied = LevelUps().AppliedXP(_characterProtoId),
                needed = hero->GetXPToPassLevel(potential.level);
  const bool isTop = LevelUps().XPToMaxLevel(_characterProtoId) <= 0;
  ShowLevel(potential.level);
  SetXPLabel(potential.xp, needed, isTop);
  SetShown(currentProgress, hero->Level() == potential.level);
  currentProgress->SetValue(isTop ? 1 : PartOf(hero->XP(), hero->GetNextLevelXP()));
  previewProgress->SetValue(isTop ? 1 : PartOf(potential.xp, needed));
  SetShown(xpDeltaLabel, applied != 0);
  xpDeltaLabel->SetText("+" + Culture::Format(applied));
  SetShown(levelDeltaLabel, potential.level != hero->Level());
  levelDeltaLabel->SetText("+" + std::to_string(potential.level - hero->Level()));
}

// Only the first and the last level are animated. Those in between would only flicker.
Routine LevelUpWidgetVH::LevelBarTween(HeroEvents::LevelUpData change) {
  SetShown(currentProgress, true);
  SetShown(xpDeltaLabel, false);
  SetShown(levelDeltaLabel, false);
  const bool endsAtTop = LevelUps().IsMaxLevel(_characterProtoId);  // where the bar is full
  int32_t level = change.prevLevel;
  int64_t xp = change.prevXpAmount;
  while (true) {
    const bool isLast = level >= change.currentLevel;
    const int64_t needed = LevelUps().MaxXpForLevel(_characterProtoId, level),
                  end = isLast && !endsAtTop ? change.currentXpAmount : needed;
    const float begin = PartOf(xp, needed), duration = fullBarTime * std::max(1 - begin, 0.01f);
    ShowLevel(level);
    for (float time = 0; time <= duration; time += Clock::FrameTime()) {
      const float part = Lerp(begin, PartOf(end, needed), Clamp01(time / duration));
      currentProgress->SetValue(part);
      SetXPLabel(static_cast<int64_t>(part * static_cast<float>(needed)), needed, isLast && endsAtTop);
      co_await NextFrame();
    }
    if (isLast) break;
    WidgetEffect::Play(levelUpVFX, Owner(), *backGround, WidgetEffect::Position::InFront);
    currentProgress->SetValue(0);
    co_await NextFrame();
    level = change.currentLevel;
    xp = 0;
  }
  UpdateProgressBar();
  if (change.prevLevel == change.currentLevel) co_return;
  const Action<> onClosed(this, &LevelUpWidgetVH::OnStatsClosed);
  _popupGuid =
      HeroLevelUpStatsHUB::ShowPopup(_characterProtoId, change.prevLevel, change.currentLevel, onClosed);
}

void LevelUpWidgetVH::OnStatsClosed() {
  _popupGuid.clear();
  if (!App().GetProfile().ProfileData().HasSeen(FTUESeenFlags::TalentTree) &&
      App().GetSkillTreeController().CanFirstMoveGrow(*HeroOf(_characterProtoId)))
    App().GetFTUEManager().TriggerEvent("OpenTalentTree");
}
