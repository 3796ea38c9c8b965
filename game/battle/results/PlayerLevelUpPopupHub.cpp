#include "game/battle/results/PlayerLevelUpPopupHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tweens.h"
#include "game/battle/results/PlayerLevelUpCard.h"
#include "game/battle/results/WaysOut.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/HeroLevelCostData.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/data/tables/UnlockableObjectsData.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<PlayerLevelUpPopupHub> registered;

constexpr float beat = 0.2f;

// Not every level of the player raises the limit for the heroes.
bool HeroesMayRise() {
  const OstrelApp& app = *OstrelApp::Instance();
  const HeroLevelCostData& levels = app.GetProgressionDataManager().HeroLevelCostData();
  const int32_t level = app.GetProfile().ProfileData().Level;
  const auto now = levels.GetPlayerLevelData(level);
  const auto before = levels.GetPlayerLevelData(level - app.GetProfile().NewLevels);
  return now && before && now->MaxHeroLevel > before->MaxHeroLevel;
}

}  // namespace

void PlayerLevelUpPopupHub::Describe(Type<PlayerLevelUpPopupHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(PlayerLevelUpPopupHub, levelUpAnimationVfx, levelUpBackgroundVfx, levelUpText, levelUpNumber,
              continueText, cardBG, scrimm, textVFXCenter, medal, cardTemplate, cardGrid, scrollView);
}

// If another screen is just opening, this waits for it. The player is told only once.
void PlayerLevelUpPopupHub::Show() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) {
    const std::string address =
        "ui://show?uikey=playerLevelUpPopup&uirollback=safe&uitransition=2&uilayer=185";
    FlowHelpers::CreateHandleUiUriChain(app->GetUIManager(), "Level-up", address, false)->Commit();
  }
}

void PlayerLevelUpPopupHub::OnEnter(int32_t, const std::any&) {
  levelUpNumber->SetText(std::to_string(App().GetProfile().ProfileData().Level));
  scrimm->Owner().Get<UIButton>()->SetEnabled(false);
  Start(PlayAnimations());
}

void PlayerLevelUpPopupHub::OnExit(int32_t) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->GetUIManager().KillLastUI(UIKey);
}

void PlayerLevelUpPopupHub::OnBack() {
  if (std::exchange(_isLeaving, true)) return;
  Screens::Leave(UIKey);
}

// --- the celebration

Routine PlayerLevelUpPopupHub::PlayAnimations() {
  co_await ShowLevel();
  co_await ShowCards();
  scrimm->Owner().Get<UIButton>()->SetEnabled(true);
}

Routine PlayerLevelUpPopupHub::ShowLevel() {
  WidgetEffect::Play(levelUpAnimationVfx, textVFXCenter->Owner(), *scrimm, WidgetEffect::Position::InFront);
  UISoundManager::Play("PlayerLevelUp");
  co_await Seconds(1.4f);
  PlayerLevelUpCard::PopIn(*medal);
  WidgetEffect::Play(levelUpBackgroundVfx, textVFXCenter->Owner(), *scrimm, WidgetEffect::Position::InFront);
  co_await Seconds(0.5f);
  levelUpText->Owner().SetActive(true);
  co_await Seconds(beat);
  PlayerLevelUpCard::PopIn(levelUpNumber->Owner(), 1);
  co_await Seconds(beat);
  continueText->Owner().SetActive(true);
  co_await Seconds(beat);
}

Routine PlayerLevelUpPopupHub::ShowCards() {
  cardBG->SetAlpha(0);
  cardBG->Owner().SetActive(true);
  TweenAlpha::Begin(cardBG->Owner(), beat, 1);
  co_await Seconds(beat);
  SetupCards();
  co_await Seconds(beat * static_cast<float>(_cardList.size()));
  for (const Ref<PlayerLevelUpCard>& card : _cardList) card->TweenInNumbers();
  co_await Seconds(0.22f);
  const FTUEManager& tutorial = App().GetFTUEManager();
  if (!WaysOut::AreOpen() || tutorial.IsInCorvanthFTUE() || tutorial.IsInFTUEExtra()) co_return;
  for (const Ref<PlayerLevelUpCard>& card : _cardList) card->TweenInButton();
}

void PlayerLevelUpPopupHub::SetupCards() {
  using CardType = PlayerLevelUpCard::LevelUpCardType;
  const auto add = [this](CardType type, Action<> action = {}, const UnlockableObjectEntry* room = nullptr) {
    const Ref<Object> card = Object::Copy(*cardTemplate, &cardGrid->Owner());
    card->SetActive(true);
    const float wait = beat * static_cast<float>(_cardList.size());
    _cardList.emplace_back(card->Get<PlayerLevelUpCard>())->Setup(type, std::move(action), wait, room);
  };
  const auto leaveBy = [this](const Action<>& way) {
    return Action<>(this, [this, way] {
      if (!std::exchange(_isLeaving, true)) way();
    });
  };
  add(CardType::EnergyRefill);
  add(CardType::MaxEnergyIncrease);
  if (HeroesMayRise()) add(CardType::LevelCapIncrease, leaveBy([] { WaysOut::ToHeroes(); }));

  OstrelApp& app = *OstrelApp::Instance();
  const int32_t level = app.GetProfile().ProfileData().Level, before = level - app.GetProfile().NewLevels;
  for (const auto& room : app.GetProgressionDataManager().UnlockableObjectsData().getUnlockableObjects()) {
    if (room.UnlockLevel > before && room.UnlockLevel <= level && !room.Icon.empty())
      add(CardType::SkyholmUnlock, leaveBy([id = room.ObjectId] { SkyholmState::ReturnToLookAt(id); }),
          &room);
  }
  cardGrid->Reposition();
  if (scrollView->ShouldMoveHorizontally()) scrollView->contentPivot = PivotPoint::Left;
  scrollView->ShowStart();
}
