#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Value.h"

// Loads a text data file and passes its root to the reader. A missing or unreadable file is logged: as an
// error, which players see, or as a normal line if the game works without the file.
enum class ConfigNeed { Required, Optional };
void LoadConfigFile(const DataLoader& load, const char* name, Action<const Json::Value&> reader,
                    ConfigNeed need = ConfigNeed::Required);

// The same for a file that has already been loaded.
void ReadConfigFile(const DataFile& file, const Action<const Json::Value&>& reader);

// The root of a text file that has already been loaded. Null if it is missing or unreadable; this is logged,
// with `complaint` in front.
Json::Value ReadDataFile(const DataFile& file, std::string_view complaint);
