#include "game/store/parcels/GachaMomentUIHub.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tweens.h"
#include "engine/toolkit/UIRoot.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/store/StoreManagerV2.h"
#include "game/store/parcels/GachaMomentRoom.h"
#include "game/store/parcels/GachaPurchaseController.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/currency/CurrencyAnimationController.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/rewards/RewardShelf.h"
#include "game/ui/kit/rewards/RewardsPopupHub.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<GachaMomentUIHub> registered;

namespace {

void FadeIn(const Ref<Component>& button, float time) {
  button->Owner().SetActive(true);
  button->Owner().Get<Widget>()->SetAlpha(0);
  TweenAlpha::Begin(button->Owner(), time, 1);
}

void ShowInPopup(const std::vector<Reward>& rewards) {
  RewardsPopupHub::ShowFromRewards(rewards, RewardsFlowType::Store, "tf_store_purchase_success", "");
}

}  // namespace

void GachaMomentUIHub::Describe(Type<GachaMomentUIHub>& type) {
  type.Base<BaseRoomUIController>();
  JSON_FIELDS(GachaMomentUIHub, vortexCenter, floaterGrid, parcel, light, rewardShelf, payButton, skipButton,
              backButton, firstTimeEnterWaitTime, maxRewardsOnDisplay, scrollFactor, maxFloaters,
              floaterRadius, floaterPeriod, floaterRotateSpeed, tweenInUITime);
  type.Operation("PurchaseButtonPressed", &GachaMomentUIHub::PurchaseButtonPressed);
  type.Operation("SkipButtonPressed", &GachaMomentUIHub::SkipButtonPressed);
}

void GachaMomentUIHub::Show(const std::string& productID) {
  GachaPurchaseController& purchase = App().GetGachaPurchaseController();
  // A payment may be confirmed on the way into a battle. No screen opens then, but a pop-up does.
  const auto tried = [&purchase] {
    purchase.gachaOpened = World::FindFirst<GachaMomentUIHub>() != nullptr;
    if (!purchase.gachaOpened) ShowInPopup(purchase.Rewards);
  };
  App().GetUIManager().Show(UIKey, productID, 0, UILayerEnums::BattleRewardsLayer, nullptr,
                            Action<>(&purchase, tried));
}

// --- opening and closing

void GachaMomentUIHub::OnEnter(int32_t, const std::any& param) {
  App().GetGachaPurchaseController().gachaOpened = true;
  const std::string* productID = Parameter::Read<std::string>(param);
  _offer = App().GetStoreManagerV2().GetOffer(productID ? *productID : "");
  if (_offer) {
    const auto onLoot = [this](const Json::Value& lootTables) {
      for (const Json::Value table : lootTables.Elements()) {
        for (const Json::Value reward : table.Elements())
          _masterLootTable.push_back(Reward::FromJson(reward));
      }
    };
    App().GetStoreManagerV2().GetPackLookIn(*_offer, {this, onLoot});
  }
  _topbarHub = UITopBarHub::Show(*this, {});
  _backButtonDefaultPos = backButton->Owner().LocalPosition();
  EventManager& events = App().GetEventManager();
  _heard.On(events, GachaMomentRoom::RoomEnterComplete, {this, &GachaMomentUIHub::OnPortalOpen});
  _heard.On(events, Profile::CurrencyChangedEventName, {this, &GachaMomentUIHub::UpdateCurrencyButton});
  _heard.On(events, Profile::ProfileLoadedEventName, {this, &GachaMomentUIHub::UpdateCurrencyButton});
  _portalOpen = !GetSkyholmState();
  SetRoom(GachaMomentRoom::RoomName, {});
  _reveal = Start(ShowFromRewards());
}

