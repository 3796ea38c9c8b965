#pragma once

#include "engine/base/Math.h"

// The bare head, which faces, hair and hats are fitted to. Places are parts of its height, from its lower end
// up.
class Skull {
 public:
  struct Build {
    std::string_view name;
    float jaw, chin, cheeks, length, brow;
  };
  // A cut through it: an octagon with a broad front, around a middle.
  struct Cut {
    float y;
    Vec2 half;
    float forward;
  };

  // What lies over it, such as hair or a helmet: where it ends from the middle of the brow to the nape, at
  // each of the turns, and how far it stands out in front, at the sides, behind and above.
  struct Cover {
    std::array<float, 8> edge;
    float front, side, back, top;
  };
  static constexpr std::array<float, 8> turns = {0, 0.5f, 1, 1.5f, 2, 2.5f, 3.5f, 4};

  Skull() = default;
  Skull(const Build& build, float girth);

  const std::vector<Cut>& Cuts() const { return _cuts; }
  Cut CutAt(float y) const;
  // How far down something lies on a longer or shorter face; the eyes stay where they are.
  float Low(float y) const { return eyesAt - (eyesAt - y) * _length; }
  // In front, so far to the side.
  Vec3 Face(float x, float y, float out = 0) const;
  // All around: 0 is the middle of the brow, 2 the right ear, 4 the nape, -2 the left ear. Below the cheeks
  // it falls straight down, as hair does.
  Vec3 Around(float turn, float y, float out = 0) const;

  static constexpr float eyesAt = 0.43f;

 private:
  std::vector<Cut> _cuts;
  float _length = 1;
};
