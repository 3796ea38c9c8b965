#include "game/data/records/Reward.h"
#include "tools/check/DataSource.h"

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

const Check globalConfig(&CheckGlobalConfig);

const NameList loadingScreens("loading screen", [](const ContentReading& content) {
  NameList::List ids;
  for (const Json::Value screen : content.Table("LoadingScreens")["Screens"].Elements())
    ids.push_back(screen["ID"].Text());
  return ids;
});

const DataSource sources[] = {
    {"LoadingScreen",
     "LoadingScreens",
     "Screens=>",
     {ValidateAssetManifestElement("ImageAssetName"),
      ValidateStringArrayElement({"Left", "Right"}, "SpinnerPos", Nullable),
      ValidateDataSourceReference("color", "SpinnerColor*", Nullable),
      ValidateLocStringElement("LeftText*", Nullable), ValidateLocStringElement("RightText*", Nullable),
      ValidateDataSourceReference("sprite", "LeftAffinity", Nullable),
      ValidateDataSourceReference("sprite", "RightAffinity", Nullable)}},
    {"LoadingScreens",
     "LoadingScreens",
     "",
     {ValidateDataSourceReference("loading screen", "Skyholm"),
      ValidateDataSourceReference("loading screen", "PvE"),
      ValidateDataSourceReference("loading screen", "PvP")}},
    {"Suggestions", "ScreenSuggestions", "*=>", {ValidateLocStringElement("text")}},
    {"RateMe",
     "RateMePopup",
     "Screens=>",
     {ValidateAssetManifestElement("ImageAssetName"), ValidateLocStringElement("Initial*"),
      ValidateLocStringElement("Positive*"), ValidateLocStringElement("Negative*")}},
    {"Notification",
     "LocalNotifs",
     "LocalNotifs=>",
     {ValidateLocStringElement("Title"), ValidateLocStringElement("ExperimentBody=>")}},
    {"NotificationChannel",
     "AndroidNotificationChannels",
     "",
     {ValidateLocStringElement("notificationChannelGroups=>groupName"),
      ValidateLocStringElement("notificationChannels=>name")}},
    // What a new player begins with.
    {"Player",
     "server/players/*",
     "",
     {ValidateCost("Currencies", Nullable), ValidateRecord<std::vector<Reward>>("Rewards", Nullable)}},
};

}  // namespace
