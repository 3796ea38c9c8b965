#pragma once

#include "engine/drawing/Material.h"
#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"

class BattleStage;
class CombatantInstance;
class Renderer;

// The ring under the combatant whose turn it is. Once shown, it follows the battle by itself: it fades over
// to the next combatant, hides during cinematic shots, and disappears when the battle ends.
class AbilitySelectRing final : public Component {
 public:
  static void Describe(Type<AbilitySelectRing>& type);
  static void Show(EventManager& events, BattleStage& stage);

  Ref<Renderer> ring;
  Ref<Material> heroMaterial, enemyMaterial;
  float rotateSpeed = 0.3f;  // turns per second
  float fadeTime = 0.4f;
  float pulsePeriod = 0.5f;  // radians per second
  float pulseMag = 0.25f;

  void Setup(EventManager& events, BattleStage& stage);
  void SetVisible(bool visible, bool force);  // with force, without a fade
  void SwapTo(const Ref<Object>& node, int32_t factionID);
  float Alpha() const { return _alpha; }

  void OnCreated() override { SetVisible(false, true); }
  void OnLateFrame() override;

 private:
  struct Bearer {
    Ref<Object> node;
    int32_t factionID = 0;
  };
  void Follow(const std::shared_ptr<CombatantInstance>& acting);
  void TakeNext();
  void Fade();

  Ref<BattleStage> _stage;
  Ref<Object> _attachTo;
  std::optional<Bearer> _next;  // waits for the end of a fade
  float _fadeProgress = 0, _alpha = 0;
  bool _isVisible = false, _pendingDelete = false;
  Listening _heard;
};
