#include "game/heroes/profile/HeroProfileInspectHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/heroes/ranks/RankStars.h"
#include "game/profile/CharacterInstance.h"

static const Json::Registered<HeroProfileInspectHub> registered;

void HeroProfileInspectHub::Describe(Type<HeroProfileInspectHub>& type) {
  type.Base<HeroProfilePart>();
  JSON_FIELDS(HeroProfileInspectHub, stars, Level, backGround, fancyThingOnFrame, heroSprite, legendSprite);
}

void HeroProfileInspectHub::Setup(const CharacterInstance& hero) {
  stars->Show(hero);
  Level->SetText(T("tf_herolevel_levelbar", {{"value", Culture::Format(hero.Level())}}));
  backGround->SetSpriteName(hero.IsAscended() ? legendSprite : heroSprite);
  SetShown(fancyThingOnFrame, hero.IsAscended());
}
