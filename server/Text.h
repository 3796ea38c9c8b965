#pragma once

#include "json/Value.h"

std::string WriteJson(const Json::Value& value);  // in one line

// What a stranger has written, fit for a line of the log.
std::string Printable(std::string_view text, size_t longest = 100);

// As names are compared: without capitals and signs that nobody sees, and with all marks encoded in one way.
std::string Folded(std::string_view text);
bool IsBlank(std::string_view text);  // there is nothing to see in it but what steers a label

std::string Sha256(std::string_view bytes);  // in hexadecimal digits
std::string RandomText();                    // 32 hexadecimal digits that nobody can guess

int64_t UnixTime();
void SetUnixTime(int64_t now);  // the clock goes on from there; before the first request
