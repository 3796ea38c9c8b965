#pragma once

#include <set>

#include "tools/pack/Figure.h"
#include "tools/pack/Skull.h"

// Builds one figure part by part. Descriptions use the same names for the parts.
class Carver {
 public:
  explicit Carver(const Json::Value& description) : _description(description) {}
  Figure Carve(int32_t rank);

 private:
  using Part = void (Carver::*)();
  using Ring = Sculpture::Ring;
  static constexpr float half = 3.14159265f;  // of a turn

  static const std::unordered_map<std::string, Part>& Parts();
  static int32_t Number(Bone bone) { return static_cast<int32_t>(bone); }
  static Hold By(Bone bone) { return {Number(bone), Number(bone), 0}; }
  static Hold By(Bone bone, Bone other, float part) { return {Number(bone), Number(other), Clamp01(part)}; }

  void ReadBody();
  void PlaceBones();
  Json::Value Worn(std::string_view part) const;  // null for none
  bool Wears(std::string_view part) const { return !Worn(part).IsNull(); }
  Paint Color(const char* name) const;  // of the description's palette
  // The settings that a part may have: a color, numbers, or words from a list. Others are refused.
  Json::Value Setting(const char* name);
  void RefuseOtherSettings(const std::string& name) const;
  Paint Of(const char* usual);
  float Say(const char* name, float usual);
  std::string Word(const char* name, const std::vector<std::string_view>& known, size_t usual = 0);
  // The entry whose name is the word in this setting.
  template <class Entry, size_t count>
  const Entry& OneOf(const char* name, const Entry (&table)[count], size_t usual = 0) {
    std::vector<std::string_view> names;
    for (const Entry& entry : table) names.push_back(entry.name);
    return *std::ranges::find(table, Word(name, names, usual), &Entry::name);
  }
  // Chooses what the description leaves open: always the same for one person, but another for the next.
  size_t Chance(std::string_view about, size_t count) const;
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
  struct Layer {
    float rise, floor, out;  // height above the edge, lowest height, thickness (1 is the cover's own)
    Paint paint;
  };
  void Cover(const Skull::Cover& cover, const std::vector<Layer>& layers, bool isClosed = true,
             float bumps = 0);
  void Lock(float turn, float y, Vec3 way, float wide, const Paint& paint);
  void Braid(const std::vector<Vec3>& path, float wide, const Paint& paint);
  float BeforeChest() const;  // how far forward something on the chest lies, in heads
  void Braids(const Paint& hair);
  void Flying(const Paint& hair);
  void Knot(const Paint& hair);
  void Pile(const Paint& hair);
  bool HairHidesEars() const;
  bool IsBareheaded() const;  // has nothing on the head, not even hair
  void Hair();
  void Tail();
  void Mane();
  void Beard();
  void Hood();
  void Hat();
  void Band();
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
  Bone HoldingHand();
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
  std::set<std::string, std::less<>> _settings;  // that the part has read
  Figure _figure;
  Sculpture _clay;
  float _h = 1.8f;  // height
  float _headHigh = 0.3f;
  Skull _skull;
};
