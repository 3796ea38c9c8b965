#pragma once

#include "engine/objects/Object.h"
#include "json/Enum.h"

class CharacterInstance;

// A part of a hero's page, with a layout of its own that the page includes. The page shows the parts that are
// meant for this viewer. It sets them up when it opens, and tears them down when it closes. In between, they
// react to HeroEvents.
class HeroProfilePart : public Component {
 public:
  JSON_MEMBER_ENUM(Viewer, Everybody, Owner, Guest);  // a guest looks at another player's heroes
  static void Describe(Type<HeroProfilePart>& type);

  Viewer viewer = Viewer::Everybody;

  virtual void Setup(const CharacterInstance& hero) = 0;  // keep only its id: every load replaces the heroes
  virtual void Teardown() {}
  virtual void UpdateLegendaryBackGround() {}  // the hero has become a legend
};
