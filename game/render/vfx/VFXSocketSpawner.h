#pragma once

#include "engine/objects/Component.h"
#include "game/cellar/Fields.h"

class VFXBase;

// Lists effects that are attached to a figure's bones for as long as the figure exists.
class VFXSocketSpawner final : public Component {
 public:
  struct VFXSocketElement {
    static void Describe(Type<VFXSocketElement>& type);
    std::string socketName;  // a bone's name; if the figure has no such bone, the figure itself is used
    AssetId vfxPrefab;
  };
  static void Describe(Type<VFXSocketSpawner>& type);

  std::vector<VFXSocketElement> sockets;

  static void SpawnVFX(Object& figure, const VFXSocketSpawner& spawner);
};

// Ends the effects of a figure's sockets when the figure is destroyed.
class VFXTracker final : public Component {
 public:
  static void Describe(Type<VFXTracker>& type) { type.Base<Component>(); }

  void TrackVFX(VFXBase& effect);
  void OnDestroyed() override;

 private:
  std::vector<Ref<VFXBase>> _spawnedVFX;
};
