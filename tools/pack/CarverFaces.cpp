#include "tools/pack/Carver.h"

// The head, and a face made of a few planes that can be recognized from across a room. A figure's "face"
// names its "temper", "build", "age", "nose", "eyes" and "mark"; "brows", "lips" and "lashes" say how strong
// these are. The rest is chosen at random: it fits the body, and is the same each time.
namespace {

// How a mood changes a face; 1 is as far as a face can go.
struct Temper {
  std::string_view name;
  float frown;    // the brows fall towards the nose; below 0 away from it
  float lift;     // of both brows
  float lids;     // how far the upper ones hang
  float smile;    // the corners of the mouth; above 1 it is open
  float wry = 0;  // one brow and one corner of the mouth move on their own, and the eyes look aside
};

constexpr Temper tempers[] = {
    {"calm", 0.15f, 0, 0.35f, 0.1f},          {"stern", 0.7f, -0.3f, 0.5f, -0.5f},
    {"kind", -0.3f, 0.3f, 0.4f, 0.8f},        {"weary", -0.7f, 0, 0.75f, -0.5f},
    {"curious", -0.1f, 0.4f, 0, 0, 0.8f},     {"proud", 0.1f, 0.8f, 0.7f, -0.25f},
    {"fierce", 1, -0.2f, 0.1f, -0.8f},        {"sly", 0.5f, -0.1f, 0.6f, 0.5f, 1},
    {"merry", -0.1f, 0.7f, 0.1f, 1.1f, 0.3f}, {"bold", 0.6f, 0.1f, 0.2f, 1.3f, 0.5f}};

constexpr Skull::Build builds[] = {{"oval", 1, 1, 1, 1, 1},
                                   {"long", 0.92f, 1.1f, 0.93f, 1.16f, 0.95f},
                                   {"sharp", 0.84f, 0.6f, 1.08f, 1.03f, 1.04f},
                                   {"square", 1.3f, 1.9f, 1.03f, 1, 1},
                                   {"round", 1.28f, 1.45f, 1.14f, 0.88f, 1.02f}};

struct NoseKind {
  std::string_view name;
  float length, width, out, hook = 0;  // the bridge bends outward, and the end down; below 0 it turns up
  float aside = 0;
};

constexpr NoseKind noses[] = {{"straight", 1, 1, 1},         {"broad", 0.95f, 1.7f, 1.1f, 0.1f},
                              {"hooked", 1.3f, 1, 1.35f, 1}, {"snub", 0.72f, 1.05f, 0.85f, -0.8f},
                              {"long", 1.5f, 0.95f, 1.3f},   {"broken", 1.1f, 1.5f, 1, 0.4f, 0.025f}};

struct Age {
  std::string_view name;
  float eyes, nose, brows;
  bool isLined = false;
};

constexpr Age ages[] = {
    {"grown", 1, 1, 1}, {"young", 1.18f, 0.8f, 0.85f}, {"old", 0.86f, 1.15f, 1.35f, true}};

struct Face {
  Temper temper;
  NoseKind nose;
  Age age;
  std::string eyes, mark;
  float brows, lips, lashes;
  bool hasBeard, hasBareCheeks, hasEars;
  Paint skin, hair, accent, metal;
};

const Paint night{{0.13f, 0.09f, 0.14f, 1}}, white{{0.93f, 0.9f, 0.86f, 1}}, red{{0.62f, 0.2f, 0.2f, 1}};

// All places are fractions of the head's height, from its lower end. Drawn shapes follow the skin.
class FaceCarver {
 public:
  FaceCarver(const Face& face, const Skull& skull, Sculpture& clay, Vec3 base, float size, Hold hold);
  void Head() const;
  void Features() const;
  float LidsFall() const;  // how far they move when the eyes close

 private:
  // One of the two eyes: its middle, and how far it reaches.
  struct Eye {
    float side, x, y, half, down, inner, outer;  // inner and outer: where the upper lid is

    float LidAt(float at) const { return Lerp(inner, outer, Clamp01((at - x) / half + 0.5f)); }
  };

  float Front(float y) const { return 0.6f * _skull.CutAt(y).half.x; }     // how wide the front plane is
  float Beside(float y) const { return 0.955f * _skull.CutAt(y).half.x; }  // and where the one beside it ends
  Vec3 At(float x, float y, float out = 0) const { return _skull.Face(x, y, out); }
  Vec3 OnEye(float x, float y, float out) const { return {x, y, At(std::min(x, Front(y)), y, out).z}; }
  // The corners run counterclockwise on the side 1; the side -1 gets the mirror image. The first corners, as
  // many as `following` says, move with the lids or the eyes.
  void Plane(float side, std::vector<Vec3> corners, const Paint& paint, size_t following = 0,
             Bone bone = Bone::Lids) const;

