#include "tools/pack/Figure.h"

#include "json/Text.h"

namespace {

using Ring = Sculpture::Ring;

constexpr float half = 3.14159265f;

int32_t Number(Bone bone) {
  return static_cast<int32_t>(bone);
}
Hold By(Bone bone) {
  return {Number(bone), Number(bone), 0};
}
Hold By(Bone bone, Bone other, float part) {
  return {Number(bone), Number(other), Clamp01(part)};
}

// Builds one figure part by part, each by the name that descriptions use.
class Carver {
 public:
  explicit Carver(const Json::Value& description) : _description(description) {}
  Figure Carve(int32_t rank);

 private:
  using Part = void (Carver::*)();
  static const std::unordered_map<std::string, Part>& Parts();

  void ReadBody();
  void PlaceBones();
  bool Wears(std::string_view part) const;
  Paint Color(const char* name) const;             // of the description's palette
  Paint Of(const char* usual) const;               // the part's own color, or the usual one
  float Say(const char* name, float usual) const;  // a number that the part may set
  std::string Word(const char* name, const char* usual) const;
  Vec3 At(Bone bone) const { return _figure.skeleton.At(bone); }
  Bone Side(Bone left, float side) const { return side < 0 ? left : static_cast<Bone>(Number(left) + 3); }

  // The body itself.
  void Torso();
  void Head();
  void Arm(float side);
  void Leg(float side);

  // What it wears.
  void Skirt();
  void Robe();
  void Sleeves();
  void Breastplate();
  void Belt();
  void Collar();
  void Pauldrons();
  void Fur();
  void Scarf();
  void Cloak();
  void Coat();
  void Wings();
  void Pack();
  void Banner();
  void Quiver();
  void Rays();

  // On its head.
  void Hair();
  void Tail();
  void Mane();
  void Beard();
  void Hood();
  void Hat();
  void Helm();
  void Horns();
  void Antlers();
  void Beak();
  void Halo();
  void Crown();
  void Ears();
  void Flame();

  // What it holds: in the right hand, or in the left with "side": "left". Hands point forward, weapons too.
  void Sword();
  void Spear();
  void Staff();
  void Hammer();
  void Axe();
  void Bow();
  void Dagger();
  void Shield();
  void Orb();
  void Lantern();
  void Book();
  void Fan();
  void Claws();
  void Gauntlet();
  Bone HoldingHand() const;
  Vec3 Grip(Bone hand) const;
  void EndsAt(Bone hand, Vec3 place);
  void Shaft(float back, float front, float thick, const Paint& paint);
  void Blade(float from, float length, float wide, const Paint& paint, float curve = 0);

  // What rank adds.
  void Honor(int32_t rank);
  void Sash();
  void KneePlates();
  void Epaulettes();
  void Jewels();
  void Shards(int32_t count);

  std::unique_ptr<Mesh> Finish();

