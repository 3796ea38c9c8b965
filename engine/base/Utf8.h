#pragma once

#include "json/Standard.h"

// The characters of a text. Invalid UTF-8 becomes U+FFFD.
std::u32string DecodeUtf8(std::string_view text);

// Where each letter of a text begins, and where the last one ends. A letter is what a reader sees as one,
// even if it consists of several characters, as with accents, syllables and flags.
std::vector<size_t> LetterBounds(std::string_view text);
size_t PreviousLetter(std::string_view text, size_t place);  // its beginning
size_t NextLetter(std::string_view text, size_t place);      // its end
// Where the text ends after backspace. That deletes a letter, or only its last sign in scripts whose letters
// are typed in several steps, such as Thai and Hindi.
size_t PreviousStep(std::string_view text, size_t place);

// The beginning of a text: as many whole letters as fit into that many characters.
std::string FirstLetters(const std::string& text, int32_t count);

// Whether a paragraph that begins with this text is read from right to left.
bool IsFromRight(const std::string& text);

// Prepares a text to stand inside another one, so that its reading direction does not affect the words around
// it. That other text may itself be read from the right.
std::string KeptApart(const std::string& text, bool amongFromRight = false);
