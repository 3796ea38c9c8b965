#include "tools/pack/Carver.h"

// Weapons, and everything else that hands hold.

Bone Carver::HoldingHand() {
  return Word("side", {"right", "left"}) == "left" ? Bone::LeftHand : Bone::RightHand;
}

Vec3 Carver::Grip(Bone hand) const {
  return At(hand) + _figure.body.Palm();
}

void Carver::EndsAt(Bone hand, Vec3 place) {
  (hand == _figure.weapon.hand ? _figure.weapon : _figure.offhand).place = place;
}

void Carver::Shaft(float back, float front, float thick, const Paint& paint) {
  const Bone hand = HoldingHand();
  const Vec3 grip = Grip(hand);
  _clay.Tube({grip - Vec3(0, 0, back), grip + Vec3(0, 0, front)}, {thick}, paint, By(hand), 6);
}

// A blade along the weapon, thick in the middle and sharp at its sides.
void Carver::Blade(float from, float length, float wide, const Paint& paint, float curve) {
  const Bone hand = HoldingHand();
  const Vec3 grip = Grip(hand);
  std::vector<Ring> rings;
  for (const auto& [along, part] :
       {std::pair(0.0f, 0.8f), {0.12f, 1.0f}, {0.5f, 0.92f}, {0.8f, 0.85f}, {1.0f, 0.02f}}) {
    const Vec3 center = grip + Vec3(0, curve * along * along * length, from + along * length);
    rings.push_back({center, Vec2(wide * 0.2f, wide) * part, paint.Mixed(Color("light"), along * 0.25f),
                     By(hand), 0, Along(Vec3(0, curve * 2 * along, 1))});
  }
  _clay.Loft(rings, 4, nullptr, 0);
  EndsAt(hand, rings.back().center);
}

void Carver::Sword() {
  const float size = Say("size", 1) * _h;
  const Paint metal = Of("metal"), trim = Color("accent"), leather = Color("hair").Darker();
  const Bone hand = HoldingHand();
  Shaft(0.07f * size, 0.06f * size, 0.012f * _h, leather);
  _clay.Ball(Grip(hand) - Vec3(0, 0, 0.08f * size), Vec3(0.018f) * size, trim, By(hand), 6);
  _clay.Block(Grip(hand) + Vec3(0, 0, 0.066f * size), Vec3(0.014f, 0.062f, 0.013f) * size, trim, By(hand));
  Blade(0.07f * size, 0.46f * size, Say("wide", 1) * 0.032f * size, metal, Say("curve", 0));
}

void Carver::Spear() {
  const float size = Say("size", 1) * _h;
  const Paint metal = Of("metal"), trim = Color("accent");
  Shaft(0.55f * size, 0.46f * size, 0.011f * _h, Color("hair"));
  Blade(0.44f * size, 0.2f * size, 0.036f * size, metal);
  const Bone hand = HoldingHand();
  const Vec3 neck = Grip(hand) + Vec3(0, 0, 0.44f * size);
  _clay.Hoop(neck, 0.016f * size, 0.008f * size, trim, By(hand), FromEuler({90, 0, 0}), 8);
  for (const float side : {-1.0f, 1.0f}) {
    _clay.Leaf(neck - Vec3(0, 0, 0.01f * size),
               {{0, 0}, {0.03f * size, -0.06f * size}, {0, -0.16f * size}, {-0.02f * size, -0.06f * size}},
               0.004f * size, trim, By(hand), FromEuler({70, 0, 24 * side}));
  }
}

void Carver::Staff() {
  const float size = Say("size", 1) * _h;
  const Paint metal = Of("metal");
  Paint light = Color("accent");
  light.color = Lerp(light.color, {1, 1, 1, 1}, 0.2f);
  light.glow = 1;
  Shaft(0.53f * size, 0.36f * size, 0.013f * _h, Color("hair"));
  const Bone hand = HoldingHand();
  const Vec3 top = Grip(hand) + Vec3(0, 0, 0.45f * size);
  EndsAt(hand, top);
  const std::string style = Word("style", {"ring", "branch", "orb"});
  if (style == "ring") {
    _clay.Hoop(top, 0.085f * size, 0.012f * size, metal, By(hand), Quat(1, 0, 0, 0), 18);
    _clay.Ball(top, Vec3(0.03f) * size, light, By(hand), 8);
    _clay.Hoop(top, 0.05f * size, 0.006f * size, light, By(hand), FromEuler({0, 0, 55}), 14);
  } else if (style == "branch") {
    for (const float side : {-1.0f, 1.0f}) {
      _clay.Tube({top - Vec3(0, 0, 0.1f * size), top + Vec3(0.07f * side, 0, -0.02f) * size,
                  top + Vec3(0.08f * side, 0, 0.09f) * size, top + Vec3(0.02f * side, 0, 0.14f) * size},
                 {0.014f * size, 0.014f * size, 0.01f * size, 0}, Color("hair"), By(hand), 5);
    }
    _clay.Ball(top + Vec3(0, 0, 0.03f) * size, Vec3(0.03f, 0.03f, 0.045f) * size, light, By(hand), 6);
  } else {
    _clay.Ball(top - Vec3(0, 0, 0.04f) * size, Vec3(0.045f) * size, light, By(hand), 8);
    _clay.Hoop(top - Vec3(0, 0, 0.08f) * size, 0.036f * size, 0.013f * size, metal, By(hand),
               FromEuler({90, 0, 0}), 10);
  }
}

