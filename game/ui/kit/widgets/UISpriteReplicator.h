#pragma once

#include "engine/toolkit/Sprite.h"

// Also gives its fill amount, its alpha and its draw region to other sprites.
class UISpriteReplicator final : public Sprite {
 public:
  static void Describe(Type<UISpriteReplicator>& type);

  std::vector<Ref<Sprite>> SpriteReplicated;
  bool ReplicateFillAmount = false, ReplicateAlpha = false, ReplicateDrawRegion = false;

  void SetFillAmount(float amount) override;
  void SetAlpha(float alpha) override;
  void SetDrawRegion(Vec4 region) override;

 private:
  template <class F>
  void ForEach(bool wanted, F&& change) {
    for (const Ref<Sprite>& sprite : SpriteReplicated) {
      if (wanted && sprite) change(*sprite);
    }
  }
};
