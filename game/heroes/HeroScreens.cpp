#include "game/heroes/HeroScreens.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Sprite.h"
#include "game/cellar/URLHandler.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "game/ui/framework/UIManager.h"

IProfile& HeroScreens::Shown() {
  return App().GetHeroLibraryUIController().CurrentProfileInspecting();
}

std::shared_ptr<CharacterInstance> HeroScreens::HeroOf(const std::string& protoId) {
  return Shown().CharacterManager().GetCharacterByProtoId(protoId);
}

std::string HeroScreens::NameOf(const CharacterInstance& hero) {
  return T(hero.GetName());
}

std::string HeroScreens::SubnameOf(const CharacterInstance& hero) {
  return hero.GetPrototype() ? T(hero.GetPrototype()->subname) : "";
}

std::string HeroScreens::PowerTextOf(const CharacterInstance& hero) {
  return T("tf_herostats_power", {{"amount", Culture::Format(hero.GetPower())}});
}

void HeroScreens::ShowClass(const CharacterInstance& hero, const Ref<Sprite>& sign, const Ref<Sprite>& disc) {
  const BattleWords::DamageType type = hero.GetDamageType();
  if (!UIAnimationUtils::DamageTypeToSprite.contains(type)) return;
  sign->SetSpriteName(UIAnimationUtils::DamageTypeToSprite.at(type));
  disc->SetTint(UIAnimationUtils::DamageTypeToColor.at(type));
}

void HeroScreens::OpenOverlay(const char* uiKey, const std::string& protoId) {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=" + std::string(uiKey) +
      "&uirollback=safe&uiflags=Overlay&uilayer=DefaultPopoverLayer&characterProtoID=" + protoId);
}

void HeroScreens::CloseOverlay(const char* uiKey) {
  App().GetUIManager().Leave(uiKey, nullptr);
}
