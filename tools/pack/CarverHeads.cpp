#include "tools/pack/Carver.h"

// Hats, horns and whatever else a head wears.

void Carver::Hood() {
  const Paint cloth = Of("accent"), dark = cloth.Darker(0.55f);
  const float s = _headHigh, peak = Say("peak", 0.3f);
  const Vec3 base = At(Bone::Head);
  // An open shell: its front edge runs around the face.
  std::vector<std::vector<Vec3>> rows;
  for (int32_t row = 0; row <= 5; ++row) {
    const float t = static_cast<float>(row) / 5;                           // from the face's edge to the back
    const float around = glm::mix(2.45f, half, std::min(t * 2.5f, 1.0f));  // closed behind the neck
    std::vector<Vec3> line;
    for (int32_t i = 0; i <= 8; ++i) {
      const float angle = glm::mix(-1.0f, 1.0f, static_cast<float>(i) / 8) * around;
      const float back = glm::mix(0.46f, -0.5f - peak * 0.6f * std::max(0.0f, std::cos(angle)), t);
      const float round = std::sqrt(std::max(0.0f, 1 - std::pow(std::max(t - 0.25f, 0.0f) / 0.75f, 2.0f)));
      const float up = std::cos(angle) > 0 ? 0.62f + peak * (0.35f + 0.3f * t) : 0.72f;
      line.push_back(base + Vec3(std::sin(angle) * 0.53f * round,
                                 0.47f + std::cos(angle) * up * round +
                                     peak * 0.35f * t * std::max(0.0f, std::cos(angle)),
                                 back) *
                                s);
    }
    rows.push_back(std::move(line));
  }
  const float neck = At(Bone::Neck).y;
  const auto holding = [=](Vec3 point) {
    return By(Bone::Head, Bone::Neck, Clamp01((neck + 0.06f - point.y) / 0.08f));
  };
  _clay.Sheet(rows, cloth, dark, holding);
  _clay.Loft({{At(Bone::Neck) + Vec3(0, -0.045f, -0.01f) * _h,
               Vec2(0.105f * _figure.body.shoulders, 0.08f) * _h, cloth, By(Bone::Chest)},
              {At(Bone::Neck) + Vec3(0, 0.01f, -0.01f) * _h, Vec2(0.068f, 0.066f) * _h, cloth,
               By(Bone::Chest, Bone::Neck, 0.5f)},
              {At(Bone::Neck) + Vec3(0, 0.045f, -0.01f) * _h, Vec2(0.05f, 0.05f) * _h, cloth.Darker(),
               By(Bone::Neck)}},
             10);
}

void Carver::Hat() {
  const Paint cloth = Of("dark"), band = Color("accent");
  const float s = _headHigh, brim = Say("brim", 1) * 0.95f * s, high = Say("high", 1) * 1.15f * s,
              bend = Say("bend", 0.5f);
  const Vec3 base = At(Bone::Head) + Vec3(0, 0.74f, -0.02f) * s;
  const Quat tilt = FromEuler({-7, 0, 4});
  const auto ring = [&](Vec3 at, float wide, const Paint& paint, float lean = 0) {
    return Ring{base + tilt * at, Vec2(wide), paint, By(Bone::Head), 0, tilt * FromEuler({lean, 0, 0})};
  };
  _clay.Loft(
      {ring({0, -0.02f * s, 0}, 0.36f * s, cloth.Darker()), ring({0, -0.06f * s, 0}, brim, cloth.Darker()),
       ring({0, -0.02f * s, 0}, brim * 1.01f, band), ring({0, 0.04f * s, 0}, brim * 0.6f, cloth),
       ring({0, 0.08f * s, 0}, 0.42f * s, cloth), ring({0, 0.1f * s, 0}, 0.43f * s, band),
       ring({0, 0.24f * s, 0}, 0.4f * s, band), ring({0, 0.26f * s, 0}, 0.37f * s, cloth),
       ring({0, 0.55f * high, -0.06f * s * bend}, 0.24f * s, cloth, -12 * bend),
       ring({0, 0.85f * high, -0.3f * s * bend}, 0.13f * s, cloth, -40 * bend),
       ring({0, 0.95f * high, -0.72f * s * bend}, 0.02f * s, cloth, -75 * bend)},
      12);
}

