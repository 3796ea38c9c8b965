#pragma once

#include "engine/objects/Component.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"

class StatusEffectSnapshot;
class TacticalPerformer;
class VFXBase;

// A component beside a performer. It shows shields and lasting effects on the figure, as the view last
// reported them, while the figure is alive and there is no cinematic shot. A stunned figure sways instead of
// standing ready.
class LastingEffects final : public Component {
 public:
  // One visual effect for all status effects with one of these icons. Without icons, it is for the shields.
  struct Look {
    std::vector<SpriteId> icons;
    AssetId effect;
    std::string bone;  // if empty: on the ground, and scaled to the figure
    bool dazes = false;

    static void Describe(Type<Look>& type);

    bool applies = false, loading = false;
    Ref<VFXBase> playing;
  };
  static void Describe(Type<LastingEffects>& type);

  std::vector<Look> looks;

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void Listen(EventManager& events);
  void TakeStatusEffects(const std::vector<StatusEffectSnapshot>& effects);
  void TakeShields(int32_t shields);
  bool IsDue(const Look& look) const;
  void Ask(size_t index);
  void Begin(Look& look, VFXBase& effect);
  void Sway();

  Ref<TacticalPerformer> _performer;
  bool _isCinematic = false;
  Listening _heard;
};
