#pragma once

#include "engine/drawing/Clip.h"
#include "engine/drawing/Image.h"
#include "tools/pack/Figure.h"

// The figure's head and shoulders before an evening sky, as cards and lists show it. Painted here, without a
// graphics device, so that it comes out the same everywhere.
Image PaintPortrait(const Figure& figure, const Clip& pose, Color accent);