void Carver::Helm() {
  const Paint metal = Of("metal"), trim = Color("accent"), dark = Color("dark").Darker(0.5f);
  const float s = _headHigh;
  const Vec3 base = At(Bone::Head);
  const Hold hold = By(Bone::Head);
  const std::string style = Word("style", {"open", "closed"});
  const auto ring = [&](float y, float x, float z, float forward, const Paint& paint) {
    return Ring{base + Vec3(0, y, forward) * s, Vec2(x, z) * s, paint, hold, 0.3f};
  };
  if (style == "closed") {
    _clay.Loft({ring(-0.08f, 0.3f, 0.36f, 0.06f, metal.Darker()), ring(0.1f, 0.38f, 0.46f, 0.05f, metal),
                ring(0.4f, 0.4f, 0.48f, 0.03f, metal), ring(0.44f, 0.39f, 0.46f, 0.03f, dark),
                ring(0.52f, 0.39f, 0.46f, 0.02f, dark), ring(0.56f, 0.41f, 0.49f, 0.01f, metal),
                ring(0.82f, 0.38f, 0.45f, 0, metal), ring(1.03f, 0.2f, 0.25f, -0.02f, metal)});
    Paint eye = trim;
    eye.color = Lerp(eye.color, {1, 1, 1, 1}, 0.4f);
    eye.glow = 1;
    for (const float side : {-1.0f, 1.0f})
      _clay.Block(base + Vec3(0.15f * side, 0.48f, 0.47f) * s, Vec3(0.08f, 0.025f, 0.02f) * s, eye, hold,
                  FromEuler({0, 20 * side, 0}));
  } else {
    const Skull::Cover cover = {
        {0.6f, 0.61f, 0.58f, 0.16f, 0.1f, 0.12f, 0.06f, 0.04f}, 0.07f, 0.07f, 0.09f, 0.14f};
    Cover(cover, {{0, 0, 0.3f, dark},
                  {0, 0, 1, trim},
                  {0.07f, 0, 1, trim},
                  {0.075f, 0, 0.85f, metal},
                  {0.1f, 0.78f, 0.9f, metal},
                  {0.12f, 0.96f, 1, metal}});
    const float nose = Say("nose", 0);
    if (nose > 0)
      _clay.Block(base + Vec3(0, 0.55f, 0.47f) * s, Vec3(0.032f, 0.12f * nose, 0.025f) * s, trim, hold,
                  FromEuler({-6, 0, 0}), 1.4f);
  }
  if (Say("crest", 0) > 0) {
    const float size = Say("crest", 1) * s;
    for (int32_t i = 0; i < 7; ++i) {
      const float angle = glm::mix(-50.0f, 120.0f, static_cast<float>(i) / 6);
      const Quat turn = FromEuler({-angle, 0, 0});
      _clay.Leaf(base + Vec3(0, 0.72f, -0.02f) * s + turn * Vec3(0, 0.38f * s, 0),
                 {{0, 0.5f * size}, {-0.07f * size, 0.2f * size}, {0, 0}, {0.07f * size, 0.2f * size}},
                 0.05f * size, trim, hold, turn);
    }
  }
  if (Say("wings", 0) > 0) {
    const float size = Say("wings", 1) * s;
    for (const float side : {-1.0f, 1.0f}) {
      for (int32_t i = 0; i < 4; ++i) {
        const float fi = static_cast<float>(i);
        std::vector<Vec2> outline = {{0, -0.07f},
                                     {0.5f - 0.05f * fi, -0.06f},
                                     {0.95f - 0.13f * fi, 0.02f},
                                     {0.5f - 0.05f * fi, 0.1f},
                                     {0, 0.07f}};
        for (Vec2& point : outline) point *= size;
        _clay.Leaf(base + Vec3(side * 0.38f, 0.62f - 0.06f * fi, -0.02f - 0.05f * fi) * s, outline,
                   0.02f * size, Color("light"), hold,
                   FromEuler({0, side > 0 ? 62.0f : 118.0f, 0}) * FromEuler({0, 0, 62 - 21 * fi}), &trim);
      }
    }
  }
}