void Carver::Hammer() {
  const float size = Say("size", 1) * _h;
  const Paint metal = Of("metal"), trim = Color("accent");
  const Bone hand = HoldingHand();
  Shaft(0.16f * size, 0.42f * size, 0.014f * _h, Color("hair"));
  const Vec3 top = Grip(hand) + Vec3(0, 0, 0.42f * size);
  EndsAt(hand, top);
  _clay.Block(top, Vec3(0.055f, 0.11f, 0.06f) * size, metal, By(hand));
  for (const float side : {-1.0f, 1.0f})
    _clay.Block(top + Vec3(0, 0.1f * side, 0) * size, Vec3(0.066f, 0.022f, 0.07f) * size, trim, By(hand));
}

void Carver::Axe() {
  const float size = Say("size", 1) * _h;
  const Paint metal = Of("metal"), trim = Color("accent");
  const Bone hand = HoldingHand();
  Shaft(0.14f * size, 0.42f * size, 0.013f * _h, Color("hair"));
  const Vec3 top = Grip(hand) + Vec3(0, 0, 0.37f * size);
  EndsAt(hand, top);
  const Quat flat = FromEuler({0, 90, 0});
  for (const float side : {-1.0f, 1.0f}) {
    if (side > 0 && Say("double", 0) <= 0) continue;
    std::vector<Vec2> outline = {{-0.03f, 0}, {-0.1f, -0.13f}, {-0.02f, -0.16f}, {0.08f, -0.13f}, {0.03f, 0}};
    for (Vec2& point : outline) point *= Vec2(size, -size * side);
    _clay.Leaf(top, outline, 0.022f * size, metal, By(hand), flat, &trim);
  }
}

void Carver::Bow() {
  const float size = Say("size", 1) * _h;
  const Paint wood = Of("hair"), trim = Color("accent"), metal = Color("metal");
  const Bone hand = HoldingHand();
  const Vec3 grip = Grip(hand);
  const Vec3 nock = _figure.skeleton.places[Number(Bone::Nock)] = grip - Vec3(0, 0, 0.13f * size);
  if (hand != _figure.weapon.hand) std::swap(_figure.weapon, _figure.offhand);
  EndsAt(hand, grip + Vec3(0, 0, 0.06f * size));
  const auto drawn = [=](Vec3 point) {
    return std::abs(point.y - nock.y) < 0.1f ? By(Bone::Nock) : By(hand);
  };
  // Held upright when the hand points forward.
  for (const float side : {-1.0f, 1.0f}) {
    _clay.Tube({grip, grip + Vec3(0, 0.16f * side, 0.03f) * size, grip + Vec3(0, 0.32f * side, -0.03f) * size,
                grip + Vec3(0, 0.42f * side, -0.12f) * size, grip + Vec3(0, 0.46f * side, -0.08f) * size},
               {0.015f * size, 0.017f * size, 0.013f * size, 0.009f * size, 0}, wood, By(hand), 6, 1, nullptr,
               trim);
    _clay.Tube({grip + Vec3(0, 0.42f * side, -0.12f) * size, nock}, {0.0025f * size}, Color("light"), {}, 3,
               1, drawn);
  }
  const Vec3 point = nock + Vec3(0, 0, 0.46f * size);
  _clay.Tube({nock, point}, {0.005f * size}, Color("light"), By(Bone::Nock), 4);
  _clay.Tube({point, point + Vec3(0, 0, 0.06f * size)}, {0.016f * size, 0}, trim, By(Bone::Nock), 4);
  _clay.Tube({grip - Vec3(0, 0.045f, 0) * size, grip + Vec3(0, 0.045f, 0) * size}, {0.019f * size}, metal,
             By(hand), 6);
}

