#include "game/heroes/HeroLibraryUIController.h"

#include "engine/device/Culture.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/library/GenericHeroSelectorController.h"
#include "game/hub/SkyholmScreen.h"
#include "game/profile/Profile.h"

static const Managed<HeroLibraryUIController> managed({.madeAnew = true,
                                                       .setUp = &HeroLibraryUIController::Setup,
                                                       .tearDown = &HeroLibraryUIController::Teardown});

HeroLibraryUIController& OstrelApp::GetHeroLibraryUIController() const {
  return managed.Of(*this);
}

void HeroLibraryUIController::Setup(OstrelApp& app) {
  _heard.On(app.GetEventManager(), SkyholmScreen::SkyholmUICreatedEvent,
            {this, &HeroLibraryUIController::BeginAnew});
}

void HeroLibraryUIController::Teardown() {
  _inspected.reset();
  _heard.End();
}

// Runs whenever the home screen opens, wherever the player comes from.
void HeroLibraryUIController::BeginAnew() {
  SearchString.clear();
  DamageTypeSorting = DamageType::Unset;
  _inspected.reset();
}

// --- whose heroes are shown

IProfile& ShownProfile() {
  return App().GetHeroLibraryUIController().CurrentProfileInspecting();
}

IProfile& HeroLibraryUIController::CurrentProfileInspecting() const {
  return _inspected ? *_inspected : App().GetProfile();
}

bool HeroLibraryUIController::IsMyProfileInspecting() const {
  return &CurrentProfileInspecting() == &App().GetProfile();
}

// --- which heroes are shown

bool HeroLibraryUIController::IsFilteredHero(const CharacterPrototype* hero) const {
  if (!hero) return true;
  if (DamageTypeSorting != DamageType::Unset && hero->damageType != DamageTypeSorting) return true;
  if (SearchString.empty()) return false;
  const std::string wanted = Culture::Folded(SearchString);
  return std::ranges::none_of(std::array{hero->name, hero->subname}, [&](const std::string& id) {
    return Culture::Folded(App().GetLocalizationManager().T(id)).find(wanted) != wanted.npos;
  });
}

std::vector<std::string> HeroLibraryUIController::GetAllDisplayCharacterId() const {
  if (IsMyProfileInspecting()) return App().GetCharacterAttributeIndex().GetOwnableCharacterProtoIDs();
  std::vector<std::string> ids;
  for (const auto& hero : CurrentProfileInspecting().CharacterManager().OwnedCharacters())
    ids.push_back(hero->ProtoID());
  return ids;
}

HeroLibraryUIController::Heroes HeroLibraryUIController::GetHeroLibraryCharacterInstanceList() const {
  Heroes heroes = CurrentProfileInspecting().CharacterManager().OwnedCharacters();
  std::erase_if(heroes, [this](const auto& hero) { return IsFilteredHero(hero->GetPrototype().get()); });
  GenericHeroSelectorController::SortByPower(heroes);
  return heroes;
}

HeroLibraryUIController::Heroes HeroLibraryUIController::HeroesToLeafThrough() const {
  Heroes heroes = GetHeroLibraryCharacterInstanceList();
  std::ranges::stable_sort(heroes, {}, [this](const auto& hero) {
    return std::ranges::find(_order, hero->ID()) - _order.begin();
  });
  return heroes;
}

void HeroLibraryUIController::RememberOrder(const Heroes& heroes) {
  _order.clear();
  for (const auto& hero : heroes) _order.push_back(hero->ID());
}

bool HeroLibraryUIController::CanUnlockCharacter(std::string_view characterProtoID) const {
  return IsMyProfileInspecting() &&
         App().GetHeroRankUpController().CanUnlockCharacter(characterProtoID, App().GetProfile());
}
