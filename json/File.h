#pragma once

#include "json/Standard.h"

namespace Json {

// Both throw std::runtime_error with the path and the reason.
std::string ReadFile(const std::string& path);
// Replaces the old file by a new one. Programs that have the old one open can still read it.
void WriteFile(const std::string& path, std::string_view bytes);

}  // namespace Json
