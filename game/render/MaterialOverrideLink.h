#pragma once

#include "engine/objects/Layout.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"

class AssetManager;

// On a figure: names another look that it can be given, a layout with a MaterialOverride and perhaps a
// VFXSocketSpawner. Heroes wear theirs when they stand on the other side of a battle.
class MaterialOverrideLink final : public Component {
 public:
  static void Describe(Type<MaterialOverrideLink>& type);
  static void SetupAllBelow(const Object& model, bool alsoLoadVFX);  // with the application's assets

  bool loadAsync = true;
  AssetId materialOverridePrefabName;

  // Loads the look once. One that is missing may be asked for again.
  void SetupMaterialOverrides(AssetManager& assets, bool alsoLoadVFX);
  bool IsSetup() const { return _materialOverrideHandle.IsLoaded(); }
  void SetupVFX();  // once, when the look has come

  void OnDestroyed() override { _materialOverrideHandle = {}; }

 private:
  void MaterialOverrideAssetLoaded(AssetHandle<Template> handle);

  AssetHandle<Template> _materialOverrideHandle;
  bool _isLoading = false, _alsoLoadVFX = false, _hasVFX = false;
};
