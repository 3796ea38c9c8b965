#pragma once

#include "engine/drawing/Texture.h"

// Many small pictures in one texture, found by name. The packing tool makes them from sprites:
//
//   "Atlases/Main.atlas.json"
//   {"texture": "Atlases/Main", "scale": 2,
//    "sprites": {"panel": [x, y, width, height], "button": [x, y, width, height, left, bottom, right, top]}}
//
// in pixels from the texture's bottom left corner; `scale` says how many pixels are one unit of the screens.
// The last four numbers are the borders that keep their size when the sprite is stretched.
class Atlas final : public Asset {
 public:
  struct Sprite {
    Rect uv;                // in the texture, 0 to 1
    Vec2 size = Vec2(0);    // in units
    Vec4 border = Vec4(0);  // left, bottom, right, top, in units
  };

  Atlas(Ref<Texture> texture, std::unordered_map<std::string, Sprite> sprites)
      : _texture(std::move(texture)), _sprites(std::move(sprites)) {}
  // Throws std::runtime_error that names the sprite.
  static std::unique_ptr<Atlas> Read(const Json::Value& description);

  Ref<Texture> UsedTexture() const { return _texture; }
  const Sprite* Find(const std::string& name) const;  // null when there is none
  bool Has(const std::string& name) const { return Find(name); }

 private:
  Ref<Texture> _texture;
  std::unordered_map<std::string, Sprite> _sprites;
};
