#pragma once

#include "engine/toolkit/Sprite.h"

class SmartUITexture;

// Shows an icon by its name: from the sprite's atlas if that has it, otherwise streamed by a widget that
// replaces the sprite. Without a sprite, this does nothing.
class SmartUITextureIcon final : public Tracked {
 public:
  explicit SmartUITextureIcon(Ref<Sprite> sprite) : _uiSprite(std::move(sprite)) {}

  // Runs a frame later for a sprite. For a streamed icon, runs at once, and again when the texture has
  // loaded.
  Action<Widget&> onTextureLoaded;

  std::string SpriteName() const { return _uiSprite ? _currentSpriteName : ""; }
  void SetSprite(const std::string& name);
  Ref<Widget> GetCurrentWidget() const;

  float Alpha() const { return _uiSprite ? _uiSprite->Alpha() : 0; }
  void SetAlpha(float alpha);
  Color Tint() const { return _uiSprite ? _uiSprite->Tint() : Color{0, 0, 0, 0}; }
  void SetColor(Color color);
  bool Desaturated() const { return !_uiSprite || _uiSprite->Desaturated(); }
  void SetDesaturatedValue(bool state);
  bool Enabled() const;
  void SetEnabledState(bool state);

 private:
  enum class EWidgetType { UiSprite, SmartIcon };

  void SetUISprite();
  void SetSmartIconSprite();
  void AddSmartIcon();
  void ClearSpriteIcon();
  void UpdateAsBaseElement(Widget& widget);
  void RefreshWidgetState();
  Routine CallOnTextureLoadedForSpriteCb();

  EWidgetType _currentWidget = EWidgetType::UiSprite;
  Ref<Sprite> _uiSprite;
  Ref<SmartUITexture> _smartIcon;
  std::string _currentSpriteName;
  bool _isEnabled = true;
};
