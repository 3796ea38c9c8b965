#pragma once

#include "json/Standard.h"

// The characters of a text; what is no UTF-8 reads as U+FFFD.
std::u32string DecodeUtf8(std::string_view text);

// Where each letter of a text begins, and where the last one ends. What readers take for one letter is one,
// however many characters it is written with: marks, syllables, flags.
std::vector<size_t> LetterBounds(std::string_view text);
size_t PreviousLetter(std::string_view text, size_t place);  // its beginning
size_t NextLetter(std::string_view text, size_t place);      // its end
// Where the text ends once backspace has taken something back: a letter, or only its last sign in scripts
// whose letters are typed in several steps, such as Thai and Hindi.
size_t PreviousStep(std::string_view text, size_t place);

// The whole letters at the beginning of a text that take no more than so many characters.
std::string FirstLetters(const std::string& text, int32_t count);

// Whether a paragraph that begins with this text is read from the right.
bool IsFromRight(const std::string& text);

// A text to stand within another one, which may be read from the right itself: whatever is read the other way
// in it, or turns what follows, ends there.
std::string KeptApart(const std::string& text, bool amongFromRight = false);
