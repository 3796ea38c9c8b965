#include "game/ui/kit/icons/SmartUITexture.h"

#include "engine/drawing/Texture.h"
#include "engine/toolkit/Tweens.h"
#include "engine/toolkit/UICamera.h"
#include "game/assets/AssetManager.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<SmartUITexture> registered;

void SmartUITexture::Describe(Type<SmartUITexture>& type) {
  type.Base<TextureWidget>();
  type.Field("textureName", &SmartUITexture::textureName);
  type.Field("textureFadeTime", &SmartUITexture::textureFadeTime);
  type.Field("EnableVisibilityChecks", &SmartUITexture::EnableVisibilityChecks);
}

void SmartUITexture::SetTextureName(const std::string& name) {
  if (!name.empty() && name == textureName) return;
  textureName.assign(name);
  Unload();
  TakeLoadedTexture();
}

bool SmartUITexture::Visible(const Camera& camera) const {
  if (!EnableVisibilityChecks) return true;
  return std::ranges::any_of(WorldCorners(), [&camera](Vec3 corner) {
    const Vec3 seen = camera.WorldToViewport(corner);
    return seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1;
  });
}

void SmartUITexture::OnFrame() {
  const Ref<UICamera> screens = UICamera::Main();
  const Ref<Camera> camera = screens ? screens->View() : nullptr;
  if (!camera || _isLoading) return;

  if (_textureHandle && !MainTexture()) Unload();  // the asset manager has dropped all it had
  if (Visible(*camera)) {
    if (!MainTexture()) LoadTexture();
  } else if (!_lastTextureName.empty()) {
    Unload();
    SetAlpha(0);
  }
}

void SmartUITexture::LoadTexture() {
  if (_isLoading || textureName.empty() || textureName == _lastTextureName) return;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || !app->GetAssetManager().IsSetup() || TakeLoadedTexture()) return;

  _lastTextureName = textureName;
  _isLoading = true;
  SetAlpha(0);
  const auto loaded = [this, name = textureName](AssetHandle<Texture> handle) {
    OnTextureLoaded(name, std::move(handle));
  };
  if (app->GetAssetManager().LoadAssetAsync<Texture>(textureName, {this, loaded})) return;

  // No load has begun, so no callback will come. The next frame tries again.
  _isLoading = false;
  _lastTextureName.clear();
}

// Screens replace their icons whenever the player's data changes. With this, the player does not notice.
bool SmartUITexture::TakeLoadedTexture() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app || _isLoading || !On()) return false;  // while switched off, it would never release it
  AssetHandle<Texture> handle = app->GetAssetManager().GetLoaded<Texture>(textureName);
  if (!handle.IsLoaded()) return false;
  Take(std::move(handle));
  SetAlpha(1);
  onTextureLoaded(*this);
  return true;
}

void SmartUITexture::OnTextureLoaded(const std::string& name, AssetHandle<Texture> handle) {
  _isLoading = false;
  if (name != textureName) {
    _lastTextureName.clear();
    return handle.Release();
  }
  Take(handle.IsLoaded() ? std::move(handle) : AssetHandle<Texture>());
  FadeIn();
  onTextureLoaded(*this);
}

void SmartUITexture::Take(AssetHandle<Texture> handle) {
  _lastTextureName = textureName;
  _textureHandle = std::move(handle);
  SetMainTexture(_textureHandle.Asset());
}

// A tween fades the first widget of its object. If there is a sprite beside this one, that is the sprite.
void SmartUITexture::FadeIn() {
  if (Owner().Get<Area>() != this) return SetAlpha(1);
  SetAlpha(0);
  TweenAlpha::Begin(Owner(), textureFadeTime, 1);
}

void SmartUITexture::Unload() {
  SetMainTexture(nullptr);
  _lastTextureName.clear();
  std::exchange(_textureHandle, {}).Release();
}

void SmartUITexture::OnDestroyed() {
  Unload();
  TextureWidget::OnDestroyed();
}
