#pragma once

#include "engine/objects/References.h"

class ItemRewardIconHub;
class Label;
class Sprite;

// Shows next to the icon of a hero's shards how many the player has, and how many the next rank takes, if the
// icon's ShowShardCount is set.
class HeroShardHub final : public Component {
 public:
  static void Describe(Type<HeroShardHub>& type);

 private:
  void OnDataSet(const Ref<ItemRewardIconHub>& icon);

  Ref<Sprite> shardQuantityBar;
  Ref<Label> shardQuantity;
};
