#include "tools/pack/Carver.h"

// Hair and beards, carved in a few large locks that fit the skull.
namespace {

struct Cut {
  std::string_view name;
  Skull::Cover cover;
  float bumps = 0;
};

constexpr Cut cuts[] = {
    {"cropped", {{0.77f, 0.75f, 0.68f, 0.42f, 0.55f, 0.25f, 0.14f, 0.12f}, 0.035f, 0.03f, 0.04f, 0.06f}},
    {"curled", {{0.76f, 0.72f, 0.62f, 0.4f, 0.36f, 0.2f, 0.12f, 0.12f}, 0.13f, 0.14f, 0.15f, 0.16f}, 0.45f},
    {"long", {{0.82f, 0.74f, 0.64f, 0.5f, -0.3f, -0.4f, -0.36f, -0.5f}, 0.05f, 0.09f, 0.1f, 0.08f}},
    {"tied", {{0.8f, 0.78f, 0.72f, 0.52f, 0.56f, 0.35f, 0.26f, 0.24f}, 0.025f, 0.025f, 0.03f, 0.06f}},
    {"wild", {{0.78f, 0.74f, 0.66f, 0.36f, 0.5f, 0.1f, 0, 0}, 0.05f, 0.05f, 0.1f, 0.1f}},
    {"bald", {}},
    {"braided", {{0.84f, 0.75f, 0.6f, 0.4f, 0.4f, 0.1f, 0.1f, 0.1f}, 0.03f, 0.04f, 0.05f, 0.06f}},
    {"piled", {{0.78f, 0.75f, 0.68f, 0.5f, 0.58f, 0.4f, 0.3f, 0.3f}, 0.04f, 0.04f, 0.05f, 0.1f}},
};

}  // namespace

bool Carver::HairHidesEars() const {
  const auto cut = std::ranges::find(cuts, Worn("hair")["cut"].View(), &Cut::name);
  return cut != std::end(cuts) && cut->cover.edge[4] < Skull::eyesAt;
}

bool Carver::IsBareheaded() const {
  return std::ranges::none_of(
      std::initializer_list<std::string_view>{"hair", "mane", "helm", "hat", "hood", "flame", "beak"},
      [this](std::string_view part) { return Wears(part); });
}

void Carver::Cover(const Skull::Cover& cover, const std::vector<Layer>& layers, bool isClosed, float bumps) {
  const Vec3 base = At(Bone::Head);
  std::vector<std::vector<Vec3>> rows;
  std::vector<Paint> paints;
  for (const Layer& layer : layers) {
    std::vector<Vec3>& row = rows.emplace_back();
    paints.push_back(layer.paint);
    for (int32_t i = 7; i >= -6; --i) {
      const float turn = Skull::turns[std::abs(i)], side = i < 0 ? -1.0f : 1.0f;
      const float out =
          turn < 2 ? Lerp(cover.front, cover.side, turn / 2) : Lerp(cover.side, cover.back, turn / 2 - 1);
      const float y = std::max(cover.edge[std::abs(i)] + layer.rise, layer.floor);
      const float bump = 1 + ((i + static_cast<int32_t>(rows.size())) % 2 ? bumps : -bumps);
      row.push_back(base +
                    _skull.Around(turn * side, y,
                                  Lerp(out, cover.top, Clamp01((y - 0.76f) / 0.2f)) * layer.out * bump) *
                        _headHigh);
    }
  }
  if (isClosed) {
    rows.push_back({base + Vec3(0, 0.985f + cover.top, -0.03f) * _headHigh});
    paints.push_back(paints.back());
  }
  _clay.Bowl(rows, paints, [](Vec3) { return By(Bone::Head); });
}

// A lock is thick at its root and pointed at its end.
void Carver::Lock(float turn, float y, Vec3 way, float wide, const Paint& paint) {
  const Vec3 from = _skull.Around(turn, y, -0.02f), aside = from * Vec3(1, 0, 1) * 0.35f;
  std::vector<Vec3> path = {from, from + way * 0.45f + aside * 0.4f, from + way};
  for (Vec3& point : path) point = At(Bone::Head) + point * _headHigh;
  _clay.Tube(path, {wide * _headHigh, wide * 0.9f * _headHigh, 0}, paint, By(Bone::Head), 5, 0.7f);
}

void Carver::Braid(const std::vector<Vec3>& path, float wide, const Paint& paint) {
  const float s = _headHigh;
  const Vec3 base = At(Bone::Head);
  std::vector<Vec3> points;
  std::vector<float> halves;
  for (size_t i = 0; i < path.size(); ++i) {
    points.push_back(base + path[i] * s);
    halves.push_back(wide * s * (i + 1 == path.size() ? 0 : i % 2 ? 1.25f : 0.6f));
  }
  const auto holding = [&](Vec3 point) { return By(Bone::Head, Bone::Chest, (base.y - point.y) / s * 1.2f); };
  _clay.Tube(points, halves, paint, {}, 5, 0.8f, holding);
}

