#pragma once

#include "engine/toolkit/TextureWidget.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"

class Camera;

// Shows a texture by its name, and keeps it in memory only while it is on the screen. So a long list of
// portraits keeps only the few that are visible.
class SmartUITexture final : public TextureWidget {
 public:
  static void Describe(Type<SmartUITexture>& type);

  // If this is set directly, it takes effect as soon as nothing is shown.
  SpriteId textureName;
  float textureFadeTime = 0.1f;
  bool EnableVisibilityChecks = true;  // if off, it counts as visible wherever it is
  Action<Widget&> onTextureLoaded;     // also when there is no texture of that name

  // Releases the current texture. The new one appears at once if it is in use elsewhere, or was until now.
  // Otherwise it is requested in a later frame.
  void SetTextureName(const std::string& name);
  bool IsLoading() const { return _isLoading; }
  // Whether one of its corners is in the camera's picture.
  bool Visible(const Camera& camera) const;
  void LoadTexture();  // if it needs one

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool TakeLoadedTexture();
  void OnTextureLoaded(const std::string& name, AssetHandle<Texture> handle);
  void Take(AssetHandle<Texture> handle);
  void FadeIn();
  void Unload();

  std::string _lastTextureName;  // already requested, and not requested again
  bool _isLoading = false;
  AssetHandle<Texture> _textureHandle;
};
