#include "tools/pack/Carver.h"

// Clothes, and what is carried on the back.

// Each point of the cloth around the legs follows the nearer leg.
void Carver::Skirt() {
  const Body& body = _figure.body;
  const Paint paint = Of("light"), hem = Color("accent");
  const float long_ = Say("length", 0.4f), flare = Say("flare", 1.25f);
  const float top = At(Bone::Hips).y + 0.045f * _h, low = top - long_ * At(Bone::Hips).y;
  const auto holding = [&](Vec3 point) {
    const float down = Clamp01((top - point.y) / (0.55f * _h));
    return By(Bone::Hips, point.x < 0 ? Bone::LeftUpperLeg : Bone::RightUpperLeg,
              down * Clamp01(std::abs(point.x) / (0.05f * _h)) * 0.85f);
  };
  const Vec2 wide = Vec2(0.086f * body.hips, 0.068f * body.girth) * _h;
  const auto ring = [&](float t, float wider, const Paint& color) {
    return Ring{Vec3(0, glm::mix(top, low, t), 0), wide * wider, color, {}, 0.25f};
  };
  _clay.Loft({ring(1, flare * 0.9f, paint.Darker(0.5f)), ring(1, flare * 1.02f, hem), ring(0.9f, flare, hem),
              ring(0.88f, flare * 0.985f, paint.Darker(0.85f)), ring(0.45f, 1 + (flare - 1) * 0.6f, paint),
              ring(0, 1, paint)},
             10, holding);
}

void Carver::Robe() {
  const Body& body = _figure.body;
  const Paint paint = Of("dark"), hem = Color("accent"), front = Color("light");
  const float flare = Say("flare", 1.8f);
  const float top = At(Bone::Hips).y + 0.06f * _h, low = Say("off", 0.035f) * _h;
  const auto holding = [&](Vec3 point) {
    const float down = Clamp01((top - point.y) / (top - low));
    return By(Bone::Hips, Bone::Hem, down * 3);
  };
  const Vec2 wide = Vec2(0.088f * body.hips, 0.072f * body.girth) * _h;
  const auto ring = [&](float t, float wider, const Paint& color) {
    return Ring{Vec3(0, glm::mix(top, low, t), -0.012f * _h * t), wide * wider, color, {}, 0.15f};
  };
  _clay.Loft({ring(1, flare * 0.9f, paint.Darker(0.5f)), ring(1, flare * 1.02f, hem),
              ring(0.94f, flare * 0.99f, hem), ring(0.925f, flare * 0.975f, paint.Darker(0.85f)),
              ring(0.6f, 1 + (flare - 1) * 0.6f, paint), ring(0.25f, 1 + (flare - 1) * 0.22f, paint),
              ring(0, 1, paint)},
             12, holding);
  // A panel down the front, as long as the robe.
  std::vector<std::vector<Vec3>> rows;
  for (const float t : {0.0f, 0.25f, 0.6f, 0.9f}) {
    const float out = (1 + (flare - 1) * (t < 0.3f ? t * 0.9f : t)) * wide.y * 1.05f;
    const float side = (0.35f + t * 0.35f) * wide.x;
    const float y = glm::mix(top, low, t);
    rows.push_back({{side, y, out * 0.93f - 0.012f * _h * t},
                    {0, y, out - 0.012f * _h * t},
                    {-side, y, out * 0.93f - 0.012f * _h * t}});
  }
  _clay.Sheet(rows, front, front.Darker(), holding, &hem);
}

void Carver::Sleeves() {
  const Paint paint = Of("dark"), hem = Color("accent");
  const float wide = Say("size", 1) * 0.085f * _h;
  for (const float side : {-1.0f, 1.0f}) {
    const Bone upper = Side(Bone::LeftUpperArm, side), lower = Side(Bone::LeftLowerArm, side);
    const Vec3 shoulder = At(upper), elbow = At(lower), wrist = At(Side(Bone::LeftHand, side));
    _clay.Loft({{wrist + Vec3(0, 0.005f * _h, -0.01f * _h), Vec2(wide * 0.6f, wide * 0.9f),
                 paint.Darker(0.5f), By(lower)},
                {wrist, Vec2(wide * 0.72f, wide), hem, By(lower)},
                {glm::mix(wrist, elbow, 0.14f), Vec2(wide * 0.68f, wide * 0.92f), hem, By(lower)},
                {glm::mix(wrist, elbow, 0.17f), Vec2(wide * 0.66f, wide * 0.88f), paint, By(lower)},
                {elbow, Vec2(wide * 0.52f), paint, By(lower, upper, 0.5f)},
                {glm::mix(elbow, shoulder, 0.6f), Vec2(wide * 0.52f), paint, By(upper)},
                {shoulder + Vec3(0, 0.012f * _h, 0), Vec2(wide * 0.5f), paint, By(upper)}});
  }
}

