#include "game/missions/find/FindElementHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ColorManager.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/missions/find/FindBattleElementHub.h"
#include "game/missions/find/FindFrameHub.h"
#include "game/missions/find/FindStoreElementHub.h"

namespace {

const Json::Registered<FindElementHub> registered;

}  // namespace

void FindElementHub::Describe(Type<FindElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(FindElementHub, title, description, percentage, notificationSprite, notificationLable,
              battleHub, storeHub, normalSprite, hardSprite, specialSprite);
  type.Operation("OnClick", &FindElementHub::OnClick);
}

void FindElementHub::Begin(FindFrameHub& hub, int32_t index, IFindElement& element,
                           const Ref<Sprite>& frame) {
  _findFrame = &hub;
  _findElementIndexInList = index;
  _currentElement = &element;
  SetShown(battleHub, Battle() != nullptr);
  SetShown(storeHub, Battle() == nullptr);
  SetShown(percentage, Battle() != nullptr);
  for (const Ref<Sprite>& one : {normalSprite, hardSprite, specialSprite}) SetShown(one, one == frame);
}

Ref<FindBattleElementHub> FindElementHub::Battle() const {
  return _currentElement == battleHub.Get() ? battleHub : nullptr;
}

void FindElementHub::SetupStore(FindFrameHub& hub, int32_t index,
                                std::shared_ptr<const UserFindStoreData> offer) {
  Owner().SetName(offer->offer->id);
  Begin(hub, index, *storeHub, offer->offer->randomized ? specialSprite : normalSprite);
  storeHub->Setup(*this, std::move(offer));
}

void FindElementHub::SetupBattle(FindFrameHub& hub, int32_t index,
                                 std::shared_ptr<const UserFindBattleData> battle) {
  Owner().SetName(battle->battle->ProtoID);
  Begin(hub, index, *battleHub, battle->mode == CampaignMap::NormalMode ? normalSprite : hardSprite);
  battleHub->Setup(*this, std::move(battle), {this, &FindElementHub::Expire});
}

void FindElementHub::Remember() {
  if (_findFrame) _findFrame->UpdateFindData(_findElementIndexInList);
}

void FindElementHub::Expire() {
  std::exchange(onExpired, nullptr)(*this);
}

void FindElementHub::OnClick() {
  if (!_currentElement) return;
  Remember();
  _currentElement->OnElementClick();
}

// --- texts

void FindElementHub::SetTitle(const std::string& text) {
  title->SetText(text);
}

void FindElementHub::SetDescription(const std::string& text) {
  description->SetText(text);
}

void FindElementHub::SetPercentage(float chance) {
  const GlobalConfigManager& config = App().GetGlobalConfig();
  const std::pair<float, const char*> bands[] = {{config.FindDropRateRare, "find_rare"},
                                                 {config.FindDropRateLow, "find_low"},
                                                 {config.FindDropRateMed, "find_med"},
                                                 {config.FindDropRateHigh, "find_high"},
                                                 {config.FindDropRateGuaranteed, "find_guaranteed"}};
  const auto band = std::ranges::find_if(bands, [&](const auto& one) { return chance <= one.first; });
  SetShown(percentage, band != std::end(bands));
  if (band == std::end(bands)) return;
  percentage->SetText(T(std::string("tf_") + band->second));
  const auto color = App().GetColorManager().GetColorByName(band->second);
  if (!color) return;
  percentage->SetGradientColors(color->MainColor, color->SubColor);
  percentage->SetGradient(color->Gradient);
}

void FindElementHub::SetNotificationText(const std::string& text) {
  SetShown(notificationSprite, !text.empty());
  SetShown(notificationLable, !text.empty());
  notificationLable->SetText(text);
}

void FindElementHub::SetNotificationTimeRemaining(int64_t seconds, bool battleLocked) {
  if (seconds == 0) return SetNotificationText("");
  SetNotificationText(
      T(battleLocked ? "tf_event_status_closed" : "tf_event_status_open", {{"time", DurationText(seconds)}}));
}
