#pragma once

#include "engine/objects/Object.h"
#include "json/Enum.h"

class CharacterInstance;

// A part of a hero's page, in a layout of its own that the page uses. The page shows the parts that are meant
// for whoever looks, sets them up when it is entered, and tears them down when it is left. What happens in
// between they hear from HeroEvents.
class HeroProfilePart : public Component {
 public:
  JSON_MEMBER_ENUM(Viewer, Everybody, Owner, Guest);  // a guest looks at another player's heroes
  static void Describe(Type<HeroProfilePart>& type);

  Viewer viewer = Viewer::Everybody;

  virtual void Setup(
      const CharacterInstance& hero) = 0;  // look it up again by its id: every load makes it anew
  virtual void Teardown() {}
  virtual void UpdateLegendaryBackGround() {}  // the hero has become a legend
};
