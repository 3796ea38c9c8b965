#include "game/heroes/ranks/HeroRankUpHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ShardPrototype.h"
#include "game/heroes/FindFrameHubParam.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/ranks/HeroRankUpStatsHUB.h"
#include "game/heroes/ranks/LegendaryHeroHUB.h"
#include "game/heroes/ranks/RankStars.h"
#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

static const Json::Registered<HeroRankUpHub> registered;

using namespace HeroScreens;

namespace {

HeroRankUpController& Ranks() {
  return App().GetHeroRankUpController();
}

Ref<HeroesSkyholmRoom> Room() {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  return hub ? As<HeroesSkyholmRoom>(hub->GetActiveRoom()) : nullptr;
}

std::string HeldOf(int64_t held, int64_t needed) {
  return Helpers::GetNumberWithAbbreviation(held) + " / " +
         (needed > 0 ? Helpers::GetNumberWithAbbreviation(needed) : T("tf_max_rank_yearbook"));
}

}  // namespace

void HeroRankUpHub::Describe(Type<HeroRankUpHub>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(HeroRankUpHub, stars, heroStarsGrid, reducedStarsPlaceHolder, shardCountLabel,
              currencyCountLabel, rankDesciption, shardsIconPlaceholder, currencyIcon, backGround,
              fancyThingOnFrame, emblem, rankUpButton, becomeALegendButton, buyButton, findButton,
              infosButton, waysToShards);
  JSON_FIELDS(HeroRankUpHub, rankUpBadge, overlayScrim, heroSprite, legendSprite, starVFX, legendaryStarVFX,
              lastStarVFX);
  type.Operation("OnRankUpClicked", &HeroRankUpHub::OnRankUpClicked);
  type.Operation("OnBecomeALegendClicked", &HeroRankUpHub::OnBecomeALegendClicked);
  type.Operation("OnBuyShards", &HeroRankUpHub::OnBuyShards);
  type.Operation("OnFindShards", &HeroRankUpHub::OnFindShards);
  type.Operation("InformationButtonClicked", &HeroRankUpHub::InformationButtonClicked);
}

void HeroRankUpHub::Setup(const CharacterInstance& hero) {
  _characterProtoID = hero.ProtoID();
  EventManager& events = App().GetEventManager();
  _heard.On(events, HeroEvents::RankUpUpdated, {this, &HeroRankUpHub::OnRankedUp});
  const auto onInventory = [this] {
    if (!_rankUpInProgress) UpdateInfo();  // otherwise, the new rank would show before its animation
  };
  _heard.On(events, InventoryManager::InventoryLoadedEventName, {this, onInventory});
  if (rankUpBadge) rankUpBadge->Setup(std::make_shared<CharacterBadgeContext>(hero.ID()));
  if (hero.IsAscended()) ShrinkHeroStars(0);
  UpdateInfo();
  UpdateLegendaryBackGround();
}

void HeroRankUpHub::Teardown() {
  if (rankUpBadge) rankUpBadge->Teardown();
}

void HeroRankUpHub::UpdateLegendaryBackGround() {
  const bool isLegend = HeroOf(_characterProtoID)->IsAscended();
  backGround->SetSpriteName(isLegend ? legendSprite : heroSprite);
  SetShown(fancyThingOnFrame, isLegend);
}

// --- what it shows

void HeroRankUpHub::UpdateInfo() {
  const auto hero = HeroOf(_characterProtoID);
  const bool isAtTop = hero->IsMaxRank(), waitsForLegend = hero->IsReadyToAscend() && !_becomedALegendClicked;
  const bool isOpen = !isAtTop && !waitsForLegend;
  const int32_t held = Ranks().GetCurrentShards(_characterProtoID, Shown());
  const bool hasShards = held >= Ranks().GetMaximumShards(_characterProtoID, Shown());

  stars->Show(hero->Rank(), waitsForLegend ? Ranks().GetRankHeroLimit() : hero->GetMaxRank());
  SetShown(currencyIcon, isOpen);
  SetShown(currencyCountLabel, isOpen);
  emblem->SetActive(isAtTop);
  SetShown(becomeALegendButton, !isAtTop && waitsForLegend);
  SetShown(rankUpButton, isOpen && hasShards);
  SetShown(findButton, isOpen && !hasShards);
  SetShown(buyButton, isOpen && !hasShards);
  buyButton->SetEnabled(AreShardsSold(_characterProtoID));
  waysToShards->Reposition();
  SetShown(infosButton, !isAtTop);
  rankDesciption->SetText(T(isAtTop     ? "hero_top_rank"
                            : !isOpen   ? "tf_max_rank"
                            : hasShards ? "tf_shards_description"
                                        : "tf_shards_description_collect"));
  ShowShards();
  if (isOpen) ShowCost();
}

void HeroRankUpHub::ShowShards() {
  shardCountLabel->SetText(HeldOf(Ranks().GetCurrentShards(_characterProtoID, Shown()),
                                  Ranks().GetMaximumShards(_characterProtoID, Shown())));
  FrameworkHelpers::ClearChildrenUnderRootObject(shardsIconPlaceholder->Owner());
  if (const auto shard = HeroOf(_characterProtoID)->GetShardPrototype())
    Helpers::CreateShardItemUIElement(App(), shardsIconPlaceholder, *shard, 0,
                                      Helpers::ElementFragmentSize::_52, false);
}

