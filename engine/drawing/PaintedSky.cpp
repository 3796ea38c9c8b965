#include "engine/drawing/Texture.h"
#include "engine/objects/DescribedAsset.h"
#include "json/Parser.h"

namespace {

// A plain sky: its colors from top to bottom, and the direction of its glow:
//
//   "Skies/Night.cube.json"  {"top": "#141A3A", "horizon": "#5C4E86", "ground": "#1C2038",
//                             "glow": "#8E90C8", "from": [0.5, 0.5, -0.7]}
struct PaintedSky {
  Color top, horizon, ground, glow;
  Vec3 from = Vec3(0, 0, 1);

  static void Describe(Json::Type<PaintedSky>& type) {
    JSON_FIELDS(PaintedSky, top, horizon, ground, glow, from);
  }

  Color At(Vec3 way) const {
    const Color sky = way.y < 0 ? Lerp(horizon, ground, Clamp01(-way.y * 5))
                                : Lerp(horizon, top, std::sqrt(Clamp01(way.y)));
    const float shine = std::pow(std::max(Dot(way, Normalize(from)), 0.0f), 6.0f) * 0.8f;
    return Lerp(sky, glow, shine);
  }
};

// The direction of a face's pixel. The device counts x and y from -1 to 1, to the right and down.
Vec3 LookThrough(int face, float x, float y) {
  const Vec3 ways[] = {{1, -y, -x}, {-1, -y, x}, {x, 1, y}, {x, -1, -y}, {x, -y, 1}, {-x, -y, -1}};
  return Normalize(ways[face]);
}

std::unique_ptr<Asset> Paint(const std::string& path, const std::string& bytes) {
  constexpr int32_t size = 128;
  const auto sky = DescribedAsset::Read<PaintedSky>(Json::Parser::Parse(bytes), path);
  const auto place = [](int32_t pixel) { return (static_cast<float>(pixel) + 0.5f) / size * 2 - 1; };
  std::array<Image, 6> faces;
  for (int face = 0; face < 6; ++face) {
    faces[face] = Image(size, size);
    for (int32_t y = 0; y < size; ++y) {
      for (int32_t x = 0; x < size; ++x)
        faces[face].Set(x, y, sky->At(LookThrough(face, place(x), place(y))));
    }
  }
  return std::make_unique<CubeTexture>(std::move(faces));
}

const ResourceLoader loader(typeid(CubeTexture), ".cube.json", &Paint);

}  // namespace