void Carver::Hair() {
  const Paint hair = Of("hair");
  const Cut& cut = OneOf("cut", cuts, Chance("cut", 5));
  if (cut.name == "bald") return;
  const bool isCovered = Wears("helm") || Wears("hat");
  Skull::Cover cover = cut.cover;
  for (float* out : {&cover.front, &cover.side, &cover.back, &cover.top}) {
    if (isCovered) *out = std::min(*out, Wears("helm") ? 0.04f : 0.09f);  // no hair sticks through the hat
  }
  if (Wears("hood")) std::fill(cover.edge.begin() + 4, cover.edge.end(), 0.5f);
  std::vector<Layer> layers = {{0, 0, 0.05f, hair.Darker(0.7f)},
                               {0.03f, 0, 0.9f, hair.Darker(0.88f)},
                               {0.06f, Wears("hat") ? 0.72f : 0.76f, 1, hair}};
  if (cut.bumps > 0) layers.insert(layers.begin() + 2, {0.05f, 0.58f, 1, hair.Darker(0.94f)});
  if (!isCovered) layers.push_back({0.12f, 0.94f, 1, hair});
  Cover(cover, layers, !isCovered, cut.bumps);

  if (cut.name == "braided") Braids(hair);
  if (isCovered) return;
  if (cut.name == "wild") Flying(hair);
  if (cut.name == "tied" && !Wears("tail")) Knot(hair);
  if (cut.name == "piled") Pile(hair);
}

float Carver::BeforeChest() const {
  const float deep = Wears("breastplate") ? 0.1f : 0.082f;
  return deep * _figure.body.girth * _h / _headHigh + 0.03f;
}

// One braid in front of each shoulder.
void Carver::Braids(const Paint& hair) {
  const float top = Wears("helm") ? 0.15f : 0.5f;
  for (const float side : {-1.0f, 1.0f}) {
    std::vector<Vec3> path;
    for (int32_t i = 0; i < 8; ++i) {
      const float t = static_cast<float>(i) / 7, y = Lerp(top, -0.8f, t);
      path.emplace_back(side * (0.34f + 0.06f * std::sin(t * half)), y,
                        Lerp(0.08f, BeforeChest(), InverseLerp(0.2f, -0.2f, y)));
    }
    Braid(path, 0.09f, hair);
  }
}

// Locks that the wind blows up and back.
void Carver::Flying(const Paint& hair) {
  for (const float turn : {-2.7f, -1.8f, -0.9f, 0.0f, 0.9f, 1.8f, 2.7f})
    Lock(turn, 0.8f, Vec3(0.1f + 0.1f * turn, 0.5f - 0.05f * std::abs(turn), -0.25f), 0.16f, hair);
  for (const float turn : {-0.9f, 0.0f, 0.9f})
    Lock(turn, 0.93f, Vec3(0.1f + 0.1f * turn, 0.44f, -0.08f), 0.17f, hair);
}

// A knot with a pin in it.
void Carver::Knot(const Paint& hair) {
  const float s = _headHigh;
  const Vec3 place = At(Bone::Head) + Vec3(0, 1, -0.3f) * s;
  _clay.Ball(place, Vec3(0.19f, 0.17f, 0.19f) * s, hair, By(Bone::Head), 7);
  _clay.Leaf(place + Vec3(0, 0.03f, 0) * s,
             {{-0.42f * s, 0}, {0.2f * s, -0.02f * s}, {0.55f * s, 0}, {0.2f * s, 0.1f * s}}, 0.02f * s,
             Color("light"), By(Bone::Head), FromEuler({0, 20, 28}));
}

// Rings of hair on top of each other, with ribbons between them.
void Carver::Pile(const Paint& hair) {
  const Paint ribbon = Color("metal");
  std::vector<Ring> rings;
  const auto ring = [&](float y, float wide, const Paint& paint) {
    const Vec3 center = At(Bone::Head) + Vec3(0, y, 0.04f - 0.1f * y) * _headHigh;
    rings.push_back({center, Vec2(wide) * _headHigh, paint, By(Bone::Head)});
  };
  float y = 0.86f;
  for (const float wide : {0.33f, 0.29f, 0.22f}) {
    ring(y, wide * 0.86f, ribbon);
    ring(y + 0.04f, wide * 0.9f, ribbon);
    ring(y + 0.05f, wide, hair);
    ring(y + 0.15f, wide * 0.97f, hair);
    y += 0.2f;
  }
  ring(y, 0.06f, hair);
  _clay.Loft(rings, 8);
}

