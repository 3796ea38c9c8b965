#pragma once

#include "json/Standard.h"

// The characters of a text; what is no UTF-8 reads as U+FFFD.
std::u32string DecodeUtf8(std::string_view text);
