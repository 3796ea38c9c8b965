#pragma once

#include "json/Standard.h"

// A new, unique identifier: 32 hexadecimal digits in groups of 8-4-4-4-12.
std::string NewGuid();
