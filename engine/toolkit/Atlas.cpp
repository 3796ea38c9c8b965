#include "engine/toolkit/Atlas.h"

#include "engine/content/Resources.h"
#include "json/Parser.h"

std::unique_ptr<Atlas> Atlas::Read(const Json::Value& description) {
  const std::string name = description["texture"].Text();
  const Ref<Texture> texture = Resources::Load<Texture>(name);
  if (!texture) throw std::runtime_error("there is no texture \"" + name + "\"");
  const Vec2 whole(texture->Width(), texture->Height());
  const float scale = description["scale"].IsNumber() ? description["scale"].AsFloat() : 1;

  std::unordered_map<std::string, Sprite> sprites;
  for (const auto [sprite, numbers] : description["sprites"].Members()) {
    if (numbers.Size() != 4 && numbers.Size() != 8) {
      throw std::runtime_error("sprite \"" + std::string(sprite) + "\" needs 4 or 8 numbers");
    }
    const auto number = [&](int32_t i) { return i < numbers.Size() ? numbers[i].AsFloat() : 0; };
    Sprite& made = sprites[std::string(sprite)];
    made.uv = {number(0) / whole.x, number(1) / whole.y, number(2) / whole.x, number(3) / whole.y};
    made.size = Vec2(number(2), number(3)) / scale;
    made.border = Vec4(number(4), number(5), number(6), number(7)) / scale;
  }
  return std::make_unique<Atlas>(texture, std::move(sprites));
}

const Atlas::Sprite* Atlas::Find(const std::string& name) const {
  const auto found = _sprites.find(name);
  return found == _sprites.end() ? nullptr : &found->second;
}

static const ResourceLoader loader(typeid(Atlas), ".atlas.json", [](const std::string&, std::string bytes) {
  return Atlas::Read(Json::Parser::Parse(bytes));
});
