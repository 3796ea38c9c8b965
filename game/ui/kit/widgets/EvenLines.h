#pragma once

#include <cstdint>

class Label;

// Makes a text as narrow as it can be with as many lines, or with so many, so that they are about as long as
// each other, and no word stands alone.
void EvenOutLines(Label& label, int32_t narrowest = 1, int32_t lines = 1);