void Carver::Breastplate() {
  const Body& body = _figure.body;
  const Paint metal = Of("metal"), trim = Color("accent");
  const float wide = body.shoulders, girth = body.girth;
  const auto ring = [&](float y, float x, float z, const Paint& paint, Hold hold) {
    return Ring{Vec3(0, At(Bone::Hips).y + y * _h, 0.008f * _h), Vec2(x, z) * _h, paint, hold, 0.35f};
  };
  _clay.Loft(
      {ring(0.085f, 0.082f * girth, 0.068f * girth, metal.Darker(), By(Bone::Spine)),
       ring(0.13f, 0.1f * (girth + wide) / 2, 0.08f * girth, metal, By(Bone::Spine, Bone::Chest, 0.7f)),
       ring(0.205f, 0.122f * wide, 0.09f * girth, metal, By(Bone::Chest)),
       ring(0.262f, 0.112f * wide, 0.074f * girth, metal, By(Bone::Chest)),
       ring(0.285f, 0.075f * wide, 0.058f * girth, trim, By(Bone::Chest))});
  const float front = 0.098f * girth * _h;
  _clay.Leaf(Vec3(0, At(Bone::Hips).y + 0.2f * _h, front),
             {{0, 0.045f * _h}, {-0.03f * _h, 0}, {0, -0.055f * _h}, {0.03f * _h, 0}}, 0.01f * _h, trim,
             By(Bone::Chest));
}

void Carver::Belt() {
  const Body& body = _figure.body;
  const Paint leather = Of("hair").Darker(0.8f), metal = Color("metal");
  const float y = At(Bone::Hips).y + 0.045f * _h;
  const Vec2 wide = Vec2(0.092f * std::max(body.hips, body.girth * 0.95f), 0.075f * body.girth) * _h;
  _clay.Loft({{Vec3(0, y - 0.016f * _h, 0), wide, leather, By(Bone::Hips), 0.25f},
              {Vec3(0, y + 0.016f * _h, 0), wide * 0.98f, leather, By(Bone::Hips), 0.25f}},
             10);
  _clay.Block(Vec3(0, y, wide.y), Vec3(0.022f, 0.02f, 0.01f) * _h, metal, By(Bone::Hips));
  if (Say("pouches", 1) > 0) {
    _clay.Block(Vec3(wide.x * 0.8f, y - 0.02f * _h, wide.y * 0.62f), Vec3(0.02f, 0.026f, 0.014f) * _h,
                leather.Darker(), By(Bone::Hips), FromEuler({0, 40, 0}));
  }
}

void Carver::Collar() {
  const Paint paint = Of("accent");
  const float high = Say("size", 1) * 0.05f * _h;
  const Vec3 neck = At(Bone::Neck);
  const Quat open = FromEuler({22, 0, 0});  // it leaves the chin free
  _clay.Loft({{neck + Vec3(0, -0.03f * _h, 0), Vec2(0.064f, 0.05f) * _h, paint, By(Bone::Chest)},
              {neck + Vec3(0, high, -0.01f * _h), Vec2(0.072f, 0.066f) * _h, paint,
               By(Bone::Chest, Bone::Neck, 0.5f), 0, open},
              {neck + Vec3(0, high * 0.7f, -0.008f * _h), Vec2(0.05f, 0.046f) * _h, paint.Darker(0.6f),
               By(Bone::Neck), 0, open}},
             9);
}

