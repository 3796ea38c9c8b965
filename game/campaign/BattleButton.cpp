#include "game/campaign/BattleButton.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/Helpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/BusyIndicatorController.h"
#include "game/ui/framework/popups/GenericPurchaseController.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"

namespace {

const Json::Registered<BattleButton> registered;

using State = BattleButton::BattleButtonUpdateState;

constexpr std::string_view heard[] = {
    OutpostManager::CoolDownDataEventName.name, OutpostManager::MapCoolDownDataEventName.name,
    OutpostManager::ListCoolDownDataEventName.name, OutpostManager::ListMapCoolDownDataEventName.name};
constexpr float patience = 3;  // seconds, after which counters that have not come are asked for again

std::shared_ptr<const ScriptedBattlePrototype> BattleOf(const std::string& id) {
  return App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(id);
}

bool IsBelow(int32_t count, int32_t maximum) {
  return maximum == -1 || count < maximum;
}

void SetText(const Ref<Label>& label, const std::string& text) {
  if (label) label->SetText(text);
}

void SayToComeBack() {
  const std::string time =
      Helpers::PrettyPrintTimeString(Helpers::GetEndOfDayTimeLeft(App()), true, true, true, true);
  Helpers::QueueBasicPopup(T("tf_norefresh_title"), T("tf_norefresh_body", {{"time", time}}), T("tf_okay"));
}

}  // namespace

void BattleButton::Describe(Type<BattleButton>& type) {
  type.Base<Component>();
  JSON_FIELDS(BattleButton, button, Tachyra, costLabel, icon, background, text, centeredText, Loading);
}

// A screen may set up a button that has never been switched on.
void BattleButton::RememberLayout() {
  if (!OstrelApp::Instance() || std::exchange(_remembered, true)) return;
  for (const std::string_view name : heard) App().GetEventManager().AddListener(this, name);
  if (!button) return;
  _buttonSound = Owner().GetInTree<UIButtonSound>(true);
  if (!_buttonSound) _buttonSound = &button->Owner().Add<UIButtonSound>();
  _originalSound = _buttonSound->ClickSound;
  _originalOnClick = button->onClick;
}

void BattleButton::OnDestroyed() {
  if (!_remembered || !OstrelApp::Instance()) return;
  for (const std::string_view name : heard) App().GetEventManager().DetachListener(this, name);
}

void BattleButton::SetupButton(const std::string& battleProtoId, const std::string& displayText,
                               const std::string& analyticsSt1, const std::string& analyticsSt2,
                               bool ignoreConditions, bool batchCooldown) {
  RememberLayout();
  if (button) {
    _buttonSound->ClickSound = _originalSound;
    button->onClick.Set({this, &BattleButton::ClickHandler});
    button->isClickEnabled = false;
  }
  _battleId = battleProtoId;
  _displayText = displayText;
  _analyticsSt1 = analyticsSt1;
  _analyticsSt2 = analyticsSt2;
  _ignoreConditions = ignoreConditions;
  _batchUpdates = batchCooldown;
  const auto battle = BattleOf(_battleId);
  _costs = battle ? Helpers::GetBattleCost(*battle, nullptr) : std::vector<Currency>();
  _cooldownData.reset();
  _mapCooldownData.reset();
  _updateTime = false;

  SetText(text, "");
  SetShown(centeredText, false);
  ShowPrice(std::nullopt);
  ShowLoading(true);
  if (!_batchUpdates) AskForCounters();
}

// --- the counters

// Null while the battle lies on no map that is open.
const CampaignMap* BattleButton::Chapter() const {
  const auto place =
      Helpers::GetCampaignForScriptedBattle(App().GetProtoDB(), App().GetCampaignManager(), _battleId);
  return place ? &place->campaign->Maps.at(place->mapIndex) : nullptr;
}

void BattleButton::AskForCounters() {
  _askAgainAt = Clock::Time() + patience;
  if (const CampaignMap* chapter = Chapter())
    App().GetProfile().OutpostManager().GetMapCoolDownData(chapter->MapSetID);
}

