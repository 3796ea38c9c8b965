#include "game/heroes/ranks/HeroShardHub.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroScreens.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"

static const Json::Registered<HeroShardHub> registered;

using namespace HeroScreens;

void HeroShardHub::Describe(Type<HeroShardHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(HeroShardHub, shardQuantityBar, shardQuantity);
  type.Operation("OnDataSet", &HeroShardHub::OnDataSet);
}

void HeroShardHub::OnDataSet(const Ref<ItemRewardIconHub>& icon) {
  SetShown(shardQuantityBar, icon->ShowShardCount());
  if (!icon->ShowShardCount()) return;
  const std::string hero = App().GetCharacterAttributeIndex().GetCharacterProtoIDByShardID(icon->ProtoID());
  const HeroRankUpController& ranks = App().GetHeroRankUpController();
  const int32_t needed = ranks.GetMaximumShards(hero, Shown());  // 0 at the last rank
  const std::string held = std::to_string(ranks.GetCurrentShards(hero, Shown()));
  shardQuantity->SetText(needed > 0 ? held + "/" + std::to_string(needed) : held);
}
