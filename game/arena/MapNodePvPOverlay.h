#pragma once

#include "engine/objects/Object.h"
#include "game/arena/PvPNodeManager.h"
#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"

class VFXBase;

// What a node on which players stand against each other shows besides the rest: a flag while the player holds
// it, swords while he has been attacked there, a shield while nobody may, an effect alone while it can be
// harvested, and a countdown after he has given it up.
class MapNodePvPOverlay final : public Component {
 public:
  static void Describe(Type<MapNodePvPOverlay>& type);

  void Refresh();  // whenever the node is unlocked, harvested or free again

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  PvPNodeManager::Node Held() const;  // null if it is not the player's
  PvPNodeState StateNow() const;
  const AssetId& EffectOf(PvPNodeState state) const;
  void Play(const AssetId& effect, Action<VFXBase&> started);
  void ShowEffect();
  void OnHarvested();
  void ShowCountdown(int64_t seconds);
  void HideCountdown();
  Routine RefreshIn(float seconds);

  Ref<Object> flag, shield, swords, diorama;  // each may be missing, and so may the effects
  AssetId nodePvPAttackedVFX, nodePvPProtectedVFX, nodePvPHarvestableVFX, nodePvPHarvestCompleteVFX;
  Ref<Object> timer;  // above which the countdown hangs
  Ref<VFXBase> _effect;
  Ref<Object> _countdown;
  int32_t _floaterId = -1;
  PvPNodeState _state = PvPNodeState::Empty;
  RoutineHandle _waiting;
  Listening _heard;
};