void Carver::Horns() {
  const Paint horn = Of("metal");
  const float s = _headHigh, size = Say("size", 1) * s;
  const std::string style = Word("style", {"back", "ram", "up"});
  for (const float side : {-1.0f, 1.0f}) {
    const Vec3 from = At(Bone::Head) + Vec3(0.24f * side, 0.82f, 0.08f) * s;
    std::vector<Vec3> path = {from};
    const std::vector<Vec3> back = {
        {0.12f, 0.28f, -0.1f}, {0.2f, 0.45f, -0.45f}, {0.18f, 0.4f, -0.9f}, {0.1f, 0.55f, -1.25f}};
    const std::vector<Vec3> ram = {
        {0.3f, 0.2f, -0.15f}, {0.5f, 0, -0.3f}, {0.52f, -0.3f, -0.1f}, {0.45f, -0.35f, 0.25f}};
    const std::vector<Vec3> up = {
        {0.22f, 0.22f, 0}, {0.38f, 0.55f, 0.02f}, {0.3f, 0.95f, 0.08f}, {0.16f, 1.25f, 0.18f}};
    for (const Vec3& step : style == "ram" ? ram : style == "up" ? up : back)
      path.push_back(from + step * Vec3(side, 1, 1) * size);
    _clay.Tube(path, {0.12f * size, 0.11f * size, 0.085f * size, 0.05f * size, 0}, horn.Darker(0.85f),
               By(Bone::Head), 6, 1, nullptr, Color("light"));
  }
}

void Carver::Antlers() {
  const Paint horn = Of("light");
  const float s = _headHigh, size = Say("size", 1) * s;
  for (const float side : {-1.0f, 1.0f}) {
    const Vec3 from = At(Bone::Head) + Vec3(0.2f * side, 0.86f, -0.02f) * s;
    const auto at = [&](float x, float y, float z) { return from + Vec3(x * side, y, z) * size; };
    const Vec3 a = at(0.3f, 0.35f, -0.12f), b = at(0.72f, 0.75f, -0.2f), c = at(0.95f, 1.3f, -0.12f);
    _clay.Tube({from, a, b, c, at(0.85f, 1.75f, 0)},
               {0.085f * size, 0.08f * size, 0.07f * size, 0.05f * size, 0}, horn.Darker(0.8f),
               By(Bone::Head), 6, 1, nullptr, horn);
    const auto tine = [&](Vec3 root, Vec3 tip) {
      _clay.Tube({root, glm::mix(root, tip, 0.5f) + Vec3(0.05f * side, 0, 0) * size, tip},
                 {0.05f * size, 0.04f * size, 0}, horn, By(Bone::Head), 5);
    };
    tine(a, at(0.26f, 0.75f, 0.26f));
    tine(b, at(0.5f, 1.28f, 0.1f));
    tine(b, at(1.2f, 0.95f, -0.05f));
    tine(c, at(1.35f, 1.55f, -0.1f));
  }
}

void Carver::Beak() {
  const Paint bone = Of("light"), trim = Color("accent");
  const float s = _headHigh;
  const Vec3 base = At(Bone::Head);
  const Hold hold = By(Bone::Head);
  _clay.Tube({base + Vec3(0, 0.34f, 0.1f) * s, base + Vec3(0, 0.34f, 0.4f) * s,
              base + Vec3(0, 0.28f, 0.75f) * s, base + Vec3(0, 0.1f, 1.05f) * s},
             {0.3f * s, 0.21f * s, 0.12f * s, 0.01f * s}, bone, hold, 8, 0.9f);
  Paint eye = trim, pupil = Color("dark").Darker(0.5f);
  eye.glow = 0.5f;
  for (const float side : {-1.0f, 1.0f}) {
    const Vec3 center = base + Vec3(0.19f * side, 0.53f, 0.375f) * s;
    const Quat turn = FromEuler({0, 16 * side, 0});
    _clay.Hoop(center, 0.105f * s, 0.032f * s, Color("metal"), hold, turn * FromEuler({90, 0, 0}), 8);
    const auto disc = [&](float radius, float out, const Paint& paint) {
      std::vector<Vec3> corners;
      for (int32_t i = 0; i < 8; ++i) {
        const float angle = (static_cast<float>(i) + 0.5f) / 4 * half;
        corners.push_back(center + turn * Vec3(std::cos(angle) * radius, std::sin(angle) * radius, out) * s);
      }
      _clay.Plane(corners, paint, std::vector(corners.size(), hold));
    };
    disc(0.1f, 0.015f, eye);
    disc(0.042f, 0.022f, pupil);
  }
}

