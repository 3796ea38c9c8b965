#pragma once

#include "engine/objects/Component.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"

class StatusEffectSnapshot;
class TacticalPerformer;
class VFXBase;

// Beside a performer: shows on the figure what the view has last told of its shields and of the effects that
// last on it, for as long as it stands and no cinematic camera looks at it. A stunned figure sways in place
// of standing ready.
class LastingEffects final : public Component {
 public:
  // One effect stands for all status effects with one of these icons; without any, for the shields.
  struct Look {
    std::vector<SpriteId> icons;
    AssetId effect;
    std::string bone;  // none: on the ground, and as large as the figure is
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