void Carver::Tail() {
  const Paint hair = Of("hair");
  const float s = _headHigh, long_ = Say("length", 1) * _h * 0.38f;
  const Vec3 from = At(Bone::Tail);
  const float end = At(Bone::TailEnd).y;
  const auto holding = [=](Vec3 point) {
    return point.y > from.y - 0.02f
               ? By(Bone::Head, Bone::Tail, 0.6f)
               : By(Bone::Tail, Bone::TailEnd, (from.y - point.y) / (from.y - end) * 0.8f);
  };
  const Vec3 root = At(Bone::Head) + Vec3(0, 0.94f, -0.2f) * s;
  _clay.Tube({root, root + Vec3(0, 0.16f, -0.1f) * s, root + Vec3(0, 0.02f, -0.27f) * s,
              from + Vec3(0, -long_ * 0.25f, -0.1f * s), from + Vec3(0, -long_ * 0.7f, -0.16f * s),
              from + Vec3(0, -long_, -0.26f * s)},
             {0.1f * s, 0.13f * s, 0.17f * s, 0.19f * s, 0.15f * s, 0}, hair, {}, 7, 0.8f, holding,
             Color("accent"));
  _clay.Hoop(root + Vec3(0, 0.06f, -0.05f) * s, 0.12f * s, 0.04f * s, Color("metal"), By(Bone::Head),
             FromEuler({-40, 0, 0}), 8);
}

// It goes around the whole face.
void Carver::Mane() {
  const Paint hair = Of("hair"), tip = hair.Mixed(Color("accent"), 0.7f);
  const float s = _headHigh, size = Say("size", 1);
  Cover(
      {{0.72f, 0.68f, 0.58f, 0.3f, 0.25f, 0.1f, 0, 0}, 0.04f, 0.05f, 0.08f, 0.08f},
      {{0, 0, 0.1f, hair.Darker(0.7f)}, {0.04f, 0, 1, hair}, {0.08f, 0.8f, 1, hair}, {0.1f, 0.94f, 1, hair}});
  const Vec3 base = At(Bone::Head) + Vec3(0, 0.5f, -0.05f) * s;
  for (int32_t row = 0; row < 2; ++row) {
    const int32_t count = 9 - 2 * row;
    const float behind = static_cast<float>(row);
    for (int32_t i = 0; i < count; ++i) {
      const float angle = glm::mix(-2.2f, 2.2f, static_cast<float>(i) / static_cast<float>(count - 1));
      const Vec3 out = Vec3(std::sin(angle) * 0.9f, std::cos(angle), 0);
      const Vec3 from = base + out * 0.3f * s + Vec3(0, 0, 0.1f - 0.28f * behind) * s;
      const Vec3 way = Normalize(out + Vec3(0, -0.2f, -0.4f - 0.5f * behind));
      _clay.Tube(
          {from, from + way * 0.34f * s * size, from + (way + Vec3(0, -0.3f, -0.2f)) * 0.66f * s * size},
          {0.16f * s, 0.16f * s, 0}, hair, By(Bone::Head), 5, 0.75f, nullptr, tip);
    }
  }
}

void Carver::Beard() {
  const Paint hair = Of("hair");
  const float s = _headHigh, long_ = Say("length", 0.6f);
  const std::string cut = Word("cut", {"full", "long", "braided", "pointed"});
  const Vec3 base = At(Bone::Head), chin = _skull.Face(0, _skull.Low(0.04f), -0.14f);
  const float jaw = _skull.CutAt(_skull.Low(0.15f)).half.x;
  const auto ring = [&](float down, float wide, float deep, float forward, const Paint& paint) {
    return Ring{base + (chin + Vec3(0, -down, forward)) * s, Vec2(wide * jaw, deep) * s, paint,
                By(Bone::Head, Bone::Chest, (down - 0.3f) * 0.4f), 0.3f};
  };
  if (cut == "full") {  // as broad as the jaw, and cut straight
    _clay.Loft({ring(long_, 0.7f, 0.1f, 0.07f, hair.Darker(0.8f)),
                ring(long_ * 0.8f, 0.95f, 0.15f, 0.06f, hair), ring(0.06f, 1.08f, 0.21f, 0.01f, hair),
                ring(-0.06f, 0.9f, 0.18f, -0.02f, hair)});
  } else if (cut == "braided") {
    _clay.Loft({ring(0.16f, 0.5f, 0.1f, 0.04f, hair.Darker(0.8f)), ring(0.06f, 1, 0.2f, 0.01f, hair),
                ring(-0.06f, 0.9f, 0.17f, -0.02f, hair)});
    for (const float side : {-1.0f, 1.0f}) {
      std::vector<Vec3> path;
      for (int32_t i = 0; i < 6; ++i) {
        const float t = static_cast<float>(i) / 5;
        path.emplace_back(side * (0.11f + 0.08f * t), chin.y - 0.06f - long_ * t,
                          Lerp(chin.z + 0.12f, BeforeChest(), t));
      }
      Braid(path, 0.12f, hair);
      _clay.Hoop(base + path[4] * s, 0.085f * s, 0.035f * s, Color("metal"),
                 By(Bone::Head, Bone::Chest, (long_ * 0.8f - 0.2f) * 0.4f), Quat(1, 0, 0, 0), 6);
    }
  } else {
    const float wide = cut == "long" ? 1 : 0.5f;
    _clay.Loft({ring(long_, 0.1f, 0.03f, 0.1f, hair.Darker()),
                ring(long_ * 0.5f, 0.75f * wide, 0.13f, 0.09f, hair), ring(0.06f, wide, 0.19f, 0.02f, hair),
                ring(-0.06f, 0.8f * wide, 0.16f, -0.01f, hair)});
  }
}