void Carver::Dagger() {
  const float size = Say("size", 1) * _h;
  const Paint metal = Of("metal"), trim = Color("accent");
  const Bone hand = HoldingHand();
  Shaft(0.04f * size, 0.04f * size, 0.011f * _h, Color("hair"));
  _clay.Block(Grip(hand) + Vec3(0, 0, 0.045f * size), Vec3(0.012f, 0.032f, 0.009f) * size, trim, By(hand));
  Blade(0.045f * size, 0.26f * size, 0.028f * size, metal, Say("curve", 0.35f));
}

void Carver::Shield() {
  const Paint face = Of("accent"), metal = Color("metal"), sign = Color("light");
  const float size = Say("size", 1) * _h;
  const Bone arm = Word("side", {"left", "right"}) == "left" ? Bone::LeftHand : Bone::RightHand;
  const Vec3 center = Grip(arm) + Vec3(0, 0, 0.05f * _h);
  EndsAt(arm, center + Vec3(0, 0, 0.04f * size));
  std::vector<Vec2> outline;
  if (Word("style", {"tower", "round"}) == "round") {
    for (int32_t i = 0; i < 12; ++i)
      outline.emplace_back(std::cos(i * half / 6) * 0.2f, std::sin(i * half / 6) * 0.2f);
  } else {
    outline = {{-0.15f, 0.24f}, {0, 0.29f},  {0.15f, 0.24f},  {0.165f, 0},
               {0.12f, -0.2f},  {0, -0.32f}, {-0.12f, -0.2f}, {-0.165f, 0}};
  }
  std::vector<Vec2> rim, inner, emblem = {{0, 0.09f}, {-0.05f, 0}, {0, -0.11f}, {0.05f, 0}};
  for (const Vec2& point : outline) {
    rim.push_back(point * size);
    inner.push_back(point * 0.86f * size);
  }
  for (Vec2& point : emblem) point *= size;
  _clay.Leaf(center, rim, 0.018f * size, metal, By(arm));
  _clay.Leaf(center + Vec3(0, 0, 0.008f * size), inner, 0.034f * size, face, By(arm));
  _clay.Leaf(center + Vec3(0, 0, 0.034f * size), emblem, 0.012f * size, sign, By(arm));
}

void Carver::Orb() {
  Paint light = Of("accent");
  light.color = Lerp(light.color, {1, 1, 1, 1}, 0.3f);
  light.glow = 1;
  const float size = Say("size", 1) * _h;
  const Bone hand = HoldingHand();
  const Vec3 center = Grip(hand) + Vec3(0, -0.02f * _h, 0.075f * size + 0.03f * _h);
  EndsAt(hand, center);
  _clay.Ball(center, Vec3(0.042f) * size, light, By(hand), 8);
  _clay.Hoop(center, 0.07f * size, 0.005f * size, Color("metal"), By(hand), FromEuler({25, 0, 20}), 18);
  _clay.Hoop(center, 0.062f * size, 0.005f * size, Color("metal"), By(hand), FromEuler({80, 0, -30}), 18);
}

void Carver::Lantern() {
  Paint low = Color("accent"), high = low;  // the glass is warm below, where the flame is, and never white
  high.color = Lerp(low.color, {1, 0.95f, 0.75f, 1}, 0.4f);
  low.glow = high.glow = 0.55f;
  const Paint metal = Of("metal");
  const float size = Say("size", 1) * _h;
  const Bone hand = HoldingHand();
  const Vec3 grip = Grip(hand);
  // On a crook that points forward, so that it hangs when the hand points up.
  _clay.Tube({grip - Vec3(0, 0, 0.34f) * size, grip + Vec3(0, 0, 0.36f) * size,
              grip + Vec3(0, -0.05f, 0.44f) * size, grip + Vec3(0, -0.13f, 0.43f) * size},
             {0.012f * _h}, Color("hair"), By(hand), 6);
  const Vec3 top = grip + Vec3(0, -0.13f, 0.4f) * size;
  EndsAt(hand, top - Vec3(0, 0, 0.1f * size));
  const Quat hang = FromEuler({90, 0, 0});
  const auto ring = [&](float down, float wide, const Paint& paint) {
    return Ring{top - Vec3(0, 0, down * size), Vec2(wide) * size, paint, By(hand), 0.3f, hang};
  };
  _clay.Loft({ring(0.16f, 0.04f, metal), ring(0.145f, 0.05f, metal), ring(0.143f, 0.038f, low),
              ring(0.05f, 0.038f, high), ring(0.048f, 0.055f, metal), ring(0, 0.012f, metal)},
             6);
}

