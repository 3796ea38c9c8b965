#include "game/inbox/gifts/DailySpinUIHub.h"

#include "engine/objects/References.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/analytics/TrackingManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/config/RuntimeVarsManager.h"
#include "game/hub/CharacterSpawner.h"
#include "game/inbox/gifts/DailySpinRewardsPopupHub.h"
#include "game/inbox/gifts/DailySpinUIController.h"
#include "game/profile/Profile.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/store/parcels/PackRewardPopupController.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<DailySpinUIHub> registered;

namespace {

constexpr float degreesPerSector = 30, restingAlpha = 0.3f;

void FadeTo(const Ref<Widget>& widget, float duration, float alpha) {
  TweenAlpha::Begin(widget->Owner(), duration, alpha);
}

}  // namespace

void DailySpinUIHub::Describe(Type<DailySpinUIHub>& type) {
  type.Base<BaseRoomUIController>();
  JSON_FIELDS(DailySpinUIHub, characterProtoId, spinDegrees, spinnerStopTween, circleList, sectorIcons,
              sectorNodes, evening, bigRingGlowEffect, FreeSpinButton, speechBubble, silentBubble, SpinButton,
              speechBubbleText, odds);
  type.Operation("FreeSpinButtonPress", &DailySpinUIHub::FreeSpinButtonPress);
  type.Operation("CurrencyButtonPress", &DailySpinUIHub::CurrencyButtonPress);
  type.Operation("InfoButtonPress", &DailySpinUIHub::InfoButtonPress);
  type.Operation("OnLootBoxComplianceClicked", &DailySpinUIHub::OnLootBoxComplianceClicked);
}

void DailySpinUIHub::Show() {
  TrackingManager::Current().TrackUINavigationEntered("game", "dailySpin");
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=DailySpinUI&uirollback=safe&uitransition=FadeOutInViaBlackLongIn&uilayer="
      "DefaultScreenLayer");
}

DailySpinUIController& DailySpinUIHub::Controller() {
  return App().GetDailySpinUIController();
}

// --- opening and closing

void DailySpinUIHub::OnEnter(int32_t, const std::any&) {
  SetRoom("DailySpinRoom", {});
  using News = DailySpinUIController;
  EventManager& events = App().GetEventManager();
  _heard.On(events, News::DailySpinControllerInfoLoaded, {this, &DailySpinUIHub::OnInfoLoaded});
  _heard.On(events, News::DailySpinCollectSuccess, {this, &DailySpinUIHub::OnCollected});
  _heard.On(events, News::DailySpinCollectFailed, {this, &DailySpinUIHub::OnRefused});
  UITopBarHub::Show(*this, {.name = T("room_spin_name"),
                            .currencies = {"Tempus", "HeroPoints"},
                            .onBack = {this, &DailySpinUIHub::OnBackClicked}});
  App().GetMusicManager().PlayTrackIfKnown("DailySpinBGM", 0.1f);
  Start(PlayOpeningSounds());
  ResetSpinner();
  SetShown(odds, !App().GetGlobalConfig().lootBoxComplianceURL.empty());
  if (Controller().DataLoaded()) OnInfoLoaded();
  Controller().RefreshSpinData();
  App().GetRuntimeVarsManager().Reload();
  InviteHost();
}

void DailySpinUIHub::OnExit(int32_t direction) {
  BaseRoomUIController::OnExit(direction);
  const bool wasTurning = _animating;
  SetAnimating(false);
  _heard.End();
  if (!OstrelApp::Instance()) return;
  if (wasTurning && !App().IsRestarting()) Controller().ShowPrizeElsewhere();
  App().GetMusicManager().PlayTrackIfKnown("backgroundMusicAssetSkyholm");
  App().GetProfile().ProfileDataController().UnpauseAndTickCurrencyUpdate();
  if (const auto spawner = World::FindFirst<CharacterSpawner>(); spawner && _hostNode)
    spawner->Despawn(_hostNode);
}

void DailySpinUIHub::OnBackClicked() {
  if (_animating || Controller().IsSpinning()) return;
  Screens::Leave(UIKey);
}