bool BattleButton::HandleEvent(const IEvent& event) {
  if (_battleId.empty()) return false;
  if (const auto* counters = event.Read(OutpostManager::CoolDownDataEventName)) Take(*counters);
  if (const auto* counters = event.Read(OutpostManager::MapCoolDownDataEventName)) {
    if (Take(*counters) && !_batchUpdates) App().GetProfile().OutpostManager().GetCoolDownData(_battleId);
  }
  if (const auto* list = event.Read(OutpostManager::ListCoolDownDataEventName))
    std::ranges::any_of(*list, [this](const auto& counters) { return Take(counters); });
  if (const auto* list = event.Read(OutpostManager::ListMapCoolDownDataEventName))
    std::ranges::any_of(*list, [this](const auto& counters) { return Take(counters); });
  return false;
}

// Each false for counters that are not its own.
bool BattleButton::Take(const OutpostManager::MapCoolDownData& counters) {
  const CampaignMap* chapter = Chapter();
  if (!chapter || chapter->MapSetID != counters.MapSetId) return false;
  _mapCooldownData = counters;
  if (_batchUpdates && _cooldownData) SetupBattleButton();  // nobody asks for the battle's after a reset
  return true;
}

bool BattleButton::Take(const OutpostManager::CoolDownData& counters) {
  if (!_mapCooldownData || counters.BattleInstanceID != _battleId || !BattleOf(_battleId)) return false;
  _cooldownData = counters;
  _askAgainAt.reset();
  _dayEnd = Helpers::GetEndOfDayTime(App());
  SetupBattleButton();
  return true;
}

// The limit of a map holds in place of that of its battles.
BattleButton::Allowance BattleButton::Count() const {
  const auto tell = [](int32_t playsLeft, bool canBuyMore, bool isMapLimited) {
    const State state = playsLeft > 0 ? State::Available
                        : canBuyMore  ? State::Refreshable
                                      : State::NoMorePlays;
    return Allowance{state, playsLeft, isMapLimited};
  };
  if (const CampaignMap* chapter = Chapter(); chapter && chapter->DailyMaximum > 0) {
    return tell(chapter->DailyMaximum - _mapCooldownData->DailyBattlesFought,
                IsBelow(_mapCooldownData->ResetCount, chapter->MaximumResets), true);
  }
  const auto battle = BattleOf(_battleId);
  if (battle->DailyMaximum == 0) return {State::Available, std::nullopt, false};
  const int32_t refreshes = _cooldownData->DailyRefreshCount;
  return tell(battle->DailyMaximum * (refreshes + 1) - _cooldownData->DailyBattleFought,
              IsBelow(refreshes, battle->RefreshMaximum), false);
}

Currency BattleButton::Offer(const Allowance& allowance) const {
  if (allowance.isMapLimited) {
    const CampaignMap& chapter = *Chapter();
    return {CostManager::GetCurrencyFromCurrencyProto(chapter.ResetCountCurrencyId),
            chapter.ResetCountCurrencyValue};
  }
  const std::vector<Currency> cost =
      App()
          .GetProgressionDataManager()
          .BattleRefreshCostData()
          .GetRefreshCost(App().GetProtoDB(), _battleId, _cooldownData->DailyRefreshCount + 1)
          .AsList();
  return cost.empty() ? Currency() : cost.front();
}

void BattleButton::OnFrame() {
  if (_battleId.empty() || !OstrelApp::Instance()) return;
  if (_updateTime) ShowCountdown();
  const bool isDayOver = _cooldownData && ServerTime::Now > _dayEnd;
  if (_batchUpdates || !(_askAgainAt ? Clock::Time() >= *_askAgainAt : isDayOver)) return;
  AskForCounters();
}

// --- what it shows

void BattleButton::ShowLoading(bool isLoading) {
  if (!Loading) return;
  SetShown(Loading, isLoading);
  if (background) background->SetEnabled(!isLoading);
  for (const Ref<CurrencyButton>& other : Tachyra) {
    if (isLoading) other->SetEnableState(false);
    other->SetVisible(!isLoading);
  }
}

