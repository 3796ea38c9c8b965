#pragma once

#include "engine/drawing/Clip.h"
#include "tools/pack/Act.h"
#include "tools/pack/Figure.h"

// Turns stances into the bones of one figure, frame after frame, and adapts them to its build. The hips sink
// until the feet reach their places, hands and weapons avoid the body and the ground, and cloth and hair
// follow with a delay.
class Puppet {
 public:
  explicit Puppet(const Figure& figure);

  // `gust` is the breeze of the moment, -1 to 1.
  void Take(const Stance& stance, float gust);
  Pose Local(Bone bone) const;

 private:
  // A rounded part of the body.
  struct Bulk {
    Bone bone;
    Vec3 center, half;  // from the bone
  };
  struct Hand {
    Bone arm;
    float side;
    std::vector<Vec3> points = {};  // of the hand and what it holds, from the wrist
    // How far it was moved out of the way in the last frame.
    Vec3 shift = Vec3(0);
    Quat tilt = Quat(1, 0, 0, 0);
  };
  struct Cloth {
    Vec3 tip = Vec3(0), speed = Vec3(0);
    bool known = false;
  };
  struct Foothold {
    Vec3 ankle;
    Quat turn;
  };

  void MeasureBody();
  void MeasureHand(Hand& hand) const;

  void PlaceHips(const Stance& stance);
  void PlaceTrunk(const Stance& stance);
  Foothold FootholdOf(Bone foot, Vec3 place, Vec3 toes) const;
  void PlaceLeg(Bone leg, const Foothold& foothold, Vec3 hipsOnTheGround);
  void PlaceHem();
  void PlaceArms(const Stance& stance);
  void GiveWay(Hand& hand, Vec3& wrist, Quat& grip) const;
  void PlaceArm(const Hand& hand, Vec3 wrist, Quat grip);
  void PlaceString(float drawn);
  void PlaceLooseParts(const Stance& stance, float gust);
  void Hang(Bone bone, Vec3 down, float stiff, Vec3 wind);

  void Turn(Bone bone, Quat turn);
  void Reach(Bone upper, Vec3 target, Vec3 bend);
  Vec3 WayOutOfTheBody(Vec3 point, float radius) const;
  Quat TurnOf(Bone bone) const { return _turns[static_cast<size_t>(bone)]; }
  Vec3 PlaceOf(Bone bone) const { return _places[static_cast<size_t>(bone)]; }
  Vec3 JointOf(Bone bone) const;

  const Figure& _figure;
  const Skeleton& _skeleton;
  float _h, _arm, _leg;  // lengths
  float _back = 0;       // from the hips to the back, including everything on it
  std::vector<Bulk> _bulks;
  Hand _right{Bone::RightUpperArm, 1}, _left{Bone::LeftUpperArm, -1};
  std::array<Cloth, static_cast<size_t>(Bone::Count)> _cloth;

  // In the figure's space.
  Quat _whole;
  std::array<Vec3, static_cast<size_t>(Bone::Count)> _places;
  std::array<Quat, static_cast<size_t>(Bone::Count)> _turns;
  std::array<Vec3, static_cast<size_t>(Bone::Count)> _scales;
};
