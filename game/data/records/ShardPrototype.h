#pragma once

#include "game/data/records/Prototype.h"

// Players collect shards of a hero to unlock the hero, and to raise the hero's rank.
class ShardPrototype : public Prototype {
 public:
  Lower<TextId> Name;
  Lower<AssetId> SpriteName;
  Lower<AssetId> AscendedSpriteName;  // after the hero has ascended
  Lower<> SpriteAtlas;
  Lower<TextId> Description;

  static void Describe(Type<ShardPrototype>& type);
};
