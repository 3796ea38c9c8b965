#pragma once

#include "json/Value.h"

std::string WriteJson(const Json::Value& value);  // in one line

// Makes text from outside safe for one line of the log.
std::string Printable(std::string_view text, size_t longest = 100);

// The form in which names are compared: without capitals and invisible characters, and normalized.
std::string Folded(std::string_view text);
bool IsBlank(std::string_view text);  // nothing in it is visible, apart from markup for labels

std::string Sha256(std::string_view bytes);  // in hexadecimal digits
std::string RandomText();                    // 32 random hexadecimal digits, impossible to guess

int64_t UnixTime();
void SetUnixTime(int64_t now);  // sets the clock, which runs on from there; only before the first request
