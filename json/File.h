#pragma once

#include "json/Standard.h"

namespace Json {

// Both throw std::runtime_error with the path and the reason.
std::string ReadFile(const std::string& path);
// Puts a new file in the place of the old, so that whoever has that open keeps what he read.
void WriteFile(const std::string& path, std::string_view bytes);

}  // namespace Json
