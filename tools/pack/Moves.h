#pragma once

#include "engine/drawing/Clip.h"
#include "tools/pack/Act.h"
#include "tools/pack/Figure.h"
#include "tools/pack/Timing.h"

// The clip of an act, as one figure plays it. Each blow is an event "Action" with the text "Blow".
Clip Record(const Figure& figure, const Act& act);
Timing TimingOf(const Figure& figure, const Act& act, const Clip& clip);

// Where the bones are at a frame of such a clip, in the figure's space.
using BonePlaces = std::array<Mat4, static_cast<size_t>(Bone::Count)>;
BonePlaces PlaceBones(const Skeleton& skeleton, const Clip& clip, int32_t frame);
// Where a point of the bind pose is at that frame.
Vec3 Carried(const Skeleton& skeleton, const BonePlaces& bones, Bone bone, Vec3 point);
