#pragma once

#include "json/Standard.h"

namespace Json {

// Standard Base64, padded with "=".
std::string ToBase64(std::string_view bytes);

}  // namespace Json