void Carver::Pauldrons() {
  const Paint metal = Of("metal"), trim = Color("accent");
  const float size = Say("size", 1) * 0.07f * _h;
  const std::string only = Word("side", {"both", "left", "right"});
  const auto layers = static_cast<int32_t>(Say("layers", 2));
  for (const float side : {-1.0f, 1.0f}) {
    if (only != "both" && (only == "left") != (side < 0)) continue;
    const Bone arm = Side(Bone::LeftUpperArm, side);
    for (int32_t layer = 0; layer < layers; ++layer) {
      const float small = 1 - 0.16f * static_cast<float>(layer);
      const Quat tilt = FromEuler({0, 0, side * (-18 - 20 * static_cast<float>(layer))});
      const Vec3 center = At(arm) + Vec3(side * 0.012f, 0.022f - 0.03f * static_cast<float>(layer), 0) * _h;
      const auto ring = [&](float y, float wide, const Paint& paint) {
        return Ring{center + tilt * Vec3(0, y * size, 0),
                    Vec2(wide, wide * 1.05f) * size * small,
                    paint,
                    By(arm),
                    0.2f,
                    tilt};
      };
      _clay.Loft({ring(-0.35f, 0.95f, trim), ring(-0.2f, 1.08f, trim), ring(-0.12f, 1.04f, metal),
                  ring(0.3f, 0.82f, metal), ring(0.55f, 0.38f, metal)});
    }
    if (Say("spike", 0) > 0) {
      const Vec3 from = At(arm) + Vec3(side * 0.03f, 0.05f, 0) * _h;
      _clay.Tube({from, from + Vec3(side * 0.5f, 0.8f, 0) * size * Say("spike", 0),
                  from + Vec3(side * 0.7f, 1.7f, 0) * size * Say("spike", 0)},
                 {size * 0.34f, size * 0.2f, 0}, metal, By(arm));
    }
  }
}

void Carver::Fur() {
  const Paint paint = Of("hair"), tip = paint.Mixed(Color("light"), 0.45f);
  const float size = Say("size", 1);
  const int32_t tufts = 15;
  for (int32_t row = 0; row < 2; ++row) {
    for (int32_t i = 0; i < tufts; ++i) {
      const float angle = (static_cast<float>(i) + 0.5f * static_cast<float>(row)) / tufts * 2 * half;
      const Vec3 out(std::cos(angle) * _figure.body.shoulders, 0, std::sin(angle) * 0.72f);
      const Vec3 from = At(Bone::Neck) + Vec3(0, -0.005f - 0.022f * static_cast<float>(row), 0) * _h +
                        out * (0.055f + 0.03f * static_cast<float>(row)) * _h;
      const Vec3 way = Normalize(out + Vec3(0, -0.35f - 0.4f * static_cast<float>(row), 0));
      _clay.Tube(
          {from, from + way * 0.035f * _h * size, from + (way + Vec3(0, -0.35f, 0)) * 0.07f * _h * size},
          {0.026f * _h * size, 0.022f * _h * size, 0}, paint, By(Bone::Chest), 5, 0.7f, nullptr, tip);
    }
  }
}

void Carver::Scarf() {
  const Paint paint = Of("accent");
  const Vec3 neck = At(Bone::Neck);
  _clay.Hoop(neck + Vec3(0, 0.004f * _h, 0), 0.05f * _h, 0.024f * _h, paint,
             By(Bone::Neck, Bone::Chest, 0.5f), FromEuler({8, 0, 0}), 10);
  const float long_ = Say("length", 0.4f) * _h;
  const Vec3 from = neck + Vec3(-0.03f, 0, -0.055f) * _h;
  const auto holding = [&, from](Vec3 point) {
    const float down = (from.y - point.y) / long_;
    return down < 0.3f ? By(Bone::Chest, Bone::Tail, down * 3.3f)
                       : By(Bone::Tail, Bone::TailEnd, (down - 0.3f) * 1.6f);
  };
  for (const float side : {-0.4f, 0.6f}) {
    std::vector<std::vector<Vec3>> rows;
    for (int32_t i = 0; i <= 4; ++i) {
      const float t = static_cast<float>(i) / 4;
      const Vec3 middle =
          from + Vec3(side * 0.05f * _h * t, -t * long_ * (1 - 0.12f * side), -0.06f * _h * std::sqrt(t));
      const float wide = (0.018f + 0.022f * t) * _h;
      rows.push_back({middle - Vec3(wide, 0, 0), middle + Vec3(wide, 0, 0)});
    }
    _clay.Sheet(rows, paint, paint.Darker(), holding);
  }
}

