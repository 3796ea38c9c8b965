#include "game/battle/BattleButton.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersLookups.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/BusyIndicatorController.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/currency/CurrencyButton.h"

namespace {

const Json::Registered<BattleButton> registered;

using State = BattleButton::BattleButtonUpdateState;

constexpr std::string_view heard[] = {
    OutpostManager::CoolDownDataEventName.name, OutpostManager::MapCoolDownDataEventName.name,
    OutpostManager::ListCoolDownDataEventName.name, OutpostManager::ListMapCoolDownDataEventName.name};

std::shared_ptr<const ScriptedBattlePrototype> BattleOf(const std::string& id) {
  return App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(id);
}

State StateOf(const Allowance& allowance) {
  if (!allowance.IsUsedUp()) return State::Available;
  return allowance.more ? State::Refreshable : State::NoMorePlays;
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

// Called by SetupButton, because a screen may set up a button whose object was never active.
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

// Null if the battle is not on an open map.
const CampaignMap* BattleButton::Chapter() const {
  const auto place =
      Helpers::GetCampaignForScriptedBattle(App().GetProtoDB(), App().GetCampaignManager(), _battleId);
  return place ? &place->campaign->Maps.at(place->mapIndex) : nullptr;
}

void BattleButton::AskForCounters() {
  _counters.Ask(ServerTime::Now, {this, &BattleButton::AskForCounters});
  if (const CampaignMap* chapter = Chapter())
    App().GetProfile().OutpostManager().GetMapCoolDownData(chapter->MapSetID);
}

bool BattleButton::HandleEvent(const IEvent& event) {
  if (_battleId.empty()) return false;
  if (const auto* counters = event.Read(OutpostManager::CoolDownDataEventName)) Take(*counters);
  if (const auto* counters = event.Read(OutpostManager::MapCoolDownDataEventName)) {
    if (Take(*counters) && !_batchUpdates) App().GetProfile().OutpostManager().GetCoolDownData(_battleId);
  }
  if (const auto* list = event.Read(OutpostManager::ListCoolDownDataEventName)) {
    for (const auto& counters : *list) {
      if (Take(counters)) break;
    }
  }
  if (const auto* list = event.Read(OutpostManager::ListMapCoolDownDataEventName)) {
    for (const auto& counters : *list) {
      if (Take(counters)) break;
    }
  }
  return false;
}

// Both return false if the counters belong to something else.
bool BattleButton::Take(const OutpostManager::MapCoolDownData& counters) {
  const CampaignMap* chapter = Chapter();
  if (!chapter || chapter->MapSetID != counters.MapSetId) return false;
  _mapCooldownData = counters;
  if (_batchUpdates && _cooldownData) SetupBattleButton();  // a reset brings only the map's counters
  return true;
}

bool BattleButton::Take(const OutpostManager::CoolDownData& counters) {
  if (!_mapCooldownData || counters.BattleInstanceID != _battleId || !BattleOf(_battleId)) return false;
  _cooldownData = counters;
  if (!_batchUpdates) _counters.Ask(Moment::EndOfDay(), {this, &BattleButton::AskForCounters});
  SetupBattleButton();
  return true;
}

std::optional<Allowance> BattleButton::Today() const {
  if (!_cooldownData || !_mapCooldownData) return std::nullopt;
  return Allowance::OfBattle(*BattleOf(_battleId), *_cooldownData, Chapter(), *_mapCooldownData);
}

void BattleButton::OnFrame() {
  if (_battleId.empty() || !OstrelApp::Instance()) return;
  if (_updateTime) ShowCountdown();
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
  const Allowance allowance = *Today();
  const State state = StateOf(allowance);
  const bool isAvailable = state == State::Available;
  const bool isCentered = state == State::NoMorePlays && centeredText;
  SetShown(centeredText, isCentered);
  SetShown(text, !isCentered);
  _updateTime = state == State::Refreshable;

  if (isAvailable) {
    SetText(text, _displayText + (allowance.left ? " (" + std::to_string(*allowance.left) + ")" : ""));
    ShowPrice(_costs.empty() ? std::nullopt : std::optional(_costs.front()));
  } else if (_updateTime) {
    ShowCountdown();
    ShowPrice(allowance.more->price);
  } else {
    SetText(isCentered ? centeredText : text, T("tf_norefresh_comebacktomorrow"));
    ShowPrice(std::nullopt);
  }
  for (const Ref<CurrencyButton>& other : Tachyra) other->SetEnableState(isAvailable && !allowance.rests);

  const Ref<BattleButton> self = this;
  App().GetEventManager().TriggerEvent(BattleButtonUpdatedEvent, {_battleId, state});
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
  const std::optional<Allowance> today = Today();
  if (ui.QueueIsBusy() || ui.IsTransitioning || !today) return;
  _buttonSound->ClickSound = _originalSound;
  if (!today->IsUsedUp()) return Fight();
  today->more ? OfferMore(*today->more) : SayToComeBack();
}

void BattleButton::Fight() {
  for (const Currency& price : _costs) {
    if (!_ignoreConditions && !App().GetProfile().HasEnoughCurrency(price)) return SayWhatIsMissing(price);
  }
  _originalOnClick.Run();
}

void BattleButton::OfferMore(const RefreshOffer& offer) {
  if (!App().GetProfile().HasEnoughCurrency(offer.price)) return SayWhatIsMissing(offer.price);
  offer.Ask();
}

void BattleButton::SayWhatIsMissing(const Currency& price) {
  if (_buttonSound) _buttonSound->ClickSound = UIButtonSound::Sound::OutOfEnergy;
  TrackingManager::Current().InsufficientCurrency(_costs, _analyticsSt1, _analyticsSt2);
  CurrencyButton::PromptFor(price);
}
