#pragma once

#include "json/Value.h"

// Compact JSON in which every text is escaped, whoever typed it.
std::string WriteJson(const Json::Value& value);

std::string Sha256(std::string_view bytes);  // in hexadecimal digits
std::string RandomText();                    // 32 hexadecimal digits that nobody can guess

int64_t UnixTime();
