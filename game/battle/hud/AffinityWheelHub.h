#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/BattleWords.h"
#include "game/cellar/Fields.h"

class Sprite;

// The three classes in a ring, each with an arrow to the one that it beats.
class AffinityWheelHub final : public Component {
 public:
  static void Describe(Type<AffinityWheelHub>& type);

  // Highlights this class and its arrow, and dims the class that it beats. Ignores types outside the ring.
  void SetupDamageType(BattleWords::DamageType damageType);

 private:
  std::vector<Ref<Sprite>> Affinities, AffinityArrows;  // B, A, C
  std::vector<SpriteId> AffinityNames;
  SpriteId AffinityArrowHighlightName, AffinityArrowNormalName;
  std::string SelectedNameAddon;
  float AffinityArrowNotSelectedAlpha = 1, AffinityNotSelectedAlpha = 0.5f;
};
