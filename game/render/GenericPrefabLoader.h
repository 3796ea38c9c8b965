#pragma once

#include "engine/objects/Layout.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"

// Adds a layout from the asset bundles below its object, as soon as assets can be loaded.
class GenericPrefabLoader final : public Component {
 public:
  static void Describe(Type<GenericPrefabLoader>& type);

  AssetId prefabName;
  bool setupMaterialOverrides = false;

  void OnFrame() override;
  void OnDestroyed() override { _handle.Release(); }

 private:
  void OnLoaded(AssetHandle<Template> handle);

  AssetHandle<Template> _handle;
  bool _isLoaded = false;  // or being loaded
};
