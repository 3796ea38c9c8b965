#include "game/ui/kit/widgets/UISpriteReplicator.h"

static const Json::Registered<UISpriteReplicator> registered;

void UISpriteReplicator::Describe(Type<UISpriteReplicator>& type) {
  type.Base<Sprite>();
  type.Field("SpriteReplicated", &UISpriteReplicator::SpriteReplicated);
  type.Field("ReplicateFillAmount", &UISpriteReplicator::ReplicateFillAmount);
  type.Field("ReplicateAlpha", &UISpriteReplicator::ReplicateAlpha);
  type.Field("ReplicateDrawRegion", &UISpriteReplicator::ReplicateDrawRegion);
}

void UISpriteReplicator::SetFillAmount(float amount) {
  if (Clamp01(amount) == FillAmount()) return;
  Sprite::SetFillAmount(amount);
  ForEach(ReplicateFillAmount, [&](Sprite& sprite) { sprite.SetFillAmount(FillAmount()); });
}

void UISpriteReplicator::SetAlpha(float alpha) {
  if (alpha == Alpha()) return;
  Sprite::SetAlpha(alpha);
  ForEach(ReplicateAlpha, [&](Sprite& sprite) { sprite.SetAlpha(alpha); });
}

void UISpriteReplicator::SetDrawRegion(Vec4 region) {
  if (region == DrawRegion()) return;
  Sprite::SetDrawRegion(region);
  ForEach(ReplicateDrawRegion, [&](Sprite& sprite) { sprite.SetDrawRegion(region); });
}
