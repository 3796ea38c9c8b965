#include "game/inbox/gifts/HarvestManager.h"

#include "game/cellar/LocalizationManager.h"
#include "game/cellar/ServerTime.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/ProfilePart.h"
#include "game/shell/BaseApp.h"
#include "game/ui/framework/popups/HelpersPopups.h"

static const ProfilePart<HarvestManager> part(
    {.make = [](Profile& profile) { return std::make_unique<HarvestManager>(profile); },
     .load = [](HarvestManager& harvest, Profile&,
                const Json::Value& user) { harvest.Load(user["HarvestData"]); },
     .tearDown = &HarvestManager::Teardown});

HarvestManager& Profile::HarvestManager() {
  return part.Of(*this);
}

void HarvestManager::Load(const Json::Value& harvestData) {
  if (!harvestData.IsNull()) _lastHarvestAt = harvestData["LastHarvestAt"].AsLong();
}

int32_t HarvestManager::GetSecondsLeftOnCooldown() const {
  const int64_t left =
      _lastHarvestAt + _profile.Services().config.essenceHarvestCooldownSeconds - ServerTime::Now;
  return static_cast<int32_t>(std::clamp<int64_t>(left, 0, INT32_MAX));
}

void HarvestManager::DoHarvest() {
  _profile.SendProfileTransaction("HarvestController", "OnHarvest", {},
                                  {this, &HarvestManager::OnHarvestSuccess}, WhenRefused::Say(), true);
}

void HarvestManager::OnHarvestSuccess(const Json::Value& result) {
  _profile.Services().app.GetEventManager().QueueEvent(HarvestResponseEventName, result);
  const LocalizationManager& texts = _profile.Services().texts;
  const std::string amount = std::to_string(result["Currencies"][Currency::HeroPoints].AsInt());
  Helpers::QueueBasicPopup(texts.T("tf_harvest_success_title"),
                           texts.T("tf_harvest_success_body", {{"amount", amount}}));
}