void GachaMomentUIHub::OnExit(int32_t direction) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  GachaPurchaseController& purchase = app->GetGachaPurchaseController();
  purchase.gachaOpened = false;
  // Players who leave too early, perhaps by a link, still see what was in the parcel. The pop-up waits for
  // the next screen, because it would close with this one.
  if (!std::exchange(purchase.isUnwrapped, true) && !purchase.Rewards.empty() && !app->IsRestarting()) {
    const Action<> show(&purchase, [rewards = purchase.Rewards] { ShowInPopup(rewards); });
    app->CoroutineRunner().Start(OstrelApp::DoAfterFrames(1, show));
  }
  BaseRoomUIController::OnExit(direction);
}

void GachaMomentUIHub::OnBackClicked() {
  Screens::Leave(PanelId);
}

void GachaMomentUIHub::OnPortalOpen() {
  if (!std::exchange(_portalOpen, true)) Start(ShowVortexFloaters());
}

// --- the contents

Routine GachaMomentUIHub::ShowFromRewards() {
  GachaPurchaseController& purchase = App().GetGachaPurchaseController();
  for (const Ref<Component>& control :
       std::initializer_list<Ref<Component>>{payButton, backButton, skipButton, _topbarHub})
    SetShown(control, false);
  if (purchase.waitingOnTransaction || !purchase.isUnwrapped) ShowParcel();
  while (purchase.waitingOnTransaction || !_portalOpen) co_await NextFrame();
  if (purchase.isUnwrapped) {  // the player has come back to this screen
    SkipButtonPressed();
    co_return;
  }
  if (std::exchange(_isFirstReveal, false)) {
    co_await Seconds(firstTimeEnterWaitTime);
  } else if (App().GetProfile().ProfileData().HasSeen(FTUESeenFlags::FTUEStore)) {
    FadeIn(skipButton, tweenInUITime);
  }
  FillShelf();
  const int32_t count = rewardShelf->CardPositionGrid->Owner().ChildCount();
  for (int32_t i = 0; i < count; ++i) {
    const Ref<Object> card = &rewardShelf->CardPositionGrid->Owner().Child(i);
    _snaps.push_back(Start(PlaySnapEffect(card, i, i + 1 == count)));
  }
  if (count == 0) TweenInUI();
}

void GachaMomentUIHub::ShowParcel() {
  _rays.End();
  if (!_offer) return;
  parcel->GetInTree<SmartUITexture>(true)->SetTextureName(_offer->spriteName);
  parcel->SetActive(true);
  parcel->SetLocalScale(Vec3(0.7f));
  parcel->Get<Widget>()->SetAlpha(0);
  TweenScale::Begin(*parcel, 0.3f, Vec3(1)).method = TweenMethod::CubicOut;
  TweenAlpha::Begin(*parcel, 0.15f, 1);
  _shaking = Start(ShakeParcel());
}

// Shakes the parcel harder and harder, until its contents come out.
Routine GachaMomentUIHub::ShakeParcel() {
  constexpr float between = 0.8f, strongest = 2.8f;
  for (float time = 0;; time += Clock::FrameTime()) {
    const float swell = std::sin(time / between * 3.1416f);
    const float jolt = swell * swell * std::min(0.2f + time / strongest, 1.0f);
    parcel->SetLocalRotation(FromEuler({0, 0, 8 * jolt * std::sin(time * 40)}));
    co_await NextFrame();
  }
}

void GachaMomentUIHub::OpenParcel() {
  _shaking.Stop();
  TweenScale::Begin(*parcel, 0.25f, Vec3(1.6f)).method = TweenMethod::CubicOut;
  TweenAlpha::Begin(*parcel, 0.25f, 0);
  if (!App().GetGachaPurchaseController().Rewards.empty())
    _rays.Play("VFX_Reward_PopUp_Impact", light->Owner(), *light);
}

void GachaMomentUIHub::FillShelf() {
  const std::vector<Reward>& rewards = App().GetGachaPurchaseController().Rewards;
  rewardShelf->Fill(rewards, RewardShelf::Icons::ShowAtOnce, true);
  if (_topbarHub) _topbarHub->ShowCurrenciesOf(_offer ? _offer->Price() : std::vector<Currency>(), rewards);
}

