#include "tools/check/DataSource.h"

namespace {

const DataSource sources[] = {
    {"UISounds", "UISounds", "*", {ValidateDataSourceReference("sound", "AssetName", Nullable)}},
    {"Music",
     "AudioConfig",
     "musicTracks/*",
     {ValidateDataSourceReference("sound", "AssetName"),
      ValidateDataSourceReference("sound", "NextTrackName", Nullable)}},
};

}  // namespace
