#pragma once

#include "engine/toolkit/Atlas.h"
#include "engine/toolkit/Picture.h"

// Shows one picture of an atlas. Without a name, or with one that the atlas lacks, it draws nothing.
class Sprite : public Picture {
 public:
  static void Describe(Type<Sprite>& type);

  const std::string& SpriteName() const { return _sprite; }
  void SetSpriteName(std::string name);
  // The atlas of all screens if none was set.
  Ref<Atlas> UsedAtlas() const;
  void SetAtlas(Ref<Atlas> atlas);

  Ref<Texture> MainTexture() const override;

 protected:
  std::optional<Source> PictureNow() const override;

 private:
  std::string _sprite;
  Ref<Atlas> _atlas;
};