Routine DailySpinUIHub::PlayOpeningSounds() {
  constexpr std::pair<float, const char*> sounds[] = {{0.4f, "DailySpinPanelOpen1"},
                                                      {0.5f, "DailySpinPanelOpen2"},
                                                      {0.2f, "DailySpinPanelOpen3"},
                                                      {0.2f, "DailySpinSpeechBubble"}};
  for (const auto& [pause, sound] : sounds) {
    co_await Seconds(pause);
    UISoundManager::Play(sound);
  }
}

void DailySpinUIHub::OnInfoLoaded() {
  if (!std::exchange(_sectorsLoaded, true)) SetupSectors();
  if (!_animating) UpdateSpinButtons();
}

void DailySpinUIHub::OnCollected() {
  App().GetProfile().ProfileDataController().PauseAndManuallyDecreaseCurrency(_costSnapshot);
  if (!_animating) Start(Turn());
}

void DailySpinUIHub::OnRefused() {
  ResetSpinner();
  UpdateSpinButtons();
}

// --- between turns

void DailySpinUIHub::SetupSectors() {
  const std::vector<Reward>& rewards = Controller().GetSectorRewards();
  _prizes.clear();
  for (size_t i = 0; i < sectorNodes.size(); ++i) {
    FrameworkHelpers::ClearChildrenUnderRootObject(sectorNodes[i]->Owner());
    if (i >= rewards.size()) continue;
    _prizes.push_back(Helpers::CreateItemUIElementForReward(App(), rewards[i], sectorNodes[i], sectorNodes[i],
                                                            Helpers::ElementFragmentSize::_95, false, false));
  }
  LetPrizesGlimmer();
}

void DailySpinUIHub::LetPrizesGlimmer() {
  for (const Ref<ItemRewardIconHub>& prize : _prizes) {
    if (prize) prize->SetFadeInOut(!_animating);
  }
}

void DailySpinUIHub::UpdateSpinButtons() {
  const bool isFree = Controller().FreeSpinAvailable();
  SetShown(FreeSpinButton, isFree);
  SetShown(bigRingGlowEffect, isFree);
  SetShown(SpinButton, !isFree);
  if (!isFree) {
    SpinButton->UpdateCurrency(Controller().GetCost(), T("tf_dailyspin_button_scan"), "", "",
                               {.showInvalidClickMessage = false, .currencyPrompt = true});
  }
  const bool isTurning = _animating || Controller().IsSpinning();
  FreeSpinButton->Owner().Get<Sprite>()->SetDesaturated(isTurning);
  SpinButton->SetEnableState(!isTurning, false);
  ShowRemainingTime();
}

void DailySpinUIHub::ResetSpinner() {
  SetAnimating(false);
  for (const Ref<Sprite>& ring : circleList) FadeTo(ring, 0.3f, restingAlpha);
  for (const Ref<Sprite>& icon : sectorIcons) FadeTo(icon, 0.3f, 1);
  FadeTo(evening, 1, 0);
}

void DailySpinUIHub::SetAnimating(bool animating) {
  if (std::exchange(_animating, animating) == animating) return;
  animating ? InputBlocker::PushBlock() : InputBlocker::PopBlock();
  LetPrizesGlimmer();
}

void DailySpinUIHub::OnFrame() {
  if (_sectorsLoaded && !_animating) ShowRemainingTime();
}

void DailySpinUIHub::ShowRemainingTime() {
  if (Controller().FreeSpinAvailable()) return Say(T("tf_dailyspin_speechbubble_ready"));
  const int64_t left = Controller().GetTimeTillRefresh();
  if (left <= 0) {
    _sectorsLoaded = false;  // the new day's wheel is being loaded
    return;
  }
  Say(T("tf_dailyspin_speechbubble_notready",
        {{"time", Helpers::PrettyPrintTimeString(left, true, true, true, true)}}));
}

void DailySpinUIHub::Say(const std::string& text) {
  speechBubbleText->SetText(text);
  SetShown(speechBubble, true);
  SetShown(silentBubble, false);
}

void DailySpinUIHub::InfoButtonPress() {
  Helpers::QueueBasicPopup(T("tf_dailyspin_info_title"), T("tf_dailyspin_info_desc"));
}

