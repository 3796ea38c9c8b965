#include "game/heroes/profile/HeroProfilePart.h"

void HeroProfilePart::Describe(Type<HeroProfilePart>& type) {
  type.Base<Component>();
  JSON_FIELDS(HeroProfilePart, viewer);
}
