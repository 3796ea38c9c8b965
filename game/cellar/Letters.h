#pragma once

// The beginning of a text, cut between letters and not inside the bytes of one.
std::string FirstLetters(const std::string& text, int32_t count);