  const Json::Value _description;
  Json::Value _part;
  Figure _figure;
  Sculpture _clay;
  float _h = 1.8f;  // height
  float _headHigh = 0.3f;
};

const std::unordered_map<std::string, Carver::Part>& Carver::Parts() {
  static const std::unordered_map<std::string, Part> parts = {
      {"skirt", &Carver::Skirt},
      {"robe", &Carver::Robe},
      {"sleeves", &Carver::Sleeves},
      {"breastplate", &Carver::Breastplate},
      {"belt", &Carver::Belt},
      {"collar", &Carver::Collar},
      {"pauldrons", &Carver::Pauldrons},
      {"fur", &Carver::Fur},
      {"scarf", &Carver::Scarf},
      {"cloak", &Carver::Cloak},
      {"coat", &Carver::Coat},
      {"wings", &Carver::Wings},
      {"pack", &Carver::Pack},
      {"banner", &Carver::Banner},
      {"quiver", &Carver::Quiver},
      {"rays", &Carver::Rays},
      {"hair", &Carver::Hair},
      {"tail", &Carver::Tail},
      {"mane", &Carver::Mane},
      {"beard", &Carver::Beard},
      {"hood", &Carver::Hood},
      {"hat", &Carver::Hat},
      {"helm", &Carver::Helm},
      {"horns", &Carver::Horns},
      {"antlers", &Carver::Antlers},
      {"beak", &Carver::Beak},
      {"halo", &Carver::Halo},
      {"crown", &Carver::Crown},
      {"ears", &Carver::Ears},
      {"flame", &Carver::Flame},
      {"sword", &Carver::Sword},
      {"spear", &Carver::Spear},
      {"staff", &Carver::Staff},
      {"hammer", &Carver::Hammer},
      {"axe", &Carver::Axe},
      {"bow", &Carver::Bow},
      {"dagger", &Carver::Dagger},
      {"shield", &Carver::Shield},
      {"orb", &Carver::Orb},
      {"lantern", &Carver::Lantern},
      {"book", &Carver::Book},
      {"fan", &Carver::Fan},
      {"claws", &Carver::Claws},
      {"gauntlet", &Carver::Gauntlet},
  };
  return parts;
}

Figure Carver::Carve(int32_t rank) {
  ReadBody();
  PlaceBones();
  _part = Json::Value::Object();
  Torso();
  Head();
  for (const float side : {-1.0f, 1.0f}) {
    Arm(side);
    Leg(side);
  }
  for (const Json::Value part : _description["parts"].Elements()) {
    const std::string name = part.IsString() ? part.Text() : part["part"].Text();
    const auto known = Parts().find(name);
    if (known == Parts().end()) throw std::runtime_error("\"parts\": there is no part \"" + name + "\"");
    _part = part.IsString() ? Json::Value::Object() : part;
    (this->*known->second)();
  }
  _figure.mesh = Finish();
  if (rank >= firstHonoredRank) {
    Honor(rank);
    _figure.honors = Finish();
  }
  _figure.manner = _description["manner"].Text();
  return std::move(_figure);
}

std::unique_ptr<Mesh> Carver::Finish() {
  const auto& places = _figure.skeleton.places;
  return std::exchange(_clay, {}).Finish({boneNames.begin(), boneNames.end()},
                                         {places.begin(), places.end()});
}

// --- what the description says

void Carver::ReadBody() {
  const std::pair<const char*, float Body::*> numbers[] = {
      {"height", &Body::height}, {"girth", &Body::girth}, {"shoulders", &Body::shoulders},
      {"hips", &Body::hips},     {"legs", &Body::legs},   {"arms", &Body::arms},
      {"head", &Body::head},     {"hands", &Body::hands}, {"feet", &Body::feet},
      {"neck", &Body::neck},     {"hunch", &Body::hunch}};
  for (const auto [name, value] : _description["body"].Members()) {
    const auto found =
        std::ranges::find(numbers, name, [](const auto& entry) { return std::string_view(entry.first); });
    if (found == std::end(numbers)) throw std::runtime_error("\"body\" has no \"" + std::string(name) + "\"");
    if (!value.IsNumber())
      throw std::runtime_error("\"body\": \"" + std::string(name) + "\" must be a number");
    _figure.body.*found->second = value.AsFloat();
  }
  _h = _figure.body.height;
  if (Wears("robe")) _figure.body.stride = 0.7f;
}

Paint Carver::Color(const char* name) const {
  const std::optional<::Color> color = ::Color::Parse(_description["colors"][name].View());
  if (!color) throw std::runtime_error("\"colors\" has no \"" + std::string(name) + "\" such as \"#AABBCC\"");
  Paint paint{*color};
  if (std::string_view(name) == "metal") paint.metal = 1;
  return paint;
}

bool Carver::Wears(std::string_view name) const {
  for (const Json::Value part : _description["parts"].Elements()) {
    if (part.View() == name || part["part"].View() == name) return true;
  }
  return false;
}

Paint Carver::Of(const char* usual) const {
  const std::string own = _part["color"].Text();
  Paint paint = Color(own.empty() ? usual : own.c_str());
  paint.glow = Say("glow", 0);
  return paint;
}

float Carver::Say(const char* name, float usual) const {
  return _part[name].IsNumber() ? _part[name].AsFloat() : usual;
}

std::string Carver::Word(const char* name, const char* usual) const {
  return _part[name].IsString() ? _part[name].Text() : usual;
}

void Carver::PlaceBones() {
  const Body& body = _figure.body;
  auto& places = _figure.skeleton.places;
  const auto put = [&](Bone bone, Vec3 place) { places[Number(bone)] = place * _h; };
  const float hip = 0.46f * body.legs, chest = hip + 0.175f, neck = hip + 0.325f;
  put(Bone::Hips, {0, hip + 0.02f, 0});
  put(Bone::Spine, {0, hip + 0.09f, 0});
  put(Bone::Chest, {0, chest, 0});
  put(Bone::Neck, {0, neck, -0.005f});
  put(Bone::Head, {0, neck + 0.03f * body.neck, 0});
  for (const float side : {-1.0f, 1.0f}) {
    const float shoulder = 0.118f * body.shoulders * side, below = neck - 0.04f;
    put(Side(Bone::LeftUpperArm, side), {shoulder, below, -0.005f});
    put(Side(Bone::LeftLowerArm, side), {shoulder + 0.012f * side, below - 0.15f * body.arms, -0.008f});
    put(Side(Bone::LeftHand, side), {shoulder + 0.018f * side, below - 0.29f * body.arms, 0});
    const float leg = 0.058f * body.hips * side;
    put(Side(Bone::LeftUpperLeg, side), {leg, hip, 0});
    put(Side(Bone::LeftLowerLeg, side), {leg * 1.05f, hip * 0.54f, 0.004f});
    put(Side(Bone::LeftFoot, side), {leg * 1.1f, 0.05f, -0.008f});
  }
  put(Bone::Cloak, {0, neck - 0.03f, -0.07f});
  put(Bone::CloakMiddle, {0, neck - 0.2f, -0.1f});
  put(Bone::CloakEnd, {0, neck - 0.42f, -0.12f});
  put(Bone::Tail, {0, neck + 0.12f, -0.085f});
  put(Bone::TailEnd, {0, neck - 0.03f, -0.13f});
  put(Bone::Hem, {0, hip + 0.02f, 0});
  put(Bone::LeftWing, {-0.04f, chest + 0.08f, -0.075f});
  put(Bone::RightWing, {0.04f, chest + 0.08f, -0.075f});
  places[Number(Bone::Nock)] = Grip(Bone::LeftHand) - Vec3(0, 0, 0.1f * _h);
  _figure.weapon = {Bone::RightHand, Grip(Bone::RightHand)};
  _figure.offhand = {Bone::LeftHand, Grip(Bone::LeftHand)};
  _headHigh = body.HeadHeight();
}

// --- the body

void Carver::Torso() {
  const Body& body = _figure.body;
  const Paint cloth = Color("light"), dark = Color("dark");
  const float girth = body.girth, wide = body.shoulders;
  const auto ring = [&](float y, float x, float z, const Paint& paint, Hold hold, float forward = 0) {
    return Ring{Vec3(0, At(Bone::Hips).y + y * _h, forward * _h), Vec2(x, z) * _h, paint, hold, 0.3f};
  };
  _clay.Loft({
      ring(-0.055f, 0.05f * body.hips, 0.05f * girth, dark, By(Bone::Hips)),
      ring(-0.03f, 0.088f * body.hips, 0.064f * girth, dark, By(Bone::Hips)),
      ring(0.03f, 0.086f * body.hips, 0.064f * girth, dark, By(Bone::Hips)),
      ring(0.07f, 0.074f * girth, 0.058f * girth, cloth, By(Bone::Hips, Bone::Spine, 0.7f)),
      ring(0.14f, 0.09f * (girth + wide) / 2, 0.068f * girth, cloth, By(Bone::Spine, Bone::Chest, 0.6f),
           0.004f),
      ring(0.21f, 0.112f * wide, 0.074f * girth, cloth, By(Bone::Chest), 0.006f),
      ring(0.262f, 0.105f * wide, 0.062f * girth, cloth, By(Bone::Chest)),
      ring(0.298f, 0.05f * wide, 0.042f, cloth, By(Bone::Chest)),
  });
  const Paint skin = Color("skin");
  const Vec3 neck = At(Bone::Neck), head = At(Bone::Head);
  _clay.Loft({{neck - Vec3(0, 0.03f * _h, 0), Vec2(0.034f) * _h, skin, By(Bone::Neck)},
              {head + Vec3(0, 0.02f * _h, 0), Vec2(0.03f) * _h, skin, By(Bone::Neck, Bone::Head, 0.6f)}});
}

void Carver::Head() {
  const Paint skin = Color("skin");
  const float size = _headHigh;
  const Vec3 base = At(Bone::Head);
  const Hold hold = By(Bone::Head);
  const auto ring = [&](float y, float x, float z, float forward, float shade = 1) {
    return Ring{base + Vec3(0, y, forward) * size, Vec2(x, z) * size, shade < 1 ? skin.Darker(shade) : skin,
                hold, 0.35f};
  };
  _clay.Loft({ring(-0.04f, 0.14f, 0.13f, 0.16f, 0.8f), ring(0.06f, 0.22f, 0.24f, 0.09f, 0.9f),
              ring(0.26f, 0.31f, 0.34f, 0.04f), ring(0.46f, 0.34f, 0.37f, 0.02f),
              ring(0.72f, 0.345f, 0.4f, 0), ring(0.9f, 0.27f, 0.32f, -0.02f),
              ring(0.98f, 0.12f, 0.15f, -0.02f)});
  // A brow, a nose and lit eyes.
  _clay.Block(base + Vec3(0, 0.56f, 0.36f) * size, Vec3(0.27f, 0.045f, 0.06f) * size, skin.Darker(0.82f),
              hold, FromEuler({12, 0, 0}));
  _clay.Loft({{base + Vec3(0, 0.3f, 0.42f) * size, Vec2(0.065f, 0.07f) * size, skin, hold},
              {base + Vec3(0, 0.54f, 0.37f) * size, Vec2(0.035f, 0.04f) * size, skin, hold}},
             4);
  Paint eye = Color("accent");
  eye.color = Lerp(eye.color, {1, 1, 1, 1}, 0.55f);
  eye.glow = 1;
  for (const float side : {-1.0f, 1.0f}) {
    _clay.Block(base + Vec3(0.15f * side, 0.47f, 0.355f) * size, Vec3(0.058f, 0.024f, 0.035f) * size, eye,
                hold, FromEuler({0, 18 * side, -8 * side}));
  }
}

void Carver::Arm(float side) {
  const Body& body = _figure.body;
  const Bone upper = Side(Bone::LeftUpperArm, side), lower = Side(Bone::LeftLowerArm, side),
             hand = Side(Bone::LeftHand, side);
  const Vec3 shoulder = At(upper), elbow = At(lower), wrist = At(hand);
  const Paint sleeve = Color("light").Darker(0.92f), wrap = Color("dark"), skin = Color("skin");
  const float thick = 0.036f * _h * (0.5f + 0.5f * body.girth) * (0.6f + 0.4f * body.shoulders);
  _clay.Ball(shoulder, Vec3(thick * 1.35f), sleeve, By(upper));
  _clay.Loft({{elbow - Vec3(0, thick * 0.2f, 0), Vec2(thick * 0.8f), sleeve, By(upper, lower, 0.5f)},
              {glm::mix(elbow, shoulder, 0.5f), Vec2(thick * 1.02f), sleeve, By(upper)},
              {shoulder, Vec2(thick * 1.12f), sleeve, By(upper)}});
  _clay.Loft({{wrist, Vec2(thick * 0.72f), wrap, By(lower)},
              {glm::mix(wrist, elbow, 0.55f), Vec2(thick * 1.05f), wrap, By(lower)},
              {glm::mix(wrist, elbow, 0.95f), Vec2(thick * 0.86f), wrap, By(lower)},
              {elbow + Vec3(0, thick * 0.3f, 0), Vec2(thick * 0.6f), sleeve, By(lower)}});
  const float palm = 0.034f * _h * body.hands;
  _clay.Block(wrist - Vec3(0, palm * 1.1f, 0), Vec3(palm * 0.72f, palm * 1.25f, palm * 1.02f), skin, By(hand),
              Quat(1, 0, 0, 0), 0.85f);
  _clay.Block(wrist + Vec3(-0.55f * side, -0.9f, 0.75f) * palm, Vec3(0.34f, 0.7f, 0.36f) * palm, skin,
              By(hand), FromEuler({-25, 0, 20 * side}));
}

void Carver::Leg(float side) {
  const Body& body = _figure.body;
  const Bone upper = Side(Bone::LeftUpperLeg, side), lower = Side(Bone::LeftLowerLeg, side),
             foot = Side(Bone::LeftFoot, side);
  const Vec3 hip = At(upper), knee = At(lower), ankle = At(foot);
  const Paint cloth = Color("dark"), boot = Color("dark").Mixed(Color("hair"), 0.35f).Darker(0.85f);
  const float thick = 0.05f * _h * (0.4f + 0.6f * body.girth);
  const float long_ = body.FootLength() / 2;
  _clay.Loft({{Vec3(ankle.x, 0, ankle.z + long_ * 0.5f), Vec2(long_ * 0.52f, long_ * 1.02f), boot.Darker(),
               By(foot), 0.4f},
              {Vec3(ankle.x, long_ * 0.28f, ankle.z + long_ * 0.46f), Vec2(long_ * 0.5f, long_ * 0.98f), boot,
               By(foot), 0.4f},
              {Vec3(ankle.x, long_ * 0.62f, ankle.z + long_ * 0.12f), Vec2(long_ * 0.42f, long_ * 0.6f), boot,
               By(foot), 0.3f},
              {Vec3(ankle.x, ankle.y + 0.02f * _h, ankle.z), Vec2(thick * 0.7f), boot, By(foot)}});
  if (Wears("robe")) return;  // nobody has ever seen them
  _clay.Loft({{knee, Vec2(thick * 0.78f), cloth, By(upper, lower, 0.5f)},
              {glm::mix(knee, hip, 0.55f), Vec2(thick), cloth, By(upper)},
              {hip + Vec3(0, 0.01f * _h, 0), Vec2(thick * 1.05f), cloth, By(upper)}});
  _clay.Loft(
      {{ankle - Vec3(0, 0.01f * _h, 0), Vec2(thick * 0.66f), boot, By(lower, foot, 0.5f)},
       {glm::mix(ankle, knee, 0.35f), Vec2(thick * 0.74f), boot, By(lower)},
       {glm::mix(ankle, knee, 0.72f), Vec2(thick * 0.98f), boot, By(lower)},
       {glm::mix(ankle, knee, 0.8f), Vec2(thick * 1.06f), boot.Mixed(Color("metal"), 0.35f), By(lower)},
       {glm::mix(ankle, knee, 0.88f), Vec2(thick * 0.9f), boot, By(lower)},
       {knee + Vec3(0, thick * 0.2f, 0), Vec2(thick * 0.7f), cloth, By(lower)}});
}

// --- clothes

// Cloth around the legs follows the leg that is nearer.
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
  _clay.Loft({{neck + Vec3(0, -0.03f * _h, 0), Vec2(0.064f, 0.05f) * _h, paint, By(Bone::Chest)},
              {neck + Vec3(0, high, -0.01f * _h), Vec2(0.072f, 0.066f) * _h, paint,
               By(Bone::Chest, Bone::Neck, 0.5f)},
              {neck + Vec3(0, high * 0.7f, -0.008f * _h), Vec2(0.05f, 0.046f) * _h, paint.Darker(0.6f),
               By(Bone::Neck)}},
             9);
}

