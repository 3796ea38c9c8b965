#pragma once

#include "game/data/records/Prototype.h"

// What a hero is pieced together from.
class ShardPrototype : public Prototype {
 public:
  Lower<TextId> Name;
  Lower<AssetId> SpriteName;
  Lower<AssetId> AscendedSpriteName;  // once its hero has ascended
  Lower<> SpriteAtlas;
  Lower<TextId> Description;

  static void Describe(Type<ShardPrototype>& type);
};
