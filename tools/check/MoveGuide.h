#pragma once

#include "json/Standard.h"

// A guide for writing moves: every kind of ability, modifier, requirement and lifecycle, with its fields.
std::string MoveGuide();
