#include "tools/check/ContentReading.h"

namespace {

void CheckTracks(ContentReading& content, const Json::Value& tracks) {
  content.Each(tracks, [&](const Json::Value& track) { content.NamesIn(track, "AssetName", "sound"); });
}

const Check check([](ContentReading& content) {
  CheckTracks(content, content.Open("UISounds"));
  content.In(content.Open("AudioConfig"), "musicTracks",
             [&](const Json::Value& tracks) { CheckTracks(content, tracks); });
});

}  // namespace