void Carver::Halo() {
  Paint light = Of("accent");
  light.color = Lerp(light.color, {1, 1, 1, 1}, 0.25f);
  light.glow = 1;
  const float s = _headHigh, size = Say("size", 1);
  const Vec3 center = At(Bone::Head) + Vec3(0, 0.62f, -0.52f) * s;
  const Quat upright = FromEuler({90, 0, 0});
  _clay.Hoop(center, 0.92f * s * size, 0.035f * s, light, By(Bone::Head), upright, 28);
  const auto rays = static_cast<int32_t>(Say("rays", 9));
  for (int32_t i = 0; i < rays; ++i) {
    const float angle = (static_cast<float>(i) / static_cast<float>(rays - 1) - 0.5f) * 250;
    const Quat turn = FromEuler({0, 0, angle});
    const float long_ = (i % 2 ? 0.26f : 0.42f) * s * size;
    _clay.Leaf(center + turn * Vec3(0, 1.05f * s * size, 0),
               {{0, long_}, {-0.05f * s, 0}, {0, -0.05f * s}, {0.05f * s, 0}}, 0.02f * s, light,
               By(Bone::Head), turn);
  }
}

void Carver::Crown() {
  const Paint metal = Of("metal");
  const float s = _headHigh;
  const Vec3 base = At(Bone::Head) + Vec3(0, 0.78f, -0.02f) * s;
  const float wide = 0.4f * Say("size", 1);
  _clay.Hoop(base, wide * s, 0.045f * s, metal, By(Bone::Head), FromEuler({-6, 0, 0}), 12);
  for (int32_t i = 0; i < 7; ++i) {
    const float angle = static_cast<float>(i) / 7 * 360 + 90;
    const Vec3 out(std::cos(glm::radians(angle)), 0, std::sin(glm::radians(angle)));
    const float high = i == 0 ? 0.5f : 0.3f;
    _clay.Leaf(base + out * (wide + 0.01f) * s,
               {{0, high * s}, {-0.08f * s, 0.05f * s}, {0, -0.03f * s}, {0.08f * s, 0.05f * s}}, 0.025f * s,
               metal, By(Bone::Head), FromEuler({0, 90 - angle, 0}));
  }
}

void Carver::Ears() {
  const Paint skin = Of("skin");
  const float s = _headHigh, size = Say("size", 1) * s;
  for (const float side : {-1.0f, 1.0f}) {
    const Vec3 from = At(Bone::Head) + Vec3(0.32f * side, 0.45f, -0.02f) * s;
    _clay.Tube({from, from + Vec3(0.22f * side, 0.08f, -0.1f) * size,
                from + Vec3(0.55f * side, 0.26f, -0.3f) * size},
               {0.07f * size, 0.1f * size, 0}, skin, By(Bone::Head), 5, 0.45f);
  }
}

// A strip of cloth around the brow.
void Carver::Band() {
  const Paint cloth = Of("accent");
  const Skull::Cover cover = {
      {0.62f, 0.62f, 0.63f, 0.64f, 0.64f, 0.62f, 0.6f, 0.6f}, 0.035f, 0.035f, 0.035f, 0.035f};
  Cover(cover, {{0, 0, 0, cloth.Darker()}, {0.01f, 0, 1, cloth}, {0.1f, 0, 1, cloth}, {0.11f, 0, 0, cloth}},
        false);
}

// The flame of a candle instead of hair, with the wax that has run down.
void Carver::Flame() {
  Paint light = Of("accent");
  light.glow = 1;
  Paint heart = light;
  heart.color = Lerp(light.color, {1, 1, 0.92f, 1}, 0.7f);
  const float s = _headHigh * Say("size", 1);
  if (!Wears("helm")) {
    const Paint wax = Color("light");
    Cover({{0.74f, 0.62f, 0.7f, 0.34f, 0.62f, 0.2f, 0.5f, 0.24f}, 0.035f, 0.035f, 0.035f, 0.06f},
          {{0, 0, 0.4f, wax.Darker(0.8f)}, {0, 0, 1.6f, wax}, {0.1f, 0, 1, wax}, {0.12f, 0.9f, 1, wax}});
  }
  const Vec3 from = At(Bone::Head) + Vec3(0, 0.98f * _headHigh, 0);
  const auto ring = [&](float y, float wide, float back, const Paint& paint) {
    return Ring{from + Vec3(0, y, -back) * s, Vec2(wide) * s, paint, By(Bone::Head)};
  };
  _clay.Tube({from - Vec3(0, 0.05f, 0) * s, from + Vec3(0, 0.14f, 0) * s}, {0.03f * s}, Color("dark"),
             By(Bone::Head), 5);
  _clay.Loft({ring(0.08f, 0.04f, 0, heart), ring(0.24f, 0.2f, 0, heart), ring(0.5f, 0.17f, 0.02f, light),
              ring(0.8f, 0.07f, 0.07f, light), ring(1.1f, 0, 0.02f, light)},
             7);
}
