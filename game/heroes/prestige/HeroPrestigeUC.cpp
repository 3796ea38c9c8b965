#include "game/heroes/prestige/HeroPrestigeUC.h"

#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/Managed.h"
#include "game/data/tables/CostManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/heroes/HeroEvents.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/popups/HelpersPopups.h"

static const Managed<HeroPrestigeUC> managed({.madeAnew = true});

HeroPrestigeUC& OstrelApp::GetHeroPrestigeController() const {
  return managed.Of(*this);
}

namespace {

// The refusal is null if the connection was lost. The player is told about that anyway.
void SayLookRefused(const Json::Value& refusal) {
  if (refusal.IsNull()) return;
  Helpers::QueueBasicPopup(T("skin_refused_title"), T("skin_refused_text"));
}

}  // namespace

std::shared_ptr<CharacterInstance> HeroPrestigeUC::HeroOf(const std::string& protoId) const {
  return App().GetProfile().CharacterManager().GetCharacterByProtoId(protoId);
}

bool HeroPrestigeUC::CanCharacterPrestige(const CharacterInstance& hero) const {
  const PrestigeConfigData& rules = App().GetProgressionDataManager().PrestigeConfigData();
  return Helpers::IsPrestigeActive() && hero.Rank() >= rules.MinRank() && hero.Level() >= rules.MinLevel() &&
         hero.PrestigeCount() < rules.MaxPrestigeTimes();
}

bool HeroPrestigeUC::CanChangeSkin(const CharacterInstance& hero) const {
  return Helpers::IsPrestigeActive() && (hero.PrestigeCount() > 0 || !hero.SkinName().empty());
}

std::vector<Currency> HeroPrestigeUC::SkinChangeCost() const {
  const PrestigeConfigData& rules = App().GetProgressionDataManager().PrestigeConfigData();
  return {{CostManager::GetCurrencyFromCurrencyProto(rules.SkinChangeCurrencyType()),
           rules.SkinChangeCurrencyAmount()}};
}

void HeroPrestigeUC::PrestigeHero(const std::string& characterProtoID, const std::vector<Currency>& costs,
                                  Action<const std::string&> failure) const {
  const auto hero = HeroOf(characterProtoID);
  TrackingManager::Current().TrackCharacterPrestiged(*hero);
  TrackingManager::Current().CharacterPrestige(*hero, costs);
  const auto done = [this](const Json::Value&) {
    App().GetEventManager().QueueEvent(PrestigeCharactersLoaded);
  };
  App().GetProfile().PrestigeHero(*hero, {this, done}, std::move(failure));
}

// After paying, the hero gets the other look at once, so that the player sees what it was for.
void HeroPrestigeUC::ActivateSkinChange(const std::string& characterProtoID,
                                        const std::vector<Currency>& costs) const {
  const auto activated = [this, characterProtoID, costs](const Json::Value&) {
    TrackingManager::Current().CharacterUnlockSkinChange(*HeroOf(characterProtoID), costs);
    ChangeSkin(characterProtoID);
  };
  App().GetProfile().ActivateHeroSkinChange(*HeroOf(characterProtoID), {this, activated}, &SayLookRefused);
}

void HeroPrestigeUC::ChangeSkin(const std::string& characterProtoID) const {
  const auto hero = HeroOf(characterProtoID);
  const std::string before = hero->SkinName();
  hero->SetNextSkin();
  TrackingManager::Current().TrackCharacterSkinChange(characterProtoID, before, hero->SkinName());
  const auto changed = [this](const Json::Value&) {
    App().GetEventManager().QueueEvent(HeroEvents::SkinChangeActivated);
  };
  const auto refused = [this, characterProtoID, before](const Json::Value& refusal) {
    HeroOf(characterProtoID)->SetSkinName(before);
    SayLookRefused(refusal);
  };
  App().GetProfile().PerformHeroSkinChange(*hero, {this, changed}, {this, refused});
}
