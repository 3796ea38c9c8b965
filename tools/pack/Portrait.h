#pragma once

#include "engine/drawing/Image.h"
#include "tools/pack/Moves.h"

// The figure's head and shoulders against an evening sky, for cards and lists. This does not use a graphics
// device, so that the picture is the same on every machine. Legends have golden rays behind them.
Image PaintPortrait(const Figure& figure, const BonePlaces& bones, Color accent, bool isLegend);
