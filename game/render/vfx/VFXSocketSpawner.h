#pragma once

#include "engine/objects/Component.h"
#include "game/cellar/Fields.h"

class VFXBase;

// Names effects that ride on a figure's bones for as long as the figure is there.
class VFXSocketSpawner final : public Component {
 public:
  struct VFXSocketElement {
    static void Describe(Type<VFXSocketElement>& type);
    std::string socketName;  // of a bone; one that the figure lacks stands for the figure itself
    AssetId vfxPrefab;
  };
  static void Describe(Type<VFXSocketSpawner>& type);

  std::vector<VFXSocketElement> sockets;

  static void SpawnVFX(Object& figure, const VFXSocketSpawner& spawner);
};

// Ends the effects of a figure's sockets when the figure goes.
class VFXTracker final : public Component {
 public:
  static void Describe(Type<VFXTracker>& type) { type.Base<Component>(); }

  void TrackVFX(VFXBase& effect);
  void OnDestroyed() override;

 private:
  std::vector<Ref<VFXBase>> _spawnedVFX;
};