void Carver::Cloak() {
  const Paint outside = Of("accent"), inside = Color("dark").Darker(0.8f);
  const std::string edge = Setting("hem").Text();
  const Paint hem = edge.empty() ? outside.Darker(0.85f) : Color(edge.c_str());
  const float long_ = Say("length", 0.75f), wide = Say("width", 1), ragged = Say("ragged", 0);
  const Body& body = _figure.body;
  const float top = At(Bone::Neck).y - 0.005f * _h, low = top - long_ * (top - 0.04f * _h);
  const float middle = At(Bone::CloakMiddle).y, end = At(Bone::CloakEnd).y, first = At(Bone::Cloak).y;
  const auto holding = [=](Vec3 point) {
    if (point.y > first) return By(Bone::Chest, Bone::Cloak, 0.4f);
    if (point.y > middle) return By(Bone::Cloak, Bone::CloakMiddle, (first - point.y) / (first - middle));
    return By(Bone::CloakMiddle, Bone::CloakEnd, (middle - point.y) / (middle - end));
  };
  std::vector<std::vector<Vec3>> rows;
  constexpr int32_t columns = 9, steps = 7;
  for (int32_t row = 0; row <= steps; ++row) {
    const float t = static_cast<float>(row) / steps;
    std::vector<Vec3> line;
    for (int32_t i = 0; i < columns; ++i) {
      const float side = static_cast<float>(i) / (columns - 1) * 2 - 1;
      // From one shoulder around the back to the other, opening downwards; folds deepen towards the hem.
      const float angle = side * (1.28f + 0.1f * t);
      const float reach = (0.116f * body.shoulders + 0.075f * t * wide) * _h;
      const float fold = (i % 2 ? 1.0f : -1.0f) * 0.014f * t * _h;
      float y = glm::mix(top, low, t) - std::abs(side) * 0.025f * _h * (1 - t);
      if (row == steps && ragged > 0) y += (i * 7 % 5) * 0.018f * _h * ragged;
      const float back = (0.07f * body.girth + 0.095f * t * (0.6f + 0.4f * wide)) * _h;
      line.emplace_back(std::sin(angle) * (reach + fold) * 1.03f, y,
                        -std::cos(angle) * (back + fold) + 0.008f * _h - 0.03f * _h * t);
    }
    rows.push_back(std::move(line));
  }
  _clay.Sheet(rows, outside, inside, holding, &hem);
  for (const float side : {-1.0f, 1.0f}) {
    _clay.Ball(At(Bone::Neck) + Vec3(side * 0.062f * body.shoulders, -0.022f, 0.045f) * _h, Vec3(0.014f) * _h,
               Color("metal"), By(Bone::Chest), 6);
  }
}

// The long split tails of a travelling coat.
void Carver::Coat() {
  const Paint paint = Of("dark"), lining = Color("accent");
  const Body& body = _figure.body;
  const float top = At(Bone::Hips).y + 0.06f * _h, low = top - Say("length", 0.75f) * (top - 0.05f * _h);
  for (const float side : {-1.0f, 1.0f}) {
    const auto holding = [=, this](Vec3 point) {
      const float down = Clamp01((top - point.y) / (0.6f * _h));
      return By(Bone::Hips, side < 0 ? Bone::LeftUpperLeg : Bone::RightUpperLeg, down * 0.7f);
    };
    std::vector<std::vector<Vec3>> rows;
    for (int32_t row = 0; row <= 5; ++row) {
      const float t = static_cast<float>(row) / 5;
      std::vector<Vec3> line;
      for (int32_t i = 0; i < 5; ++i) {
        const float around = static_cast<float>(i) / 4;  // from the middle of the back to the front
        const float angle = glm::mix(0.06f + 0.12f * t, 2.35f - 0.3f * t, around);
        const Vec2 reach = Vec2(0.094f * body.hips + 0.05f * t, 0.076f * body.girth + 0.06f * t) * _h;
        line.emplace_back(side * std::sin(angle) * reach.x, glm::mix(top, low + around * 0.05f * _h, t),
                          -std::cos(angle) * reach.y);
      }
      if (side < 0) std::ranges::reverse(line);
      rows.push_back(std::move(line));
    }
    _clay.Sheet(rows, paint, lining, holding);
  }
}

