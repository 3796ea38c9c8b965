#include "tools/pack/Portrait.h"

namespace {

constexpr int32_t size = 256;
constexpr int32_t fine = 2;  // pixels are painted this many times finer, then joined

struct Point {
  Vec3 place;  // on the canvas; z towards the viewer
  Vec3 normal;
  Vec3 color;
  Vec2 surface;  // glow and metal
};

float Step(float from, float to, float value) {
  const float t = Clamp01((value - from) / (to - from));
  return t * t * (3 - 2 * t);
}

Vec3 Held(Vec3 color) {
  for (int i = 0; i < 3; ++i) {
    if (color[i] > 0.62f) color[i] = 0.62f + 0.38f * (1 - std::exp((0.62f - color[i]) / 0.38f));
  }
  return color;
}

// The light of the game's figures: a warm sun from the left, blue shade, a warm rim.
Vec3 Lit(const Point& point) {
  const Vec3 n = Normalize(point.normal), sunWay = glm::normalize(Vec3(-0.55f, 0.6f, 0.6f));
  const float sun = glm::dot(n, sunWay);
  const Vec3 shade = glm::mix(Vec3(0.42f, 0.34f, 0.4f), Vec3(0.44f, 0.5f, 0.7f), n.y * 0.5f + 0.5f);
  const Vec3 light = shade + Vec3(1, 0.88f, 0.7f) * Step(-0.25f, 0.85f, sun);
  const float edge = std::pow(1 - Clamp01(n.z), 3.0f) * Clamp01(n.y * 0.5f + 0.6f);
  Vec3 color = point.color * light + Vec3(0.75f, 0.58f, 0.38f) * edge;
  const Vec3 mirrored = glm::reflect(Vec3(0, 0, -1), n);
  const float sky =
      Step(-0.1f, 0.25f, mirrored.y) * 0.55f + Step(0.55f, 0.9f, glm::dot(mirrored, sunWay)) * 0.9f;
  color = glm::mix(color, point.color * (0.45f + 1.3f * sky), point.surface.y * 0.65f);
  return Held(glm::mix(color, point.color * 1.6f + 0.15f, point.surface.x));
}

Vec3 Sunrise(Vec2 fromTheSun, Vec3 accent) {
  const float near = Clamp01(1 - glm::length(fromTheSun) / 1.5f);
  const float ray = Step(-0.1f, 0.1f, std::cos(std::atan2(fromTheSun.x, fromTheSun.y) * 14));
  const Vec3 far = glm::mix(Vec3(0.3f, 0.12f, 0.2f), accent * 0.3f, 0.25f);
  return glm::mix(far, Vec3(0.86f, 0.5f, 0.24f), Clamp01(near * (0.75f + 0.4f * ray)));
}

class Canvas {
 public:
  Canvas(Color accent, bool golden) : _depth(Wide * Wide, -1e9f), _colors(Wide * Wide) {
    const Vec3 glow(accent.r, accent.g, accent.b);
    for (int32_t y = 0; y < Wide; ++y) {
      for (int32_t x = 0; x < Wide; ++x) {
        const Vec2 at = Vec2(x, y) / static_cast<float>(Wide) * 2.0f - 1.0f;
        const Vec3 sky =
            glm::mix(Vec3(0.36f, 0.42f, 0.64f), Vec3(0.2f, 0.24f, 0.4f), Clamp01(0.5f - at.y * 0.5f));
        const float near = Clamp01(1 - glm::length(at - Vec2(0, 0.15f)) / 1.15f);
        _colors[y * Wide + x] = glm::mix(sky, glow * 0.75f + 0.1f, near * near * 0.6f);
        if (golden) _colors[y * Wide + x] = Sunrise(at - Vec2(0, 0.15f), glow);
      }
    }
  }