void GachaMomentUIHub::ClearCards() {
  for (RoutineHandle& snap : _snaps) snap.Stop();
  _snaps.clear();
  for (Object* holder : {vortexCenter.Get(), &rewardShelf->CardPositionGrid->Owner()}) {
    while (holder->ChildCount() > 0) Object::Destroy(&holder->Child(0));
  }
}

// The card appears in the middle, grows, and moves to its place in the row.
Routine GachaMomentUIHub::PlaySnapEffect(Ref<Object> card, int32_t place, bool isLast) {
  constexpr float between = 0.75f, first = 0.1f;
  const Ref<Object> body = card->FindChild("Body");
  const Ref<Widget> look = body->Get<Widget>();
  const Vec3 home = body->LocalPosition();
  Widget::AddDepth(*body, 10 * place);  // on its way, it passes in front of the earlier ones
  body->SetParent(vortexCenter, false);
  body->SetLocalPosition(Vec3(0));
  body->SetLocalScale({0.01f, 0.01f, 1});
  look->SetAlpha(0);

  co_await Seconds(first + static_cast<float>(place) * between);
  const Ref<CurrencyAnimationController> amount = card->Get<CurrencyAnimationController>();
  if (amount) amount->SetVisible(false);  // not before the wait, because its first frame would show it again
  if (place == 0) OpenParcel();
  App().GetUISoundManager().PlaySound("GachaRewardSpawn");
  look->SetAlpha(1);
  TweenScale::Begin(*body, 0.25f, {2, 2, 1}).method = TweenMethod::CubicOut;
  co_await Seconds(0.6f);

  body->SetParent(card);
  App().GetUISoundManager().PlaySound("GachaRewardClunk");
  TweenScale::Begin(*body, 0.2f, Vec3(1)).method = TweenMethod::CubicIn;
  TweenPosition::Begin(*body, 0.2f, home).method = TweenMethod::CubicIn;
  co_await Seconds(0.2f);
  if (const auto icon = card->Get<ItemRewardIconHub>())
    icon->TriggerFlashAnimation("VFX_Gacha_Reward_Impact_Flash");
  if (amount) amount->SetVisible(true, {}, true);
  if (place >= maxRewardsOnDisplay) rewardShelf->RewardScrollList->SetCurrentMomentum({scrollFactor, 0, 0});
  if (isLast) TweenInUI();
}

void GachaMomentUIHub::TweenInUI() {
  OpenParcel();
  App().GetGachaPurchaseController().isUnwrapped = true;
  SetShown(skipButton, false);
  SetShown(backButton, true);
  UpdateCurrencyButton();
  const bool isAlone = !CanBuyAnother();
  isAlone ? SetShown(payButton, false) : FadeIn(payButton, tweenInUITime);
  const Vec3 place(isAlone ? 0 : _backButtonDefaultPos.x, _backButtonDefaultPos.y, 0);
  backButton->Owner().SetLocalPosition(place - Vec3(0, 100, 0));
  TweenPosition::Begin(backButton->Owner(), tweenInUITime, place).method = TweenMethod::CubicOut;
  App().GetFTUEManager().TriggerEvent("FirstGachaPurchaseBackOut");
  if (!_topbarHub) return;
  _topbarHub->Owner().SetActive(true);
  _topbarHub->tweenInFromTop(tweenInUITime);
}

void GachaMomentUIHub::SkipButtonPressed() {
  ClearCards();
  FillShelf();
  rewardShelf->CountUp(true);
  TweenInUI();
}

// --- buying another one

bool GachaMomentUIHub::CanBuyAnother() const {
  const StoreManagerV2& store = App().GetStoreManagerV2();
  return _offer && !_offer->IsIAP() &&
         App().GetProfile().ProfileData().HasSeen(FTUESeenFlags::CharacterUnlock) &&
         !store.isOfferOutOfStock(_offer) && !StoreManagerV2::IsOfferExpired(*_offer) &&
         !store.IsSpecialOfferAndUnavailable(*_offer);
}

