#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Value.h"

// Loads a data file of text and hands its root to the reader. What is missing or does not read is logged: as
// an error, which the player gets to see, or as a plain line if the game does well without the file.
enum class ConfigNeed { Required, Optional };
void LoadConfigFile(const DataLoader& load, const char* name, Action<const Json::Value&> reader,
                    ConfigNeed need = ConfigNeed::Required);

// The same with a file that has arrived.
void ReadConfigFile(const DataFile& file, const Action<const Json::Value&>& reader);

// The root of a file of text that has arrived. Null if it is missing or does not read, which is logged after
// the complaint.
Json::Value ReadDataFile(const DataFile& file, std::string_view complaint);
