#pragma once

#include "engine/objects/References.h"

class ItemRewardIconHub;
class Label;
class Sprite;

// Beside the icon of a hero's shards: how many the player has of those that the next rank takes, where
// whoever made the icon wants that to be seen.
class HeroShardHub final : public Component {
 public:
  static void Describe(Type<HeroShardHub>& type);

 private:
  void OnDataSet(const Ref<ItemRewardIconHub>& icon);

  Ref<Sprite> shardQuantityBar;
  Ref<Label> shardQuantity;
};
