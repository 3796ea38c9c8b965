#pragma once

#include "json/Value.h"
#include "tools/pack/Sculpture.h"

// The bones of every figure, in this order. In the bind pose none of them is turned.
enum class Bone : int32_t {
  Hips,
  Spine,
  Chest,
  Neck,
  Head,
  LeftUpperArm,
  LeftLowerArm,
  LeftHand,
  RightUpperArm,
  RightLowerArm,
  RightHand,
  LeftUpperLeg,
  LeftLowerLeg,
  LeftFoot,
  RightUpperLeg,
  RightLowerLeg,
  RightFoot,
  Cloak,
  CloakMiddle,
  CloakEnd,  // cloth at the back
  Tail,
  TailEnd,  // hair, or a scarf
  Hem,      // a robe, from the hips to the feet
  LeftWing,
  RightWing,
  Nock,  // the middle of a bow's string, with the arrow on it
  Lids,  // both upper ones
  Eyes,  // both irises, which look about
  Count,
};

constexpr std::array<const char*, static_cast<size_t>(Bone::Count)> boneNames = {
    "Base_Hips",          "Base_Spine",         "Base_Chest",         "Base_Neck",
    "Base_Head",          "Base_LeftUpperArm",  "Base_LeftLowerArm",  "Base_LeftHand",
    "Base_RightUpperArm", "Base_RightLowerArm", "Base_RightHand",     "Base_LeftUpperLeg",
    "Base_LeftLowerLeg",  "Base_LeftFoot",      "Base_RightUpperLeg", "Base_RightLowerLeg",
    "Base_RightFoot",     "Base_Cloak",         "Base_CloakMiddle",   "Base_CloakEnd",
    "Base_Tail",          "Base_TailEnd",       "Base_Hem",           "Base_LeftWing",
    "Base_RightWing",     "Base_Nock",          "Base_Lids",          "Base_Eyes"};

// The places of a figure's bones in the bind pose, and the parent of each bone.
struct Skeleton {
  std::array<Vec3, static_cast<size_t>(Bone::Count)> places;  // in the figure's space

  Vec3 At(Bone bone) const { return places[static_cast<size_t>(bone)]; }
  Vec3 FromParent(Bone bone) const { return At(bone) - (bone == Bone::Hips ? Vec3(0) : At(ParentOf(bone))); }
  static Bone ParentOf(Bone bone);
};

// The numbers in a description. 1 is the size for a person of 1.8 units.
struct Body {
  float height = 1.8f;
  float girth = 1, shoulders = 1, hips = 1, legs = 1, arms = 1, head = 1, hands = 1, feet = 1, neck = 1;
  float hunch = 0;   // degrees that the back is bent in every pose
  float stride = 1;  // a robe shortens it

  float HeadHeight() const { return height * 0.19f * head; }
  float FootLength() const { return height * 0.15f * feet; }
  Vec3 Palm() const { return {0, -0.042f * height * hands, 0}; }  // from the wrist
};

// The end of the thing that a hand holds, or else of the fist, in the bind pose.
struct Tip {
  Bone hand = Bone::RightHand;
  Vec3 place = Vec3(0);
};

struct Figure {
  Body body;
  Skeleton skeleton;
  std::string manner;  // how it moves, named after what it holds
  float lids = 0;      // how far they move down when the eyes close; 0 if there are none
  Tip weapon, offhand;
  std::unique_ptr<Mesh> mesh;    // complete; poses are measured on it
  std::unique_ptr<Mesh> shown;   // without the parts that nobody can see
  std::unique_ptr<Mesh> honors;  // what its rank adds; null for none
};

// From the second rank on, a hero wears honors, more with each rank. A legend also uses the "colors" and the
// additional "parts" of the description's "legend", but goes "without" the parts that this lists.
constexpr int32_t firstHonoredRank = 2, legendRank = 6;
std::string ModelOf(const std::string& hero, int32_t rank);  // the name of the asset

// Builds the figure of a description. Throws a std::runtime_error that names any unknown word.
Figure CarveFigure(const Json::Value& description, int32_t rank = 1);
