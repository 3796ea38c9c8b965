#pragma once

#include "json/Standard.h"

namespace Json {

// Both throw std::runtime_error with the path and the reason.
std::string ReadFile(const std::string& path);
void WriteFile(const std::string& path, std::string_view bytes);

}  // namespace Json
