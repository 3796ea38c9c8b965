#pragma once

#include "engine/toolkit/TextureWidget.h"
#include "game/assets/AssetHandle.h"
#include "game/cellar/Fields.h"

class Camera;

// Shows a texture by its name, and holds it only while it is on the screen: a long list of portraits keeps
// the few that can be seen.
class SmartUITexture final : public TextureWidget {
 public:
  static void Describe(Type<SmartUITexture>& type);

  // Written directly, it counts as soon as nothing is shown.
  SpriteId textureName;
  float textureFadeTime = 0.1f;
  bool EnableVisibilityChecks = true;  // without them it counts as seen wherever it is
  Action<Widget&> onTextureLoaded;     // also when there is no texture of that name

  // Gives up what is shown. The new one appears at once if it is in use elsewhere, or was until now; else it
  // is asked for in a later frame.
  void SetTextureName(const std::string& name);
  bool IsLoading() const { return _isLoading; }
  // One of its corners lies in the camera's picture.
  bool Visible(const Camera& camera) const;
  void LoadTexture();  // if one is due

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  bool TakeLoadedTexture();
  void OnTextureLoaded(const std::string& name, AssetHandle<Texture> handle);
  void Take(AssetHandle<Texture> handle);
  void FadeIn();
  void Unload();

  std::string _lastTextureName;  // was asked for, and is not asked for again
  bool _isLoading = false;
  AssetHandle<Texture> _textureHandle;
};
