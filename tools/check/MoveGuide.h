#pragma once

#include "json/Standard.h"

// For who writes moves: every kind of ability, modifier, requirement and lifecycle, and what its fields take.
std::string MoveGuide();
