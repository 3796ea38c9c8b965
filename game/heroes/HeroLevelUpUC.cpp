#include "game/heroes/HeroLevelUpUC.h"

#include "game/app/Managed.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/profile/Profile.h"

static const Managed<HeroLevelUpUC> managed({.madeAnew = true, .setUp = &HeroLevelUpUC::Setup});

HeroLevelUpUC& OstrelApp::GetHeroLevelUpController() const {
  return managed.Of(*this);
}

bool HeroLevelUpUC::IsMaxLevel(std::string_view characterProtoId) const {
  Profile& profile = _app->GetProfile();
  const auto hero = profile.CharacterManager().GetCharacterByProtoId(characterProtoId);
  return hero->Level() == hero->GetMaxLevel(profile.GetMaxHeroLevel());
}

bool HeroLevelUpUC::HasEnoughXPToCoverLevelUp(std::string_view characterProtoId) const {
  Profile& profile = _app->GetProfile();
  const auto hero = profile.CharacterManager().GetCharacterByProtoId(characterProtoId);
  int64_t held = 0;
  for (const auto& [id, count] : profile.InventoryManager().XPItems.Items) {
    const auto item = _app->GetProtoDB().GetPrototype<XPItemPrototype>(id);
    if (item) held += count * hero->GetXPFromItem(*item);
  }
  return held >= hero->GetNextLevelXP();
}
