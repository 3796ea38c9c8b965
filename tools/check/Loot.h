#pragma once

#include "tools/check/ContentReading.h"

// All loot tables that are rolled together with this one, each once. It is included if they lead back to it.
std::vector<std::string> RolledBesides(const ContentReading& content, std::string_view lootTable);
