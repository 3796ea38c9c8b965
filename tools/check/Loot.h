#pragma once

#include "tools/check/ContentReading.h"

// The tables that are rolled together with that one, each once; itself again if they lead back to it.
std::vector<std::string> RolledBesides(const ContentReading& content, std::string_view lootTable);
