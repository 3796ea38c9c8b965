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
  Count,
};

constexpr std::array<const char*, static_cast<size_t>(Bone::Count)> boneNames = {
    "Hips",         "Spine",    "Chest",         "Neck",          "Head",      "LeftUpperArm",
    "LeftLowerArm", "LeftHand", "RightUpperArm", "RightLowerArm", "RightHand", "LeftUpperLeg",
    "LeftLowerLeg", "LeftFoot", "RightUpperLeg", "RightLowerLeg", "RightFoot", "Cloak",
    "CloakMiddle",  "CloakEnd", "Tail",          "TailEnd"};

// The hero's bones where they stand in the bind pose, and who carries whom.
struct Skeleton {
  std::array<Vec3, static_cast<size_t>(Bone::Count)> places;  // in the figure's space

  Vec3 At(Bone bone) const { return places[static_cast<size_t>(bone)]; }
  Vec3 FromParent(Bone bone) const { return At(bone) - (bone == Bone::Hips ? Vec3(0) : At(ParentOf(bone))); }
  static Bone ParentOf(Bone bone);
};

// What a description says in numbers; 1 is a person of 1.8 units.
struct Body {
  float height = 1.8f;
  float girth = 1, shoulders = 1, hips = 1, legs = 1, arms = 1, head = 1, hands = 1, feet = 1, neck = 1;
  float hunch = 0;  // degrees that the back is bent in every pose
};

struct Figure {
  Body body;
  Skeleton skeleton;
  std::string manner;  // how it moves, named after what it holds
  std::unique_ptr<Mesh> mesh;
};

// Carves the figure that a description tells of; throws std::runtime_error that names what it does not know.
Figure CarveFigure(const Json::Value& description);