  Eye EyeOf(float side) const;
  void Slit(const Eye& eye) const;
  void Ball(const Eye& eye) const;
  void Disc(const Eye& eye, float radius, float out, const Paint& paint) const;
  void Lids(const Eye& eye) const;
  void Brow(float side) const;
  void Nose() const;
  void Mouth(float side) const;
  void Grin(float side) const;
  void Beard(float side) const;
  void Ear(float side) const;
  void Mark(float side) const;
  void Glass(float side) const;
  float Wry(float side) const { return side > 0 ? _face.temper.wry : 0; }

  static constexpr float eyesAt = Skull::eyesAt;

  const Face& _face;
  const Skull& _skull;
  Sculpture& _clay;
  const Vec3 _base;
  const float _size;
  const Hold _hold;
  const float _tip, _mouth;  // the heights of the nose's end and of the mouth
};

FaceCarver::FaceCarver(const Face& face, const Skull& skull, Sculpture& clay, Vec3 base, float size,
                       Hold hold)
    : _face(face),
      _skull(skull),
      _clay(clay),
      _base(base),
      _size(size),
      _hold(hold),
      _tip(eyesAt -
           (eyesAt - skull.Low(eyesAt - 0.15f)) * (0.55f + 0.45f * face.nose.length * face.age.nose)),
      _mouth(skull.Low(0.14f)) {}

void FaceCarver::Head() const {
  std::vector<Sculpture::Ring> rings;
  for (const Skull::Cut& cut : _skull.Cuts()) {
    const Paint paint = cut.y < 0 ? _face.skin.Darker(0.86f) : _face.skin;
    rings.push_back({_base + Vec3(0, cut.y, cut.forward) * _size, cut.half * _size, paint, _hold, 0.35f});
  }
  _clay.Loft(rings);
}

void FaceCarver::Features() const {
  for (const float side : {-1.0f, 1.0f}) {
    const Eye eye = EyeOf(side);
    _face.eyes == "lit" ? Slit(eye) : Ball(eye);
    Brow(side);
    _face.eyes == "lit" ? Grin(side) : Mouth(side);
    if (_face.hasBeard) Beard(side);
    if (_face.hasEars) Ear(side);
    Mark(side);
  }
  if (_face.eyes != "lit") Nose();
}

void FaceCarver::Plane(float side, std::vector<Vec3> corners, const Paint& paint, size_t following,
                       Bone bone) const {
  for (Vec3& corner : corners) corner = _base + corner * Vec3(side, 1, 1) * _size;
  std::vector<Hold> holds(corners.size(), _hold);
  const auto followed = static_cast<int32_t>(bone);
  std::fill_n(holds.begin(), following, Hold{followed, followed, 0});
  if (side < 0) {
    std::ranges::reverse(corners);
    std::ranges::reverse(holds);
  }
  _clay.Plane(corners, paint, holds);
}

float FaceCarver::LidsFall() const {
  if (_face.eyes == "lit") return 0;
  const Eye eye = EyeOf(-1);
  return (std::max(eye.inner, eye.outer) - eye.y + eye.down) * _size;
}

// --- eyes

FaceCarver::Eye FaceCarver::EyeOf(float side) const {
  const Temper& temper = _face.temper;
  const float size = 1.1f * _face.age.eyes, frown = temper.frown - Wry(side) * 0.6f;
  const float lid = eyesAt + 0.062f * size * (1 - 0.62f * temper.lids);
  return {side,
          0.132f,
          eyesAt,
          0.082f * std::min(size, 1.12f),
          0.036f * size,
          lid - 0.016f * frown * size,
          lid + 0.008f * frown * size};
}

// A glowing slit, for faces that see without eyes.
void FaceCarver::Slit(const Eye& eye) const {
  Paint light = _face.accent;
  light.glow = 1;
  const auto [side, x, y, half, down, inner, outer] = eye;
  Plane(side,
        {At(x - half, y - 0.012f, 0.008f), At(x + half * 0.3f, y - down * 0.8f, 0.008f),
         At(x + half, y + 0.015f, 0.02f), At(x + half * 0.5f, outer, 0.008f),
         At(x - half * 0.6f, inner - 0.01f, 0.008f)},
        light);
}

void FaceCarver::Ball(const Eye& eye) const {
  const auto [side, x, y, half, down, inner, outer] = eye;
  const bool isNight = _face.eyes == "night";
  Plane(side,
        {OnEye(x - half, y - 0.01f, 0.008f), OnEye(x - half * 0.45f, y - down, 0.01f),
         OnEye(x + half * 0.5f, y - down, 0.01f), OnEye(x + half, y + 0.008f, 0.006f),
         OnEye(x + half * 0.5f, outer, 0.01f), OnEye(x - half * 0.5f, inner, 0.01f)},
        isNight ? night : white);
  const float size = 1.1f * _face.age.eyes;
  if (isNight) {
    Paint ember = _face.accent.Darker(0.8f);
    ember.glow = 1;
    Disc(eye, 0.034f * size, 0.016f, ember);
  } else {
    Disc(eye, 0.048f * size, 0.016f, _face.accent.Mixed(night, 0.55f));
    Disc(eye, 0.025f * size, 0.021f, _face.hair.Mixed(night, 0.85f));
    // The sky that the eye reflects.
    const float at = x - (0.018f + 0.018f * _face.temper.wry) * size * side, r = 0.009f * size,
                high = std::min(y + 0.02f * size, eye.LidAt(x) - 0.014f);
    Plane(side,
          {OnEye(at - r, high - r, 0.024f), OnEye(at + r, high - r, 0.024f), OnEye(at + r, high + r, 0.024f),
           OnEye(at - r, high + r, 0.024f)},
          white, 4, Bone::Eyes);
  }
  Lids(eye);
}

void FaceCarver::Disc(const Eye& eye, float radius, float out, const Paint& paint) const {
  const float glance = -0.018f * _face.temper.wry * eye.side;
  const auto edge = [&](float x, float y) {
    const float at = eye.x + glance + x * radius;
    return OnEye(at, std::clamp(eye.y + 0.006f + y * radius, eye.y - eye.down, eye.LidAt(at)), out);
  };
  Plane(eye.side,
        {edge(-1, 0), edge(-0.55f, -1), edge(0.55f, -1), edge(1, 0), edge(0.55f, 1), edge(-0.55f, 1)}, paint,
        6, Bone::Eyes);
}

// The upper lid has a dark edge, and skin up to the brow. This skin is upright, so that it gets the same
// light as the cheeks when the lid closes.
void FaceCarver::Lids(const Eye& eye) const {
  const auto [side, x, y, half, down, inner, outer] = eye;
  const float lashes = _face.lashes, thick = 0.016f + 0.014f * lashes;
  const Vec3 in = OnEye(x - half * 0.5f, inner - 0.004f, 0.026f),
             inAbove = OnEye(x - half * 0.5f, inner + thick, 0.022f),
             out = OnEye(x + half * 0.5f, outer - 0.004f, 0.026f),
             outAbove = OnEye(x + half * 0.55f, outer + thick, 0.022f);
  const Paint edge = _face.hair.Mixed(night, 0.85f), shade = _face.skin.Darker(0.86f);
  const Vec3 inCorner = OnEye(x - half * 1.06f, y - 0.014f, 0.012f),
             outCorner = OnEye(x + half * (1.1f + 0.3f * lashes), y + 0.004f + 0.03f * lashes, 0.012f),
             inBrow = At(x - half * 0.8f, std::max(0.53f, inAbove.y + 0.025f), 0.018f),
             outBrow = At(x + half * 0.9f, std::max(0.53f, outAbove.y + 0.025f), 0.018f);
  Plane(side, {in, inAbove, inCorner}, edge, 2);
  Plane(side, {in, out, outAbove, inAbove}, edge, 4);
  Plane(side, {outAbove, out, outCorner}, edge, 2);
  Plane(side, {inAbove, outAbove, outBrow, inBrow}, shade, 2);
  Plane(side, {inAbove, inBrow, inCorner}, shade, 1);
  Plane(side, {outAbove, outCorner, outBrow}, shade, 1);
  if (!_face.age.isLined) return;
  Plane(side,
        {At(x - half * 0.7f, y - down - 0.012f, 0.004f), At(x + half * 0.1f, y - down - 0.04f, 0.004f),
         At(x + half * 0.8f, y - down - 0.01f, 0.004f)},
        shade);
}

void FaceCarver::Brow(float side) const {
  const Temper& temper = _face.temper;
  const float tilt = 0.04f * (temper.frown - Wry(side) * 0.6f), half = 0.029f * _face.brows,
              y = 0.53f + 0.03f * (temper.lift + Wry(side) * 0.8f), bend = y + tilt * 0.4f + 0.012f;
  const Paint hair = _face.age.isLined ? _face.hair.Darker(0.9f) : _face.hair.Mixed(night, 0.4f);
  const Vec3 low = At(0.16f, bend - half * 0.7f, 0.045f), high = At(0.16f, bend + half, 0.022f);
  Plane(side, {At(0.04f, y - tilt - half, 0.035f), low, high, At(0.045f, y - tilt + half, 0.018f)}, hair);
  Plane(side, {low, At(0.228f, y + tilt - half * 0.8f - 0.01f, 0.03f), high}, hair);
}

// --- the rest

void FaceCarver::Nose() const {
  const auto& [name, length, width, out, hook, aside] = _face.nose;
  const float size = _face.age.nose;
  const Paint& skin = _face.skin;
  const auto place = [&](float side, float x, float y, float forward) {
    return At(0, y, forward) + Vec3(side * x + aside * Clamp01((0.5f - y) / 0.1f), 0, 0);
  };
  for (const float side : {-1.0f, 1.0f}) {
    const auto put = [&](std::vector<Vec3> corners, const Paint& paint) {
      if (side < 0) std::ranges::reverse(corners);
      for (Vec3& corner : corners) corner = _base + corner * _size;
      _clay.Plane(corners, paint, std::vector(corners.size(), _hold));
    };
    const Vec3 root = place(side, 0.024f, 0.5f, 0.01f), middle = place(0, 0, 0.5f, 0.012f),
               bridge = place(side, 0.026f * width, 0.4f, (0.05f * out + 0.04f * hook) * size),
               ridge = place(0, 0, 0.4f, (0.055f * out + 0.045f * hook) * size),
               end = place(side, 0.034f * width * size, _tip - 0.02f * hook, 0.1f * out * size),
               point = place(0, 0, _tip - 0.024f * hook, 0.11f * out * size),
               wing = place(side, 0.07f * width * size, _tip - 0.004f, 0),
               cheek = place(side, 0.05f, 0.38f, 0), lip = place(0, 0, _tip - 0.034f, 0);
    put({ridge, bridge, root, middle}, skin);
    put({point, end, bridge, ridge}, skin);
    put({bridge, cheek, place(side, 0.048f, 0.49f, 0), root}, skin);
    put({end, wing, cheek, bridge}, skin);
    put({lip, wing, end, point}, skin.Darker(0.72f));
  }
}

void FaceCarver::Mouth(float side) const {
  const Temper& temper = _face.temper;
  const float y = _mouth, lips = _face.lips, half = 0.112f + 0.026f * std::max(temper.smile, 0.0f);
  const float corner = 0.03f * (temper.smile + temper.wry * (side > 0 ? 0.6f : -0.5f));
  const bool laughs = temper.smile > 1 && !_face.hasBeard;
  const float gap = laughs ? 0.042f : 0.01f;
  const Paint paint = _face.skin.Darker(0.86f).Mixed(red, 0.08f + 0.4f * lips);
  const Vec3 below = At(half * 0.6f, y + corner * 0.45f - gap * 0.85f, 0.012f);
  Plane(side,
        {At(0, y - gap, 0.014f), below, At(half, y + corner + 0.006f, 0.006f), At(0, y + 0.012f, 0.014f)},
        laughs ? white : _face.skin.Darker(0.4f).Mixed(red, 0.2f));
  Plane(side,
        {At(0, y - gap - 0.02f - 0.02f * lips, 0.004f),
         At(half * 0.55f, y - gap - 0.014f - 0.018f * lips + corner * 0.4f, 0.004f),
         At(half * 0.95f, y + corner * 0.95f - 0.002f, 0.008f), below + Vec3(0, 0, 0.006f),
         At(0, y - gap, 0.022f)},
        paint);
  if (lips > 0.4f) {
    Plane(side,
          {At(0, y + 0.01f, 0.018f), At(half * 0.9f, y + corner * 0.9f + 0.007f, 0.008f),
           At(half * 0.3f, y + 0.014f + 0.03f * lips, 0.006f), At(0, y + 0.008f + 0.022f * lips, 0.01f)},
          paint.Darker(0.85f));
  }
  if (_face.age.isLined) {
    Plane(side,
          {At(0.078f * _face.nose.width, _tip, 0.004f), At(half * 1.2f, y - 0.01f, 0.008f),
           At(half * 1.2f, y + 0.05f, 0.008f)},
          _face.skin.Darker(0.8f));
  }
}

// A glowing smile, for faces that have nothing else but eyes.
void FaceCarver::Grin(float side) const {
  const Temper& temper = _face.temper;
  if (temper.smile <= 0) return;
  Paint light = _face.accent;
  light.glow = 1;
  const float y = _mouth + 0.03f, corner = 0.09f * temper.smile + 0.03f * side * temper.wry;
  Plane(side,
        {At(0, y - 0.03f, 0.025f), At(0.1f, y - 0.012f, 0.025f), At(0.2f, y + corner, 0.025f),
         At(0.1f, y + 0.012f, 0.025f), At(0, y, 0.025f)},
        light);
}

// The upper part of the beard: a moustache, and mostly also hair along the jaw up to the hat.
void FaceCarver::Beard(float side) const {
  const Paint& hair = _face.hair;
  const Paint light = hair.Mixed(white, 0.08f);
  const float y = _mouth, foot = y - 0.14f, jaw = _skull.Low(0.2f);
  const Vec3 bend = At(0.092f, y + 0.002f, 0.06f), over = At(0.097f, y + 0.075f, 0.025f);
  Plane(side, {At(0, y + 0.026f, 0.07f), bend, over, At(0, _tip - 0.03f, 0.03f)}, light);
  const float end = std::min(0.184f, Front(y - 0.085f) + 0.01f);
  Plane(side, {bend, At(end, y - 0.08f, 0.07f), over}, light);
  if (_face.hasBareCheeks) return;

  const auto ear = [&](float at, float out) { return At(Beside(at), at, 0.01f) + Vec3(out, 0, 0); };
  const Vec3 cheek = At(Front(0.24f), 0.24f, 0.025f), low = At(Front(foot), foot, 0.04f),
             middle = At(Front(jaw), jaw, 0.035f);
  Plane(side, {At(0.086f, y - 0.06f, 0.03f), At(0.086f, foot, 0.04f), low, cheek, At(0.1f, y + 0.05f, 0.02f)},
        hair);
  Plane(side, {middle, low, ear(foot, 0.02f), ear(jaw, 0.015f)}, hair);
  Plane(side, {cheek, middle, ear(jaw, 0.015f), ear(0.36f, 0.01f)}, hair);
  Plane(side, {cheek, ear(0.36f, 0.01f), ear(0.72f, 0.01f), ear(0.72f, -0.03f) + Vec3(0, 0, 0.05f)}, hair);
}

void FaceCarver::Ear(float side) const {
  const Vec3 foot(0.33f, 0.35f, 0.05f), front(0.33f, 0.49f, 0.07f), top(0.385f, 0.53f, 0),
      back(0.4f, 0.45f, -0.05f);
  Plane(side, {foot, {0.355f, 0.35f, 0.01f}, back, top, front}, _face.skin);
  Plane(side, {{0.357f, 0.38f, 0.026f}, {0.397f, 0.49f, -0.015f}, {0.353f, 0.472f, 0.055f}},
        _face.skin.Darker(0.8f));
}

void FaceCarver::Mark(float side) const {
  const std::string& mark = _face.mark;
  const auto diamond = [&](float x, float y, Vec2 half, const Paint& paint) {
    Plane(side,
          {At(x - half.x, y, 0.01f), At(x, y - half.y, 0.01f), At(x + half.x, y, 0.01f),
           At(x, y + half.y, 0.01f)},
          paint);
  };
  const auto box = [&](Vec2 low, Vec2 high, const Paint& paint) {
    Plane(side,
          {At(low.x, low.y, 0.018f), At(high.x, low.y, 0.018f), At(high.x, high.y, 0.018f),
           At(low.x, high.y, 0.018f)},
          paint);
  };
  if (mark == "glasses") Glass(side);
  if (mark == "paint") {  // across both cheeks
    Paint paint = _face.accent;
    paint.glow = 0.25f;
    const Vec3 low = At(Front(0.29f), 0.29f, 0.014f), high = At(Front(0.36f), 0.365f, 0.014f);
    Plane(side, {At(0.085f, 0.32f, 0.014f), low, high, At(0.075f, 0.37f, 0.014f)}, paint);
    Plane(side, {low, At(Beside(0.29f), 0.3f, 0.03f), At(Beside(0.36f), 0.355f, 0.02f), high}, paint);
  }
  if (mark == "lines") {  // on the chin and the cheeks
    const float low = _skull.Low(0), high = _skull.Low(0.085f);
    if (side > 0) box({-0.012f, low}, {0.012f, high}, _face.accent);
    box({0.043f, low}, {0.067f, high}, _face.accent);
    for (const float y : {0.345f, 0.305f})
      Plane(side, {At(0.1f, y, 0.01f), At(0.2f, y - 0.045f, 0.01f), At(0.2f, y - 0.02f, 0.01f)},
            _face.accent);
  }
  if (mark == "writing") {  // all over
    for (const auto& [y, from, to] :
         {std::array{0.7f, 0.0f, 0.2f}, {0.64f, 0.0f, 0.17f}, {0.32f, 0.1f, 0.2f}, {0.27f, 0.1f, 0.16f}})
      box(Vec2(from, y - 0.012f), Vec2(to, y + 0.012f), night);
  }
  if (mark == "star" && side > 0) {
    Paint light = _face.accent;
    light.glow = 0.7f;
    diamond(0, 0.65f, {0.035f, 0.075f}, light);
  }
  if (mark == "freckles") {
    for (const Vec2& at : {Vec2(0.1f, 0.34f), Vec2(0.145f, 0.31f), Vec2(0.19f, 0.345f)})
      diamond(at.x, at.y, Vec2(0.014f), _face.skin.Darker(0.68f));
  }
  if (mark == "scar" && side > 0) {
    const Paint pale = _face.skin.Mixed(white, 0.5f);
    Plane(side, {At(0.155f, 0.5f, 0.05f), At(0.18f, 0.5f, 0.05f), At(0.21f, 0.68f, 0.008f)}, pale);
    Plane(side, {At(0.14f, 0.22f, 0.008f), At(0.178f, 0.385f, 0.008f), At(0.153f, 0.385f, 0.008f)}, pale);
  }
}

void FaceCarver::Glass(float side) const {
  const float front = At(0, eyesAt).z + 0.05f;
  const auto rim = [&](int32_t corner, float radius) {
    const float angle = (static_cast<float>(corner) + 0.5f) / 4 * glm::pi<float>();
    return Vec3(0.135f, eyesAt, front) +
           Vec3(std::cos(angle), std::sin(angle), -0.12f * std::cos(angle)) * radius;
  };
  for (int32_t i = 0; i < 8; ++i)
    Plane(side, {rim(i, 0.1f), rim(i, 0.122f), rim(i + 1, 0.122f), rim(i + 1, 0.1f)}, _face.metal);
  const Vec3 end = rim(3, 0.1f);
  Plane(
      side,
      {{0, eyesAt + 0.01f, front + 0.02f}, end, end + Vec3(0, 0.02f, 0), {0, eyesAt + 0.035f, front + 0.02f}},
      _face.metal);
}

}  // namespace