void HeroRankUpHub::ShowCost() {
  const Currency cost = Ranks().GetRankCost(_characterProtoID, Shown());
  currencyIcon->SetSpriteName(Ranks().GetCurrencySpriteName(_characterProtoID, Shown()));
  currencyCountLabel->SetText(HeldOf(App().GetProfile().GetCurrency(cost.Type), cost.Value));
  rankUpButton->UpdateCurrency(std::vector<Currency>{cost}, T("tf_rank_rank_up"), "", "",
                               {.showInvalidClickMessage = false, .currencyPrompt = true});
}

void HeroRankUpHub::ShrinkHeroStars(float seconds) {
  TweenScale::Begin(*heroStarsGrid, seconds, {0.5f, 0.5f, 1});
  TweenPosition::Begin(*heroStarsGrid, seconds, reducedStarsPlaceHolder->LocalPosition()).method =
      TweenMethod::SmoothStep;
}

// --- taps

void HeroRankUpHub::OnBuyShards() {
  BuyShards(_characterProtoID);
}

void HeroRankUpHub::OnFindShards() {
  const auto shard = HeroOf(_characterProtoID)->GetShardPrototype();
  if (shard)
    FindFrameHubParam{.findType = "Shard",
                      .findId = shard->ProtoID,
                      .findAmount = Ranks().GetMaximumShards(_characterProtoID, Shown()),
                      .findCharId = _characterProtoID}
        .Show();
}

void HeroRankUpHub::InformationButtonClicked() {
  if (HeroOf(_characterProtoID)->IsReadyToAscend()) return LegendaryHeroHUB::ShowPopup(_characterProtoID);
  Helpers::QueueBasicPopup(T("tf_frag_info_title"), T("tf_frag_info_desc"), T("tf_continue"));
}

void HeroRankUpHub::OnBecomeALegendClicked() {
  _becomedALegendClicked = true;
  ShrinkHeroStars(1);
  UpdateInfo();
}

void HeroRankUpHub::OnRankUpClicked() {
  if (std::exchange(_rankUpInProgress, true)) return;
  const auto onRefused = [this] {
    _rankUpInProgress = false;
    UpdateInfo();
    Helpers::QueueBasicPopup(T("tf_rank_rank_up"), T("hero_rank_refused"), T("tf_okay"));
  };
  Ranks().PerformRankUp(_characterProtoID, {this, onRefused});
}

// --- a new rank

void HeroRankUpHub::OnRankedUp() {
  if (!_rankUpInProgress) return UpdateInfo();  // a late reply, about another hero
  const auto hero = HeroOf(_characterProtoID);
  UISoundManager::Play("RankUp");
  if (Ranks().IsJustALegend(*hero)) {
    App().GetEventManager().QueueEvent(HeroEvents::RankUpBecomeALegend,
                                       {_characterProtoID, {this, &HeroRankUpHub::OnBecomedALegend}});
    return;
  }
  LaunchStarsVFX();
  UpdateInfo();
  if (const Ref<HeroesSkyholmRoom> room = Room()) {
    room->PlayFX(hero->IsAscended() ? "VFX_Hero_Heroic_Legendary_Flash" : "Character_Rank_Up");
    room->Act(AnimationAction::RankUp);
  }
  Start(ShowStats(1.8f));
}

void HeroRankUpHub::OnBecomedALegend() {
  App().GetEventManager().QueueEvent(HeroEvents::BecomedALegend, _characterProtoID);
  LaunchStarsVFX();
  UpdateInfo();
  Start(ShowStats(4));
}

void HeroRankUpHub::LaunchStarsVFX() {
  const auto hero = HeroOf(_characterProtoID);
  if (const Ref<Sprite> star = stars->StarOf(hero->Rank()))
    WidgetEffect::Play(hero->IsAscended() ? legendaryStarVFX : starVFX, star->Owner(), *star,
                       WidgetEffect::Position::InFront);
}

Routine HeroRankUpHub::ShowStats(float wait) {
  overlayScrim->SetActive(true);
  co_await Seconds(wait);
  overlayScrim->SetActive(false);
  const Action<> onClosed(this, &HeroRankUpHub::OnStatsClosed);
  HeroRankUpStatsHUB::ShowPopup(_characterProtoID, onClosed);
  co_await Seconds(0.2f);  // until the pop-up hides the hero
  const auto hero = HeroOf(_characterProtoID);
  const Ref<HeroesSkyholmRoom> room = Room();
  if (room && !hero->IsAscended()) room->ShowNewRank(*hero);
}

void HeroRankUpHub::OnStatsClosed() {
  _rankUpInProgress = false;
  UpdateInfo();
  if (!Ranks().IsAlmostALegend(*HeroOf(_characterProtoID))) return;
  if (const Ref<Sprite> last = stars->StarOf(Ranks().GetRankHeroLimit()))
    WidgetEffect::Play(lastStarVFX, last->Owner(), *last, WidgetEffect::Position::InFront);
}