  void Paint(const Point& a, const Point& b, const Point& c) {
    const auto cross = [](Vec3 u, Vec3 v) { return u.x * v.y - u.y * v.x; };
    const float area = cross(b.place - a.place, c.place - a.place);
    if (area > -1e-9f) return;  // seen from behind
    const Vec3 low = glm::min(a.place, glm::min(b.place, c.place)),
               high = glm::max(a.place, glm::max(b.place, c.place));
    const auto first = [](float value) { return std::clamp(FloorToInt(value), 0, Wide); };
    for (int32_t y = first(low.y); y < first(high.y + 1); ++y) {
      for (int32_t x = first(low.x); x < first(high.x + 1); ++x) {
        const Vec3 at(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f, 0);
        const float u = cross(c.place - b.place, at - b.place) / area,
                    v = cross(a.place - c.place, at - c.place) / area;
        const float w = 1 - u - v;
        if (u < 0 || v < 0 || w < 0) continue;
        const float depth = a.place.z * u + b.place.z * v + c.place.z * w;
        float& before = _depth[y * Wide + x];
        if (depth <= before) continue;
        before = depth;
        _colors[y * Wide + x] =
            Lit({at, a.normal * u + b.normal * v + c.normal * w, a.color * u + b.color * v + c.color * w,
                 a.surface * u + b.surface * v + c.surface * w});
      }
    }
  }

  Image Finish() const {
    Image image(size, size);
    for (int32_t y = 0; y < size; ++y) {
      for (int32_t x = 0; x < size; ++x) {
        Vec3 sum(0);
        for (int32_t i = 0; i < fine * fine; ++i)
          sum += _colors[(y * fine + i / fine) * Wide + x * fine + i % fine];
        sum /= static_cast<float>(fine * fine);
        image.Set(x, y, {sum.x, sum.y, sum.z, 1});
      }
    }
    return image;
  }

  static constexpr int32_t Wide = size * fine;

 private:
  std::vector<float> _depth;
  std::vector<Vec3> _colors;
};

}  // namespace

Image PaintPortrait(const Figure& figure, const BonePlaces& bones, Color accent, bool isLegend) {
  // Seen a little from the side, and close enough to recognize the face on the smallest card.
  const float head = figure.body.HeadHeight();
  const Vec3 middle = Vec3(bones[static_cast<size_t>(Bone::Head)][3]) + Vec3(0, head * 0.25f, 0);
  const float scale = Canvas::Wide / (head * (isLegend ? 2.3f : 2.05f));
  const Quat turn = FromEuler({0, -24, 0});
  const Mesh& mesh = *figure.mesh;
  const std::vector<uint32_t>& triangles = mesh.Triangles();
  const auto pointOf = [&](size_t corner) -> Point {
    const uint32_t i = triangles[corner], last = triangles[corner - corner % 3 + 2];
    Vec3 place(0), normal(0);
    for (int slot = 0; slot < 2; ++slot) {
      const uint8_t bone = mesh.Weights()[i].bones[slot];
      const float weight = static_cast<float>(mesh.Weights()[i].weights[slot]) / 255;
      const Mat4 bent = bones[bone] * mesh.bindPoses[bone];
      place += weight * Vec3(bent * Vec4(mesh.Positions()[i], 1));
      normal += weight * Vec3(bent * Vec4(mesh.FacingAt(corner), 0));
    }
    place = turn * (place - middle) * scale;
    normal = turn * normal;
    const Color32 color = mesh.Colors()[i];
    constexpr float half = Canvas::Wide / 2.0f;
    return {{half - place.x, half + place.y, place.z},
            {-normal.x, normal.y, normal.z},
            Vec3(color.r, color.g, color.b) / 255.0f * mesh.Facets()[last].stroke,
            mesh.Uvs2()[i]};
  };
  Canvas canvas(accent, isLegend);
  const auto inHand = [&](uint32_t vertex) {
    const auto bone = static_cast<Bone>(mesh.Weights()[vertex].bones[0]);
    return bone == Bone::LeftHand || bone == Bone::RightHand;
  };
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    if (inHand(triangles[i])) continue;  // it would hide the face
    canvas.Paint(pointOf(i), pointOf(i + 1), pointOf(i + 2));
  }
  return canvas.Finish();
}