void Carver::Book() {
  const Paint cover = Of("accent"), page = Color("light");
  const float size = Say("size", 1) * _h;
  const Bone hand = HoldingHand();
  const Vec3 center = Grip(hand) + Vec3(0, -0.01f * _h, 0.05f * _h);
  for (const float side : {-1.0f, 1.0f}) {
    const Quat open = FromEuler({0, 0, side * 16});
    _clay.Block(center + open * Vec3(0.062f * side, 0, 0) * size, Vec3(0.064f, 0.006f, 0.088f) * size, cover,
                By(hand), open);
    _clay.Block(center + open * Vec3(0.058f * side, 0.013f, 0) * size, Vec3(0.056f, 0.01f, 0.08f) * size,
                page, By(hand), open);
  }
}

void Carver::Fan() {
  const Paint cloth = Of("accent"), metal = Color("metal");
  const float size = Say("size", 1) * _h;
  const Bone hand = HoldingHand();
  const Vec3 grip = Grip(hand);
  for (int32_t i = 0; i < 9; ++i) {
    const Quat turn = FromEuler({0, 90, 0}) * FromEuler({0, 0, 90.0f + (static_cast<float>(i) - 4) * 17});
    const float w = 0.034f * size, long_ = 0.27f * size;
    const Paint& paint = i % 2 ? cloth : Color("light");
    _clay.Leaf(grip,
               {{-0.004f * size, 0}, {-w, long_ * 0.92f}, {0, long_}, {w, long_ * 0.92f}, {0.004f * size, 0}},
               0.004f * size, paint, By(hand), turn);
  }
  _clay.Ball(grip, Vec3(0.018f) * size, metal, By(hand), 6);
  EndsAt(hand, grip + Vec3(0, 0, 0.24f * size));
}

void Carver::Claws() {
  const Paint metal = Of("metal");
  const float size = Say("size", 1) * _h;
  for (const float side : {-1.0f, 1.0f}) {
    const Bone hand = Side(Bone::LeftHand, side);
    const Vec3 from = Grip(hand) + Vec3(0, -0.015f * _h, 0);
    EndsAt(hand, from - Vec3(0, 0.12f * size, 0));
    for (int32_t i = 0; i < 3; ++i) {
      const float z = (static_cast<float>(i) - 1) * 0.022f * _h * _figure.body.hands;
      _clay.Tube({from + Vec3(0, 0, z), from + Vec3(side * 0.012f, -0.06f, 0) * size + Vec3(0, 0, z * 1.2f),
                  from + Vec3(-side * 0.008f, -0.13f, 0.02f) * size + Vec3(0, 0, z * 1.3f)},
                 {0.011f * size, 0.01f * size, 0}, metal, By(hand), 5);
    }
  }
}

void Carver::Gauntlet() {
  const Paint metal = Of("metal"), trim = Color("accent");
  const float size = Say("size", 1);
  const std::string only = Word("side", {"both", "left", "right"});
  for (const float side : {-1.0f, 1.0f}) {
    if (only != "both" && (only == "left") != (side < 0)) continue;
    const Bone lower = Side(Bone::LeftLowerArm, side), hand = Side(Bone::LeftHand, side);
    const Vec3 elbow = At(lower), wrist = At(hand);
    const float w = 0.05f * _h * size;
    _clay.Loft({{wrist, Vec2(w * 0.9f), trim, By(lower)},
                {glm::mix(wrist, elbow, 0.12f), Vec2(w * 0.95f), metal, By(lower)},
                {glm::mix(wrist, elbow, 0.6f), Vec2(w * 1.12f), metal, By(lower)},
                {glm::mix(wrist, elbow, 0.75f), Vec2(w * 1.2f), trim, By(lower)},
                {glm::mix(wrist, elbow, 0.78f), Vec2(w * 0.9f), metal.Darker(), By(lower)}},
               8);
    const float fist = 0.042f * _h * _figure.body.hands * (0.6f + 0.4f * size);
    _clay.Block(wrist - Vec3(0, fist, 0), Vec3(fist * 0.85f, fist * 1.15f, fist * 1.1f), metal, By(hand));
    for (int32_t i = 0; i < 3; ++i) {
      _clay.Block(wrist + Vec3(side * 0.8f, -1.5f, (static_cast<float>(i) - 1) * 0.65f) * fist,
                  Vec3(0.25f, 0.3f, 0.25f) * fist, trim, By(hand));
    }
  }
}