void Carver::Pauldrons() {
  const Paint metal = Of("metal"), trim = Color("accent");
  const float size = Say("size", 1) * 0.07f * _h;
  const std::string only = Word("side", "both");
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
                 {size * 0.34f, size * 0.2f, 0.001f}, metal, By(arm));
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
          {0.026f * _h * size, 0.022f * _h * size, 0.001f}, paint, By(Bone::Chest), 5, 0.7f, nullptr, tip);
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
  const Paint hem = _part["hem"].IsString() ? Color(_part["hem"].Text().c_str()) : outside.Darker(0.85f);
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
      const float angle = glm::mix(62.0f, -62.0f, t);  // from up to down, folded back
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
  for (const float side : {-1.0f, 1.0f}) {
    const Vec3 shoulder = At(Side(Bone::LeftUpperArm, side)) * Vec3(0.6f, 1, 1);
    _clay.Tube({back + Vec3(side * 0.06f, 0.1f, 0.06f) * size, shoulder + Vec3(0, 0.045f, 0) * _h,
                shoulder + Vec3(0, -0.03f, 0.075f) * _h, shoulder + Vec3(0.01f * side, -0.12f, 0.07f) * _h},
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

// --- heads

void Carver::Hair() {
  const Paint hair = Of("hair");
  const float s = _headHigh;
  const Vec3 base = At(Bone::Head);
  const float long_ = Say("length", 0.3f);
  const auto ring = [&](float y, float x, float z, float forward) {
    return Ring{base + Vec3(0, y, forward) * s, Vec2(x, z) * s, hair, By(Bone::Head), 0.25f};
  };
  _clay.Loft({ring(0.62f - long_, 0.3f, 0.26f, -0.2f), ring(0.6f, 0.375f, 0.34f, -0.12f),
              ring(0.74f, 0.385f, 0.41f, -0.05f), ring(0.95f, 0.31f, 0.36f, -0.02f),
              ring(1.07f, 0.14f, 0.18f, 0)});
  // A lock over the brow, to one side.
  _clay.Block(base + Vec3(0.1f, 0.84f, 0.3f) * s, Vec3(0.22f, 0.09f, 0.13f) * s, hair, By(Bone::Head),
              FromEuler({-20, 10, -14}));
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
  _clay.Tube({from + Vec3(0, 0.1f, 0.12f) * s, from + Vec3(0, 0.16f, -0.2f) * s,
              from + Vec3(0, -long_ * 0.3f, -0.4f * s), from + Vec3(0, -long_ * 0.7f, -0.34f * s),
              from + Vec3(0, -long_, -0.42f * s)},
             {0.1f * s, 0.15f * s, 0.19f * s, 0.15f * s, 0.01f * s}, hair, {}, 7, 0.8f, holding,
             Color("accent"));
  _clay.Hoop(from + Vec3(0, 0.15f, -0.12f) * s, 0.12f * s, 0.04f * s, Color("metal"), By(Bone::Head),
             FromEuler({70, 0, 0}), 8);
}

void Carver::Mane() {
  const Paint hair = Of("hair");
  const Paint tip = hair.Mixed(Color("accent"), 0.7f);
  const float s = _headHigh, size = Say("size", 1);
  const Vec3 base = At(Bone::Head) + Vec3(0, 0.5f, -0.05f) * s;
  for (int32_t row = 0; row < 3; ++row) {
    const int32_t count = 9 - row;
    for (int32_t i = 0; i < count; ++i) {
      const float angle = glm::mix(-2.2f, 2.2f, static_cast<float>(i) / static_cast<float>(count - 1));
      const Vec3 out = Vec3(std::sin(angle) * 0.9f, std::cos(angle), 0);
      const Vec3 from = base + out * 0.3f * s + Vec3(0, 0, 0.12f - 0.17f * static_cast<float>(row)) * s;
      const Vec3 way = Normalize(out + Vec3(0, -0.25f, -0.55f - 0.3f * static_cast<float>(row)));
      _clay.Tube(
          {from, from + way * 0.32f * s * size, from + (way + Vec3(0, -0.3f, -0.2f)) * 0.62f * s * size},
          {0.13f * s, 0.12f * s, 0.005f * s}, hair, By(Bone::Head), 5, 0.8f, nullptr, tip);
    }
  }
}

void Carver::Beard() {
  const Paint hair = Of("hair");
  const float s = _headHigh, long_ = Say("length", 0.6f) * s;
  const Vec3 chin = At(Bone::Head) + Vec3(0, 0.2f, 0.26f) * s;
  _clay.Loft({{chin + Vec3(0, -long_, 0.1f * s), Vec2(0.04f, 0.03f) * s, hair.Darker(),
               By(Bone::Head, Bone::Chest, 0.2f)},
              {chin + Vec3(0, -long_ * 0.5f, 0.1f * s), Vec2(0.2f, 0.11f) * s, hair, By(Bone::Head), 0.2f},
              {chin + Vec3(0, -0.02f * s, 0.04f * s), Vec2(0.29f, 0.16f) * s, hair, By(Bone::Head), 0.2f},
              {chin + Vec3(0, 0.14f * s, 0.02f * s), Vec2(0.27f, 0.12f) * s, hair, By(Bone::Head), 0.2f}});
}

void Carver::Hood() {
  const Paint cloth = Of("accent"), dark = Color("dark").Darker(0.7f);
  const float s = _headHigh, peak = Say("peak", 0.3f);
  const Vec3 base = At(Bone::Head);
  // An open shell: its front edge runs around the face.
  std::vector<std::vector<Vec3>> rows;
  for (int32_t row = 0; row <= 5; ++row) {
    const float t = static_cast<float>(row) / 5;  // from the face's edge to the back
    std::vector<Vec3> line;
    for (int32_t i = 0; i <= 8; ++i) {
      const float angle = glm::mix(-2.45f, 2.45f, static_cast<float>(i) / 8);
      const float back = glm::mix(0.46f, -0.5f - peak * 0.6f * std::max(0.0f, std::cos(angle)), t);
      const float round = std::sqrt(std::max(0.0f, 1 - std::pow(std::max(t - 0.25f, 0.0f) / 0.78f, 2.0f)));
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
  const std::string style = Word("style", "open");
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
    _clay.Loft({ring(0.58f, 0.4f, 0.45f, -0.02f, trim), ring(0.68f, 0.405f, 0.455f, -0.02f, trim),
                ring(0.7f, 0.39f, 0.44f, -0.02f, metal), ring(0.9f, 0.34f, 0.39f, -0.02f, metal),
                ring(1.1f, 0.12f, 0.16f, -0.02f, metal)});
    for (const float side : {-1.0f, 1.0f})
      _clay.Block(base + Vec3(0.35f * side, 0.36f, 0.06f) * s, Vec3(0.035f, 0.26f, 0.2f) * s, metal, hold,
                  FromEuler({0, 0, 4 * side}));
  }
  if (Say("crest", 0) > 0) {
    const float size = Say("crest", 1) * s;
    for (int32_t i = 0; i < 7; ++i) {
      const float angle = glm::mix(-50.0f, 120.0f, static_cast<float>(i) / 6);
      const Quat turn = FromEuler({-angle, 0, 0});
      _clay.Leaf(base + Vec3(0, 0.72f, -0.02f) * s + turn * Vec3(0, 0.3f * s, 0),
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
  const std::string style = Word("style", "back");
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
    _clay.Tube(path, {0.12f * size, 0.11f * size, 0.085f * size, 0.05f * size, 0.004f * size},
               horn.Darker(0.85f), By(Bone::Head), 6, 1, nullptr, Color("light"));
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
               {0.085f * size, 0.08f * size, 0.07f * size, 0.05f * size, 0.004f * size}, horn.Darker(0.8f),
               By(Bone::Head), 6, 1, nullptr, horn);
    const auto tine = [&](Vec3 root, Vec3 tip) {
      _clay.Tube({root, glm::mix(root, tip, 0.5f) + Vec3(0.05f * side, 0, 0) * size, tip},
                 {0.05f * size, 0.04f * size, 0.004f * size}, horn, By(Bone::Head), 5);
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
  _clay.Tube({base + Vec3(0, 0.42f, 0.1f) * s, base + Vec3(0, 0.42f, 0.4f) * s,
              base + Vec3(0, 0.34f, 0.75f) * s, base + Vec3(0, 0.16f, 1.05f) * s},
             {0.36f * s, 0.29f * s, 0.14f * s, 0.01f * s}, bone, hold, 8, 0.9f);
  Paint eye = trim;
  eye.glow = 1;
  for (const float side : {-1.0f, 1.0f}) {
    _clay.Hoop(base + Vec3(0.2f * side, 0.52f, 0.36f) * s, 0.1f * s, 0.03f * s, Color("metal"), hold,
               FromEuler({90, 0, 0}) * FromEuler({0, 0, -28 * side}), 8);
    _clay.Ball(base + Vec3(0.2f * side, 0.52f, 0.35f) * s, Vec3(0.075f) * s, eye, hold, 6);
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
  _clay.Hoop(base, 0.4f * s, 0.045f * s, metal, By(Bone::Head), FromEuler({-6, 0, 0}), 12);
  for (int32_t i = 0; i < 7; ++i) {
    const float angle = static_cast<float>(i) / 7 * 360 + 90;
    const Vec3 out(std::cos(glm::radians(angle)), 0, std::sin(glm::radians(angle)));
    const float high = i == 0 ? 0.5f : 0.3f;
    _clay.Leaf(base + out * 0.41f * s,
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
               {0.07f * size, 0.1f * size, 0.004f * size}, skin, By(Bone::Head), 5, 0.45f);
  }
}

// A candle's, in place of hair.
void Carver::Flame() {
  Paint light = Of("accent");
  light.glow = 1;
  Paint heart = light;
  heart.color = Lerp(light.color, {1, 1, 0.92f, 1}, 0.7f);
  const float s = _headHigh * Say("size", 1);
  const Vec3 from = At(Bone::Head) + Vec3(0, 0.98f * _headHigh, 0);
  const auto ring = [&](float y, float wide, float back, const Paint& paint) {
    return Ring{from + Vec3(0, y, -back) * s, Vec2(wide) * s, paint, By(Bone::Head)};
  };
  _clay.Tube({from - Vec3(0, 0.05f, 0) * s, from + Vec3(0, 0.14f, 0) * s}, {0.03f * s}, Color("dark"),
             By(Bone::Head), 5);
  _clay.Loft({ring(0.08f, 0.04f, 0, heart), ring(0.24f, 0.2f, 0, heart), ring(0.5f, 0.17f, 0.02f, light),
              ring(0.8f, 0.07f, 0.07f, light), ring(1.1f, 0.005f, 0.02f, light)},
             7);
}

// --- what it holds

Bone Carver::HoldingHand() const {
  return Word("side", "right") == "left" ? Bone::LeftHand : Bone::RightHand;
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
  const std::string style = Word("style", "ring");
  if (style == "ring") {
    _clay.Hoop(top, 0.085f * size, 0.012f * size, metal, By(hand), Quat(1, 0, 0, 0), 18);
    _clay.Ball(top, Vec3(0.03f) * size, light, By(hand), 8);
    _clay.Hoop(top, 0.05f * size, 0.006f * size, light, By(hand), FromEuler({0, 0, 55}), 14);
  } else if (style == "branch") {
    for (const float side : {-1.0f, 1.0f}) {
      _clay.Tube({top - Vec3(0, 0, 0.1f * size), top + Vec3(0.07f * side, 0, -0.02f) * size,
                  top + Vec3(0.08f * side, 0, 0.09f) * size, top + Vec3(0.02f * side, 0, 0.14f) * size},
                 {0.014f * size, 0.014f * size, 0.01f * size, 0.002f * size}, Color("hair"), By(hand), 5);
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
               {0.015f * size, 0.017f * size, 0.013f * size, 0.009f * size, 0.003f * size}, wood, By(hand), 6,
               1, nullptr, trim);
    _clay.Tube({grip + Vec3(0, 0.42f * side, -0.12f) * size, nock}, {0.0025f * size}, Color("light"), {}, 3,
               1, drawn);
  }
  const Vec3 point = nock + Vec3(0, 0, 0.46f * size);
  _clay.Tube({nock, point}, {0.005f * size}, Color("light"), By(Bone::Nock), 4);
  _clay.Tube({point, point + Vec3(0, 0, 0.06f * size)}, {0.016f * size, 0.001f}, trim, By(Bone::Nock), 4);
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
  const Bone arm = Word("side", "left") == "left" ? Bone::LeftHand : Bone::RightHand;
  const Vec3 center = Grip(arm) + Vec3(0, 0, 0.05f * _h);
  EndsAt(arm, center + Vec3(0, 0, 0.04f * size));
  std::vector<Vec2> outline;
  if (Word("style", "tower") == "round") {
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
  Paint light = Color("accent");
  light.color = Lerp(light.color, {1, 0.95f, 0.75f, 1}, 0.6f);
  light.glow = 1;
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
  _clay.Loft({ring(0.16f, 0.04f, metal), ring(0.145f, 0.05f, metal), ring(0.143f, 0.038f, light),
              ring(0.05f, 0.038f, light), ring(0.048f, 0.055f, metal), ring(0, 0.012f, metal)},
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
                 {0.011f * size, 0.01f * size, 0.001f}, metal, By(hand), 5);
    }
  }
}

void Carver::Gauntlet() {
  const Paint metal = Of("metal"), trim = Color("accent");
  const float size = Say("size", 1);
  const std::string only = Word("side", "both");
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

// --- honors

const Paint brass{{0.93f, 0.72f, 0.33f, 1}, 0, 0.7f};

void Carver::Honor(int32_t rank) {
  _part = Json::Value::Object();
  _clay.shade = 0.1f;
  Sash();
  if (rank >= 3 && !Wears("robe")) KneePlates();
  if (rank >= 3) Epaulettes();
  if (rank >= 4) Jewels();
  if (rank >= 4 && rank < legendRank) Shards(rank == 4 ? 2 : 5);
}

// From the right shoulder to the left hip, around whatever is worn there.
void Carver::Sash() {
  const Body& body = _figure.body;
  const float armor = Wears("breastplate") ? 1.2f : 1;
  const Vec2 half =
      Vec2(0.118f * (body.shoulders + body.girth) / 2 + 0.018f, 0.08f * body.girth * armor + 0.005f) * _h;
  const Vec3 center = At(Bone::Chest) + Vec3(0, 0.022f, 0.006f) * _h;
  const Quat slant = FromEuler({0, 0, 48});
  const auto holding = [&](Vec3 point) {
    return By(Bone::Spine, Bone::Chest, 1 + (point.y - center.y) / (0.1f * _h));
  };
  const auto ring = [&](float y, const Paint& paint) {
    return Ring{center + slant * Vec3(0, y * _h, 0), half, paint, {}, 0.3f, slant};
  };
  const Paint cloth = Color("accent");
  _clay.Loft({ring(-0.019f, brass), ring(-0.01f, brass), ring(-0.009f, cloth), ring(0.009f, cloth),
              ring(0.01f, brass), ring(0.019f, brass)},
             12, holding);
}

void Carver::KneePlates() {
  const Body& body = _figure.body;
  const float wide = 0.05f * _h * (0.4f + 0.6f * body.girth) * 1.1f;
  for (const float side : {-1.0f, 1.0f}) {
    const Bone shin = Side(Bone::LeftLowerLeg, side);
    _clay.Leaf(At(shin) + Vec3(0, 0, wide * 0.85f),
               {{0, wide * 1.1f}, {-wide * 0.8f, 0}, {0, -wide * 1.5f}, {wide * 0.8f, 0}}, wide * 0.35f,
               brass, By(shin));
  }
}

// Three brass feathers rise from each shoulder.
void Carver::Epaulettes() {
  const float over = Wears("pauldrons") ? 0.05f : 0.03f;
  for (const float side : {-1.0f, 1.0f}) {
    const Vec3 root = At(Side(Bone::LeftUpperArm, side)) + Vec3(0.01f * side, over, 0) * _h;
    for (const float angle : {38.0f, 64.0f, 90.0f}) {
      const float long_ = (0.135f - angle * 0.0005f) * _h, wide = 0.019f * _h;
      _clay.Leaf(root, {{0, long_}, {-wide, long_ * 0.45f}, {0, 0}, {wide, long_ * 0.45f}}, 0.02f * _h, brass,
                 By(Bone::Chest), FromEuler({0, 0, -angle * side}));
    }
  }
}

// A lit stone on the chest, and a ring of light around the weapon.
void Carver::Jewels() {
  Paint light = Color("accent");
  light.glow = 0.8f;
  const float front = (0.086f * _figure.body.girth * (Wears("breastplate") ? 1.2f : 1) + 0.008f) * _h;
  const Vec3 chest = At(Bone::Chest) + Vec3(0, 0.025f * _h, front);
  _clay.Hoop(chest, 0.03f * _h, 0.008f * _h, brass, By(Bone::Chest), FromEuler({90, 0, 0}), 8);
  _clay.Ball(chest, Vec3(0.025f, 0.025f, 0.018f) * _h, light, By(Bone::Chest), 6);
  const Tip& tip = _figure.weapon;
  _clay.Hoop(Lerp(Grip(tip.hand), tip.place, 0.62f), 0.055f * _h, 0.006f * _h, light, By(tip.hand),
             FromEuler({90, 0, 0}), 14);
}

// They float in an arc behind the head.
void Carver::Shards(int32_t count) {
  Paint light = Color("accent");
  light.glow = 0.7f;
  const Vec3 center = At(Bone::Neck) + Vec3(0, 0.03f, -0.13f) * _h;
  const float size = 0.05f * _h;
  for (int32_t i = 0; i < count; ++i) {
    const Quat turn = FromEuler({0, 0, (static_cast<float>(i) / static_cast<float>(count - 1) - 0.5f) * 120});
    _clay.Leaf(center + turn * Vec3(0, 0.13f * _h + _headHigh * 0.75f, 0),
               {{0, size * 1.2f}, {-size * 0.45f, 0}, {0, -size * 0.7f}, {size * 0.45f, 0}}, size * 0.35f,
               light, By(Bone::Chest), turn, &brass);
  }
}

Json::Value AsALegend(const Json::Value& description) {
  const Json::Value legend = description["legend"], changed = Json::Factory::Clone(description);
  for (const auto [name, color] : legend["colors"].Members()) changed["colors"].SetItem(name, color);
  const auto isLeftOff = [&](const Json::Value& part) {
    for (const Json::Value name : legend["without"].Elements()) {
      if (name.View() == part.View() || name.View() == part["part"].View()) return true;
    }
    return false;
  };
  const Json::Value parts = Json::Value::Array();
  for (const Json::Value part : description["parts"].Elements()) {
    if (!isLeftOff(part)) parts.Append(part);
  }
  for (const Json::Value part : legend["parts"].Elements()) parts.Append(part);
  changed.SetItem("parts", parts);
  return changed;
}

}  // namespace

Bone Skeleton::ParentOf(Bone bone) {
  switch (bone) {
    case Bone::LeftUpperArm:
    case Bone::RightUpperArm:
    case Bone::Cloak:
    case Bone::LeftWing:
    case Bone::RightWing:
      return Bone::Chest;
    case Bone::Nock:
      return Bone::LeftHand;
    case Bone::LeftUpperLeg:
    case Bone::RightUpperLeg:
    case Bone::Hem:
      return Bone::Hips;
    case Bone::Tail:
      return Bone::Head;
    default:
      return static_cast<Bone>(Number(bone) - 1);
  }
}

std::string ModelOf(const std::string& hero, int32_t rank) {
  if (rank < firstHonoredRank) return hero;
  return hero + (rank < legendRank ? "_rank" + std::to_string(rank) : "_legend");
}

Figure CarveFigure(const Json::Value& description, int32_t rank) {
  if (!description.IsObject())
    throw std::runtime_error("a figure is an object with \"body\", \"colors\" and \"parts\"");
  return Carver(rank < legendRank ? description : AsALegend(description)).Carve(rank);
}