void Carver::Head() {
  Face face;
  const float girth = _figure.body.girth;
  face.temper = OneOf("temper", tempers, Chance("temper", 5));
  face.age = OneOf("age", ages);
  face.eyes = Word("eyes", {"open", "night", "lit"});
  face.mark = Word("mark", {"none", "scar", "paint", "lines", "star", "freckles", "glasses", "writing"});
  _skull = Skull(OneOf("build", builds, girth > 1.15f ? 3 + Chance("build", 2) : Chance("build", 3)),
                 0.8f + 0.2f * girth);
  face.nose = OneOf("nose", noses, Chance("nose", std::size(noses)));
  face.brows = Say("brows", 1) * face.age.brows;
  face.lips = Say("lips", 0.3f);
  face.lashes = Say("lashes", 0);
  face.hasBeard = Wears("beard");
  face.hasBareCheeks = Worn("beard")["cut"].View() == "pointed";
  face.hasEars = !Wears("ears") && !Wears("helm") && !Wears("hood") && !HairHidesEars();
  face.skin = Of("skin");
  face.hair = Color("hair");
  face.accent = Color("accent");
  face.metal = Color("metal");
  const FaceCarver carver(face, _skull, _clay, At(Bone::Head), _headHigh, By(Bone::Head));
  carver.Head();
  if (Wears("beak") || Worn("helm")["style"].View() == "closed") return;
  carver.Features();
  _figure.lids = carver.LidsFall();
}
