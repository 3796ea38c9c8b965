#include "game/data/records/ShardPrototype.h"

static const Json::Registered<ShardPrototype> registered;

void ShardPrototype::Describe(Type<ShardPrototype>& type) {
  type.Base<Prototype>();
  type.Field("name", &ShardPrototype::Name);
  type.Field("spriteName", &ShardPrototype::SpriteName);
  type.Field("ascendedSpriteName", &ShardPrototype::AscendedSpriteName);
  type.Field("spriteAtlas", &ShardPrototype::SpriteAtlas);
  type.Field("description", &ShardPrototype::Description);
}