void Carver::Wings() {
  const Paint base = Of("light");
  const Paint tip{Color("accent").color, base.glow};
  const float size = Say("size", 1) * _h;
  const auto feathers = static_cast<int32_t>(Say("feathers", 7));
  for (const float side : {-1.0f, 1.0f}) {
    const Bone wing = side < 0 ? Bone::LeftWing : Bone::RightWing;
    const Vec3 root = At(wing);
    for (int32_t i = 0; i < feathers; ++i) {
      const float t = static_cast<float>(i) / static_cast<float>(feathers - 1);
      const float angle = glm::mix(62.0f, -62.0f, t);  // from top to bottom, folded back
      const float long_ = (0.34f + 0.2f * std::sin(t * half * 0.75f)) * size;
      const Vec3 start =
          root + Vec3(side * (0.1f * std::sin(t * half) + 0.02f), 0.13f - 0.2f * t, -0.02f * t) * size;
      const Quat turn = FromEuler({0, side * 32, 0}) * FromEuler({0, 0, side * angle});
      const float w = 0.036f * size;
      std::vector<Vec2> outline = {
          {0, -w * 0.6f}, {long_ * 0.55f, -w}, {long_, 0}, {long_ * 0.6f, w}, {0, w * 0.7f}};
      for (Vec2& point : outline) point.x *= side;
      _clay.Leaf(start, outline, 0.007f * size, base.Mixed(tip, t * 0.6f), By(wing), turn, &tip);
    }
  }
}

void Carver::Pack() {
  const Paint leather = Of("hair"), roll = Color("accent"), metal = Color("metal");
  const float size = Say("size", 1) * _h;
  const Vec3 back = At(Bone::Chest) + Vec3(0, 0.02f * _h, -0.075f * _figure.body.girth * _h - 0.07f * size);
  _clay.Block(back, Vec3(0.1f, 0.13f, 0.07f) * size, leather, By(Bone::Chest), FromEuler({4, 0, 0}), 0.88f);
  _clay.Block(back + Vec3(0, 0.045f, -0.05f) * size, Vec3(0.085f, 0.05f, 0.035f) * size, leather.Darker(),
              By(Bone::Chest));
  _clay.Tube({back + Vec3(-0.135f, 0.155f, 0) * size, back + Vec3(0.135f, 0.155f, 0) * size}, {0.042f * size},
             roll, By(Bone::Chest), 8);
  _clay.Tube({back + Vec3(-0.12f, -0.155f, -0.01f) * size, back + Vec3(0.12f, -0.155f, -0.01f) * size},
             {0.03f * size}, roll.Darker(), By(Bone::Chest), 8);
  _clay.Ball(back + Vec3(0.125f, -0.06f, -0.02f) * size, Vec3(0.032f, 0.045f, 0.032f) * size, metal,
             By(Bone::Chest));
  const float chest = 0.077f * _figure.body.girth;
  for (const float side : {-1.0f, 1.0f}) {
    const Vec3 shoulder = At(Side(Bone::LeftUpperArm, side)) * Vec3(0.6f, 1, 1);
    _clay.Tube({back + Vec3(side * 0.06f, 0.1f, 0.06f) * size, shoulder + Vec3(0, 0.045f, 0) * _h,
                shoulder + Vec3(0, -0.03f, chest) * _h, shoulder + Vec3(0.01f * side, -0.12f, chest) * _h},
               {0.013f * _h}, leather.Darker(), By(Bone::Chest), 4, 0.5f);
  }
}

