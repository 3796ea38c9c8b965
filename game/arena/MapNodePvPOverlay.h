#pragma once

#include "engine/objects/Object.h"
#include "game/arena/PvPNodeManager.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"

class VFXBase;

// Additional signs on a node where players fight each other: a flag while the player holds it, swords after
// an attack there, a shield while attacks are forbidden, only an effect while it can be harvested, and a
// countdown after the player has given it up.
class MapNodePvPOverlay final : public Component {
 public:
  static void Describe(Type<MapNodePvPOverlay>& type);

  void Refresh();  // call it when the node is unlocked, harvested or free again

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  PvPNodeManager::Node Held() const;  // null if the player does not hold it
  PvPNodeState StateNow() const;
  const AssetId& EffectOf(PvPNodeState state) const;
  void Play(const AssetId& effect, Action<VFXBase&> started);
  void ShowEffect();
  void OnHarvested();
  void ShowCountdown(int64_t seconds);
  void HideCountdown();
  Routine RefreshIn(float seconds);

  Ref<Object> flag, shield, swords, diorama;  // all of them are optional, and so are the effects
  AssetId nodePvPAttackedVFX, nodePvPProtectedVFX, nodePvPHarvestableVFX, nodePvPHarvestCompleteVFX;
  Ref<Object> timer;  // the countdown is above it
  Ref<VFXBase> _effect;
  Ref<Object> _countdown;
  int32_t _floaterId = -1;
  PvPNodeState _state = PvPNodeState::Empty;
  RoutineHandle _waiting;
  Listening _heard;
};
