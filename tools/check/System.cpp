#include "game/data/records/Reward.h"
#include "tools/check/ContentReading.h"

namespace {

// What the members of these names stand for, wherever they are in a file.
using Meanings = std::vector<std::pair<std::string_view, std::string_view>>;

// A key that ends in a digit is one of a series: "LeftText0".
void CheckByKeys(ContentReading& content, const Json::Value& root, const Meanings& meanings) {
  content.EachText(root, [&](const Json::Value& name) {
    const std::string key = content.Key().substr(0, content.Key().find_last_not_of("0123456789") + 1);
    const auto meaning = std::ranges::find(meanings, key, &Meanings::value_type::first);
    if (meaning != meanings.end() && !name.View().empty()) content.Names(meaning->second, name.Text());
  });
}

void CheckGlobalConfig(ContentReading& content) {
  CheckByKeys(content, content.OpenFile("streaming/GlobalConfig.txt"),
              {{"localizedFrom", "text"},
               {"buttonLabel", "text"},
               {"lowCap", "text"},
               {"inRange", "text"},
               {"highCap", "text"},
               {"launchScene", "asset"},
               {"levelLoadScene", "asset"},
               {"skyholmRoomUnlockVFX", "asset"},
               {"mapNodePvEAssetName", "asset"},
               {"mapNodePvPAssetName", "asset"},
               {"mapNodeEventAssetName", "asset"},
               {"mapNodeBossAssetName", "asset"},
               {"PvPMatchFightCost", "cost"},
               {"PvPMatchListRefreshCost", "cost"}});
}

void CheckLoadingScreens(ContentReading& content) {
  CheckByKeys(content, content.Open("LoadingScreens"),
              {{"ImageAssetName", "asset"},
               {"LeftText", "text"},
               {"RightText", "text"},
               {"LeftAffinity", "sprite"},
               {"RightAffinity", "sprite"}});
  CheckByKeys(content, content.Open("ScreenSuggestions"), {{"text", "text"}});
}

// What a new player begins with.
void CheckPlayers(ContentReading& content) {
  for (const std::string& file : content.Files()) {
    if (!file.starts_with("server/players/")) continue;
    const Json::Value player = content.OpenFile(file);
    content.Costs(player, "Currencies");
    if (player.Has("Rewards")) content.Read<std::vector<Reward>>(player, "Rewards");
  }
}

const Check checks[] = {Check(&CheckGlobalConfig), Check(&CheckLoadingScreens), Check(&CheckPlayers)};

}  // namespace
