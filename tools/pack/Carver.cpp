#include "tools/pack/Carver.h"

#include "tools/pack/ThereAre.h"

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
      {"band", &Carver::Band},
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
  _part = _description["face"];
  if (!_part.IsObject()) _part = Json::Value::Object();
  Head();
  RefuseOtherSettings("face");
  for (const float side : {-1.0f, 1.0f}) {
    Arm(side);
    Leg(side);
  }
  for (const Json::Value part : _description["parts"].Elements()) {
    const std::string name = part.IsString() ? part.Text() : part["part"].Text();
    const auto known = Parts().find(name);
    if (known == Parts().end())
      throw std::runtime_error("there is no part \"" + name + "\"" + ThereAre(std::views::keys(Parts())));
    _part = part.IsString() ? Json::Value::Object() : part;
    _settings.clear();
    (this->*known->second)();
    RefuseOtherSettings(name);
  }
  if (IsBareheaded()) {
    _part = Json::Value::Object();
    Hair();
  }
  _figure.mesh = Finish();
  _clay.LeaveOutHidden();
  _figure.shown = Finish();
  if (rank >= firstHonoredRank) {
    _clay = {};
    Honor(rank);
    _figure.honors = Finish();
  }
  _figure.manner = _description["manner"].Text();
  return std::move(_figure);
}

std::unique_ptr<Mesh> Carver::Finish() {
  const auto& places = _figure.skeleton.places;
  return _clay.Finish({boneNames.begin(), boneNames.end()}, {places.begin(), places.end()});
}

// --- reading the description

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

Json::Value Carver::Worn(std::string_view name) const {
  for (const Json::Value part : _description["parts"].Elements()) {
    if (part.View() == name || part["part"].View() == name) return part;
  }
  return {};
}

Json::Value Carver::Setting(const char* name) {
  _settings.insert(name);
  return _part[name];
}

void Carver::RefuseOtherSettings(const std::string& name) const {
  for (const auto [setting, value] : _part.Members()) {
    if (setting != "part" && !_settings.contains(setting)) {
      throw std::runtime_error("\"" + name + "\" has no \"" + std::string(setting) + "\"" +
                               ThereAre(_settings));
    }
  }
}

Paint Carver::Of(const char* usual) {
  const std::string own = Setting("color").Text();
  Paint paint = Color(own.empty() ? usual : own.c_str());
  paint.glow = Say("glow", 0);
  return paint;
}

float Carver::Say(const char* name, float usual) {
  const Json::Value own = Setting(name);
  if (own.IsNull()) return usual;
  if (!own.IsNumber()) throw std::runtime_error("\"" + std::string(name) + "\" must be a number");
  return own.AsFloat();
}

std::string Carver::Word(const char* name, const std::vector<std::string_view>& known, size_t usual) {
  const Json::Value own = Setting(name);
  if (own.IsNull()) return std::string(known[usual]);
  if (std::ranges::find(known, own.View()) == known.end()) {
    throw std::runtime_error("there is no " + std::string(name) + " \"" + own.Text() + "\"" +
                             ThereAre(known));
  }
  return own.Text();
}

size_t Carver::Chance(std::string_view about, size_t count) const {
  uint32_t chance = 2166136261u;
  for (const char letter : _description["name"].Text() + std::string(about))
    chance = (chance ^ static_cast<uint8_t>(letter)) * 16777619u;
  return (chance >> 8) % count;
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
  for (const Bone bone : {Bone::Lids, Bone::Eyes}) put(bone, {0, neck + 0.1f, 0.06f});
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
  if (Wears("robe")) return;  // the robe hides them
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

// From the right shoulder to the left hip, around everything that is worn there.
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
