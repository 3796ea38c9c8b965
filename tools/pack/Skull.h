#pragma once

#include "engine/base/Math.h"

// The bare head, to which faces, hair and hats are fitted. All places are fractions of its height, measured
// from its lower end.
class Skull {
 public:
  struct Build {
    std::string_view name;
    float jaw, chin, cheeks, length, brow;
  };
  // A horizontal cut through the head: an octagon with a broad front.
  struct Cut {
    float y;
    Vec2 half;
    float forward;
  };

  // Something that covers the head, such as hair or a helmet: the height of its edge at each of the `turns`,
  // from the middle of the brow to the nape, and its thickness in front, at the sides, behind and on top.
  struct Cover {
    std::array<float, 8> edge;
    float front, side, back, top;
  };
  static constexpr std::array<float, 8> turns = {0, 0.5f, 1, 1.5f, 2, 2.5f, 3.5f, 4};

  Skull() = default;
  Skull(const Build& build, float girth);

  const std::vector<Cut>& Cuts() const { return _cuts; }
  Cut CutAt(float y) const;
  // Where this height is on a longer or shorter face. The eyes stay in their place.
  float Low(float y) const { return eyesAt - (eyesAt - y) * _length; }
  // A point on the front of the face, this far to the side.
  Vec3 Face(float x, float y, float out = 0) const;
  // A point around the head: 0 is the middle of the brow, 2 the right ear, 4 the nape, -2 the left ear. Below
  // the cheeks the surface falls straight down, like hair.
  Vec3 Around(float turn, float y, float out = 0) const;

  static constexpr float eyesAt = 0.43f;

 private:
  std::vector<Cut> _cuts;
  float _length = 1;
};
