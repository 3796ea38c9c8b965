#include "engine/toolkit/TextureWidget.h"

#include "engine/drawing/Texture.h"

static const Json::Registered<TextureWidget> registered;

void TextureWidget::Describe(Type<TextureWidget>& type) {
  type.Base<Picture>();
  type.Field("texture", &TextureWidget::_texture);
  type.Field("textureRect", &TextureWidget::_textureRect);
}

void TextureWidget::SetMainTexture(Ref<Texture> texture) {
  if (texture == _texture) return;
  _texture = std::move(texture);
  MarkChanged();
}

void TextureWidget::SetTextureRect(const Rect& rect) {
  if (rect == _textureRect) return;
  _textureRect = rect;
  MarkChanged();
}

std::optional<Picture::Source> TextureWidget::PictureNow() const {
  if (!_texture) return std::nullopt;
  return Source{_textureRect,
                {static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())}};
}