void GachaMomentUIHub::UpdateCurrencyButton() {
  if (!_offer || !_offer->cost) return;
  payButton->UpdateCurrency(_offer->Price(), T("store_buy_again"), TrackingManager::st1Economy, _offer->id,
                            {.showInvalidClickMessage = false});
}

void GachaMomentUIHub::PurchaseButtonPressed() {
  GachaPurchaseController& purchase = App().GetGachaPurchaseController();
  if (purchase.waitingOnTransaction || !CanBuyAnother()) return;
  ClearCards();
  purchase.PurchaseOffer(_offer);
  _reveal.Stop();
  _reveal = Start(ShowFromRewards());
}

// --- other possible contents

void GachaMomentUIHub::OnFrame() {
  const Quat turn = FromEuler({0, 0, Clock::FrameTime() * floaterRotateSpeed});
  floaterGrid->SetLocalRotation(turn * floaterGrid->LocalRotation());
  PutParcelOnBarrel();
}

// The shape of the window decides where on the screen the barrel is.
void GachaMomentUIHub::PutParcelOnBarrel() {
  const Ref<SkyholmRoom> room = GetSkyholmRoom();
  const Ref<Object> barrel = room ? room->Owner().FindChild("Barrel") : nullptr;
  const Ref<Camera> camera = Camera::Main();
  if (!barrel || !camera) return;
  const Vec2 seen(camera->WorldToViewport(barrel->Position()));
  const Rect screen = UIRoot::VisiblePart();
  parcel->SetLocalPosition({screen.x + screen.w * seen.x, screen.y + screen.h * seen.y, 0});
}

Routine GachaMomentUIHub::ShowVortexFloaters() {
  while (!_masterLootTable.empty()) {
    while (_numFloaters > maxFloaters) co_await NextFrame();
    const Reward& reward = _masterLootTable[Random::Range(0, static_cast<int32_t>(_masterLootTable.size()))];
    const auto holder = floaterGrid->Get<Widget>();
    const auto icon = Helpers::CreateItemUIElementForReward(App(), reward, holder, holder,
                                                            Helpers::ElementFragmentSize::_95, false, false,
                                                            Helpers::DecoratorMask::NONE);
    if (icon) Start(FloatOutAndBack(&icon->Owner()));
    co_await Seconds(_numFloaters >= 5 ? Random::Range(0.0f, 0.5f) : Random::Range(0.05f, 0.15f));
  }
}

Routine GachaMomentUIHub::FloatOutAndBack(Ref<Object> floater) {
  ++_numFloaters;
  // A gamepad would stop at them on its way to the buttons.
  for (const Ref<BoxCollider>& finger : floater->GetAllInTree<BoxCollider>(true)) finger->SetEnabled(false);
  const float angle = Random::Range(0.0f, 6.283f), half = floaterPeriod / 2;
  const Vec3 away = Vec3(std::sin(angle), std::cos(angle), 0) * floaterRadius;
  floater->SetLocalPosition(Vec3(0));
  floater->SetLocalScale({0.3f, 0.3f, 1});
  const Ref<Widget> look = floater->GetInTree<Widget>();
  look->SetAlpha(0.1f);
  TweenAlpha::Begin(look->Owner(), half, 0.5f);
  TweenScale::Begin(*floater, half, Vec3(1));
  TweenPosition::Begin(*floater, half, away).method = TweenMethod::CubicOut;
  co_await Seconds(half);
  TweenAlpha::Begin(look->Owner(), half, 0);
  TweenScale::Begin(*floater, half, {0.3f, 0.3f, 1});
  TweenPosition::Begin(*floater, half, Vec3(0)).method = TweenMethod::CubicIn;
  co_await Seconds(half);
  Object::Destroy(floater);
  --_numFloaters;
}