void BattleButton::SetupBattleButton() {
  ShowLoading(false);
  const Allowance allowance = Count();
  const bool isAvailable = allowance.state == State::Available;
  const bool isCentered = allowance.state == State::NoMorePlays && centeredText;
  SetShown(centeredText, isCentered);
  SetShown(text, !isCentered);
  _updateTime = allowance.state == State::Refreshable;

  if (isAvailable) {
    SetText(text,
            _displayText + (allowance.playsLeft ? " (" + std::to_string(*allowance.playsLeft) + ")" : ""));
    ShowPrice(_costs.empty() ? std::nullopt : std::optional(_costs.front()));
  } else if (_updateTime) {
    ShowCountdown();
    ShowPrice(Offer(allowance));
  } else {
    SetText(isCentered ? centeredText : text, T("tf_norefresh_comebacktomorrow"));
    ShowPrice(std::nullopt);
  }
  const bool mapRests = _mapCooldownData->CooldownEndTime > ServerTime::Now;
  for (const Ref<CurrencyButton>& other : Tachyra) other->SetEnableState(isAvailable && !mapRests);

  const Ref<BattleButton> self = this;
  App().GetEventManager().TriggerEvent(BattleButtonUpdatedEvent, {_battleId, allowance.state});
  if (self) SetEnableState(true);
}

void BattleButton::ShowPrice(const std::optional<Currency>& price) {
  const auto currency = price ? CurrencyPrototype::GetCurrency(App().GetCharacterAttributeIndex(),
                                                               App().GetProtoDB(), price->Type)
                              : nullptr;
  SetShown(costLabel, price.has_value());
  SetShown(icon, currency != nullptr);
  if (!price) return;
  SetText(costLabel, price->Value < 1
                         ? T("tf_cost_free")
                         : FrameworkUIHelpers::LocalizePrice(App().GetLocalizationManager(), price->Value));
  if (icon && currency) icon->SetSpriteName(currency->SpriteName);
}

void BattleButton::ShowCountdown() {
  const int64_t seconds = Helpers::GetEndOfDayTimeLeft(App());
  SetText(text, DurationText(seconds) + " " + T("tf_refresh"));
}

void BattleButton::SetEnableState(bool enabled) {
  for (const Ref<Sprite>& sprite : {background, icon}) {
    if (sprite) sprite->SetDesaturated(!enabled);
  }
  if (button) button->isClickEnabled = enabled;
}

void BattleButton::SetVisible(bool visible) {
  for (const Ref<Component>& part :
       std::initializer_list<Ref<Component>>{background, costLabel, icon, text, button}) {
    if (part) part->SetEnabled(visible);
  }
}

// --- a click

void BattleButton::ClickHandler() {
  const UIManager& ui = App().GetUIManager();
  if (ui.QueueIsBusy() || ui.IsTransitioning || !_cooldownData) return;
  const Allowance allowance = Count();
  if (allowance.state == State::Available) return Fight();
  allowance.state == State::Refreshable ? OfferMore(allowance) : SayToComeBack();
}

void BattleButton::Fight() {
  for (const Currency& price : _costs) {
    if (!_ignoreConditions && !App().GetProfile().HasEnoughCurrency(price)) return SayWhatIsMissing(price);
  }
  _originalOnClick.Run();
}

void BattleButton::OfferMore(const Allowance& allowance) {
  const Currency price = Offer(allowance);
  if (!App().GetProfile().HasEnoughCurrency(price)) return SayWhatIsMissing(price);
  const std::string mapSetId = allowance.isMapLimited ? std::string(Chapter()->MapSetID) : "";
  const auto buy = [price, mapSetId, battleId = _battleId](PopupBehaviour& popup) {
    PopupManager::ClosePopup(popup);
    OutpostManager& battles = App().GetProfile().OutpostManager();
    mapSetId.empty() ? battles.RefreshBattle(battleId, price) : battles.ResetMapBattleCount(mapSetId, price);
  };
  GenericPurchaseController::ShowPopup(T("tf_battlerefresh_info_title"), T("tf_battlerefresh_info_body"), "",
                                       {price}, buy, T("tf_refresh"), &PopupManager::ClosePopup,
                                       T("tf_cancel"), "", -1, {}, PopupImportance::PurchaseAction);
}

void BattleButton::SayWhatIsMissing(const Currency& price) {
  if (_buttonSound) _buttonSound->ClickSound = UIButtonSound::Sound::OutOfEnergy;
  TrackingManager::Current().InsufficientCurrency(_costs, _analyticsSt1, _analyticsSt2);
  CurrencyButton::PromptFor(price);
}
