#pragma once

#include "engine/drawing/Clip.h"
#include "tools/pack/Figure.h"

// The clips that every figure has, made for its proportions and for what it holds: the names are those that
// the shared controller "Figures/Hero" asks for.
std::vector<std::pair<std::string, Clip>> MakeMoves(const Figure& figure);