void DailySpinUIHub::OnLootBoxComplianceClicked() {
  PackRewardPopupController::ShowPackRewardPopup(
      T("dailyspin_odds_title"), T("dailyspin_odds_1"), T("dailyspin_odds_2"), T("dailyspin_odds_3"),
      App().GetGlobalConfig().lootBoxComplianceURL, &PopupManager::ClosePopup, T("tf_okay"),
      UILayerEnums::ConfirmationLayer, PopupImportance::Normal);
}

// --- a turn

void DailySpinUIHub::CurrencyButtonPress() {
  Spin(Controller().GetCost());
}

void DailySpinUIHub::Spin(const std::vector<Currency>& costs) {
  if (_animating || Controller().IsSpinning()) return;
  _costSnapshot = costs;
  if (_host) {
    _host->TriggerAction(AnimationAction::DailySpin);
    _host->QueueAction(AnimationAction::Idle);
  }
  Controller().CollectSpinReward();
  UpdateSpinButtons();
}

Routine DailySpinUIHub::Turn() {
  SetAnimating(true);
  SetShown(speechBubble, false);
  SetShown(silentBubble, true);
  UISoundManager::Play("DailySpinCircles");
  UISoundManager::Play("DailySpinPlanetAppear");
  FadeTo(evening, 1, 1);
  for (size_t i = circleList.size(); i-- > 0;) {
    FadeTo(circleList[i], 0.1f, 1);
    co_await Seconds(0.1f);
  }
  for (const Ref<Sprite>& icon : sectorIcons) FadeTo(icon, 0.2f, 0);

  const int32_t sector = Controller().GetCollectedSector();
  spinnerStopTween->from = Vec3(0, 0, static_cast<float>(sector) * degreesPerSector);
  spinnerStopTween->to = spinnerStopTween->from + Vec3(0, 0, spinDegrees);
  spinnerStopTween->ResetToBeginning();
  spinnerStopTween->PlayForward();
  co_await Seconds(spinnerStopTween->duration);

  Widget& prize = *sectorNodes.at(sector);
  const Vec3 size = prize.Owner().LocalScale();
  TweenScale::Begin(prize.Owner(), 0.1f, size * 1.5f);
  co_await Seconds(0.15f);
  UISoundManager::Play("DailySpinSpinnerStop");
  WidgetEffect::Play("DailySpin_Unlock", prize.Owner(), prize, WidgetEffect::Position::InFront);
  TweenScale::Begin(prize.Owner(), 0.1f, size);
  co_await Seconds(0.6f);
  ShowPrize();
}

void DailySpinUIHub::ShowPrize() {
  ResetSpinner();
  UpdateSpinButtons();
  const auto again = [this] {
    OnPrizeTaken();
    Controller().FreeSpinAvailable() ? FreeSpinButtonPress() : SpinButton->ClickHandler();
  };
  DailySpinRewardsPopupHub::ShowFromRewards(Controller().GetCollectedReward(), {this, again},
                                            {this, &DailySpinUIHub::OnPrizeTaken});
}

void DailySpinUIHub::OnPrizeTaken() {
  App().GetProfile().ProfileDataController().UnpauseAndTickCurrencyUpdate();
}

// --- the hero next to the wheel

void DailySpinUIHub::InviteHost() {
  const auto spawner = World::FindFirst<CharacterSpawner>();
  const std::vector<Ref<AmbientSpawnNode>> nodes = World::FindAll<AmbientSpawnNode>();
  const auto node = std::ranges::find(nodes, "SpinHost", [](const auto& each) { return each->NodeLocator; });
  if (!spawner || node == nodes.end()) return;
  _hostNode = *node;
  const auto host = App().GetProfile().CharacterManager().GetCharacterByProtoId(characterProtoId);
  if (host) spawner->Spawn(App().GetAssetManager(), *host, _hostNode, {this, &DailySpinUIHub::OnHostArrived});
}

void DailySpinUIHub::OnHostArrived(const Ref<Object>& figure) {
  if (figure) _host = figure->Get<CharacterAnimationController>();
}
