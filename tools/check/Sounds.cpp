#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"UISounds",
     "UISounds",
     "*",
     {ValidateDataSourceReference("sound", "AssetName", Nullable), ValidateNumber("VolumePercent", {0, 1})}},
    {"AudioConfig",
     "AudioConfig",
     "",
     {ValidateNumber("musicVolume", {0, 1}), ValidateNumber("soundVolume", {0, 1}),
      ValidateBoolean("musicEnabled"), ValidateBoolean("soundEnabled")}},
    {"Music",
     "AudioConfig",
     "musicTracks/*",
     {ValidateDataSourceReference("sound", "AssetName"),
      ValidateDataSourceReference("sound", "NextTrackName", Nullable),
      ValidateNumber("VolumePercent", {0, 1}),
      {"", false,
       [](ContentReading& content, const Json::Value&) {
         content.Names("word of the game", content.Key());
       }}}},
};

}  // namespace
