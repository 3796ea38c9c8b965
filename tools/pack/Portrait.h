#pragma once

#include "engine/drawing/Image.h"
#include "tools/pack/Moves.h"

// The figure's head and shoulders before an evening sky, as cards and lists show it. Painted here, without a
// graphics device, so that it comes out the same everywhere. A legend stands before golden rays.
Image PaintPortrait(const Figure& figure, const BonePlaces& bones, Color accent, bool isLegend);
