#pragma once

#include "engine/objects/Layout.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"

class AssetManager;

// For a figure: names another look for it, which is a layout with a MaterialOverride and maybe a
// VFXSocketSpawner. Heroes have theirs when they are the opponents in a battle.
class MaterialOverrideLink final : public Component {
 public:
  static void Describe(Type<MaterialOverrideLink>& type);
  static void SetupAllBelow(const Object& model, bool alsoLoadVFX);  // with the application's assets

  bool loadAsync = true;
  AssetId materialOverridePrefabName;

  // Loads the look once. If it was missing, it can be requested again.
  void SetupMaterialOverrides(AssetManager& assets, bool alsoLoadVFX);
  bool IsSetup() const { return _materialOverrideHandle.IsLoaded(); }
  void SetupVFX();  // only once, after the look has been loaded

  void OnDestroyed() override { _materialOverrideHandle = {}; }

 private:
  void MaterialOverrideAssetLoaded(AssetHandle<Template> handle);

  AssetHandle<Template> _materialOverrideHandle;
  bool _isLoading = false, _alsoLoadVFX = false, _hasVFX = false;
};
