#include "engine/toolkit/Sprite.h"

#include "engine/content/Resources.h"

static const Json::Registered<Sprite> registered;

void Sprite::Describe(Type<Sprite>& type) {
  type.Base<Picture>();
  type.Field("sprite", &Sprite::_sprite);
  type.Field("atlas", &Sprite::_atlas);
}

void Sprite::SetSpriteName(std::string name) {
  if (name == _sprite) return;
  _sprite = std::move(name);
  MarkChanged();
}

Ref<Atlas> Sprite::UsedAtlas() const {
  static Ref<Atlas> usual;
  if (_atlas) return _atlas;
  if (!usual) usual = Resources::Load<Atlas>("Atlases/Main");
  return usual;
}

void Sprite::SetAtlas(Ref<Atlas> atlas) {
  if (atlas == _atlas) return;
  _atlas = std::move(atlas);
  MarkChanged();
}

Ref<Texture> Sprite::MainTexture() const {
  const Ref<Atlas> atlas = UsedAtlas();
  return atlas ? atlas->UsedTexture() : nullptr;
}

std::optional<Picture::Source> Sprite::PictureNow() const {
  const Ref<Atlas> atlas = _sprite.empty() ? nullptr : UsedAtlas();
  const Atlas::Sprite* sprite = atlas ? atlas->Find(_sprite) : nullptr;
  if (!sprite) return std::nullopt;
  return Source{sprite->uv, sprite->size, sprite->border};
}
