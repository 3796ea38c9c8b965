#include "game/ui/kit/icons/SmartUITextureIcon.h"

#include "game/common/OstrelApp.h"
#include "game/ui/kit/icons/SmartUITexture.h"

void SmartUITextureIcon::SetSprite(const std::string& name) {
  if (!_uiSprite) return;
  _currentSpriteName = name;
  if (name.empty()) return ClearSpriteIcon();
  const Ref<Atlas> atlas = _uiSprite->UsedAtlas();
  if (atlas && atlas->Has(name)) {
    SetUISprite();
  } else {
    SetSmartIconSprite();
  }
  RefreshWidgetState();
}

void SmartUITextureIcon::ClearSpriteIcon() {
  _uiSprite->SetSpriteName("");
  if (_smartIcon) _smartIcon->SetTextureName("");
}

void SmartUITextureIcon::SetUISprite() {
  _currentWidget = EWidgetType::UiSprite;
  _uiSprite->SetSpriteName(_currentSpriteName);
  if (_smartIcon) _smartIcon->SetTextureName("");  // while switched off, it would never release its texture
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) {
    app->CoroutineRunner().Start(CallOnTextureLoadedForSpriteCb(), this);
  }
}

Routine SmartUITextureIcon::CallOnTextureLoadedForSpriteCb() {
  co_await NextFrame();
  if (_uiSprite) onTextureLoaded(*_uiSprite);
}

void SmartUITextureIcon::SetSmartIconSprite() {
  _currentWidget = EWidgetType::SmartIcon;
  if (!_smartIcon) AddSmartIcon();
  UpdateAsBaseElement(*_smartIcon);
  _smartIcon->SetTextureName(_currentSpriteName);
}

void SmartUITextureIcon::AddSmartIcon() {
  _smartIcon = &_uiSprite->Owner().Add<SmartUITexture>();
  _smartIcon->onTextureLoaded = {this, &SmartUITextureIcon::UpdateAsBaseElement};
  _smartIcon->SetSize(_uiSprite->Width(), _uiSprite->Height());
  _smartIcon->SetDepth(_uiSprite->Depth());
  _smartIcon->SetRawPivot(_uiSprite->Pivot());
  _smartIcon->anchors = _uiSprite->anchors;
  _smartIcon->Invalidate();
}

void SmartUITextureIcon::UpdateAsBaseElement(Widget& widget) {
  if (!_uiSprite) return;
  widget.SetTint(_uiSprite->Tint());
  _smartIcon->SetDesaturated(_uiSprite->Desaturated());
  onTextureLoaded(*_smartIcon);
}

void SmartUITextureIcon::RefreshWidgetState() {
  if (_uiSprite) _uiSprite->SetEnabled(_isEnabled && _currentWidget == EWidgetType::UiSprite);
  if (_smartIcon) _smartIcon->SetEnabled(_isEnabled && _currentWidget == EWidgetType::SmartIcon);
}

Ref<Widget> SmartUITextureIcon::GetCurrentWidget() const {
  if (_currentWidget == EWidgetType::SmartIcon) return _smartIcon;
  return _uiSprite;
}

void SmartUITextureIcon::SetAlpha(float alpha) {
  if (_uiSprite) _uiSprite->SetAlpha(alpha);
  if (_smartIcon) _smartIcon->SetAlpha(alpha);
}

void SmartUITextureIcon::SetColor(Color color) {
  if (_uiSprite) _uiSprite->SetTint(color);
  if (_smartIcon) _smartIcon->SetTint(color);
}

void SmartUITextureIcon::SetDesaturatedValue(bool state) {
  if (_uiSprite) _uiSprite->SetDesaturated(state);
  if (_smartIcon) _smartIcon->SetDesaturated(state);
}

bool SmartUITextureIcon::Enabled() const {
  const Ref<Widget> widget = GetCurrentWidget();
  return widget && widget->Enabled();
}

void SmartUITextureIcon::SetEnabledState(bool state) {
  _isEnabled = state;
  RefreshWidgetState();
}