void Carver::Banner() {
  const Paint cloth = Of("accent"), pole = Color("hair"), metal = Color("metal"), sign = Color("light");
  const float high = Say("size", 1) * 0.62f * _h;
  const Vec3 foot = At(Bone::Chest) + Vec3(-0.03f, -0.08f, -0.1f) * _h,
             top = foot + Vec3(-0.02f * _h, high + 0.2f * _h, -0.05f * _h);
  _clay.Tube({foot, top}, {0.011f * _h}, pole, By(Bone::Chest), 6);
  _clay.Ball(top, Vec3(0.02f, 0.032f, 0.02f) * _h, metal, By(Bone::Chest), 6);
  const float wide = 0.13f * _h * Say("size", 1);
  _clay.Tube({top + Vec3(-wide, -0.04f * _h, 0), top + Vec3(wide, -0.04f * _h, 0)}, {0.009f * _h}, pole,
             By(Bone::Chest), 6);
  std::vector<std::vector<Vec3>> rows;
  for (int32_t row = 0; row <= 5; ++row) {
    const float t = static_cast<float>(row) / 5;
    std::vector<Vec3> line;
    for (const float side : {-1.0f, 0.0f, 1.0f}) {
      const float cut = row == 5 && side == 0 ? 0.09f * _h : 0;
      line.push_back(top + Vec3(side * wide * (1 - 0.06f * t), -0.045f * _h - t * high * 0.62f + cut,
                                -0.02f * _h * std::sin(t * 5 + side)));
    }
    rows.push_back(std::move(line));
  }
  const float upper = top.y, length = high * 0.62f;
  const auto holding = [=](Vec3 point) {
    return By(Bone::Chest, Bone::Cloak, Clamp01((upper - point.y) / length) * 0.5f);
  };
  _clay.Sheet(rows, cloth, cloth.Darker(0.85f), holding);
  _clay.Leaf(top + Vec3(0, -0.2f * _h, -0.035f * _h),
             {{0, 0.05f * _h}, {-0.035f * _h, 0}, {0, -0.05f * _h}, {0.035f * _h, 0}}, 0.006f * _h, sign,
             By(Bone::Chest, Bone::Cloak, 0.2f));
}

void Carver::Quiver() {
  const Paint leather = Of("hair"), feather = Color("accent");
  const Vec3 foot = At(Bone::Chest) + Vec3(-0.06f, -0.1f, -0.1f) * _h,
             way = Normalize(Vec3(0.45f, 1, -0.12f));
  _clay.Tube({foot, foot + way * 0.27f * _h}, {0.028f * _h, 0.036f * _h}, leather, By(Bone::Chest), 7);
  for (int32_t i = 0; i < 5; ++i) {
    const Vec3 aside = Vec3(std::cos(i * 2.4f), 0, std::sin(i * 2.4f)) * 0.016f * _h;
    const Vec3 from = foot + way * 0.25f * _h + aside;
    _clay.Tube({from, from + way * 0.1f * _h}, {0.004f * _h}, leather.Darker(), By(Bone::Chest), 4);
    _clay.Leaf(from + way * 0.09f * _h,
               {{0, 0.035f * _h}, {-0.012f * _h, 0}, {0, -0.03f * _h}, {0.012f * _h, 0}}, 0.003f * _h,
               feather, By(Bone::Chest), FromEuler({0, i * 50.0f, -24}));
  }
}

// Blades of light that stand behind the shoulders like a rising sun.
void Carver::Rays() {
  Paint light = Of("accent"), heart = light.Mixed(Color("light"), 0.7f);
  light.glow = 0.55f;
  heart.glow = 0.8f;
  const float size = Say("size", 1) * _h, arc = Say("arc", 200), wide = Say("wide", 1) * 0.024f * size;
  const auto count = static_cast<int32_t>(Say("count", 9));
  const Vec3 center = At(Bone::Neck) + Vec3(0, -0.01f, -Say("behind", 0.15f)) * _h;
  for (int32_t i = 0; i < count; ++i) {
    const Quat turn = FromEuler({0, 0, (static_cast<float>(i) / static_cast<float>(count - 1) - 0.5f) * arc});
    const float long_ = (i % 2 ? 0.13f : 0.21f) * size;
    _clay.Leaf(center + turn * Vec3(0, 0.24f * size, 0),
               {{0, long_}, {-wide, 0}, {0, -0.05f * size}, {wide, 0}}, 0.012f * size, heart, By(Bone::Chest),
               turn, &light);
  }
}
