#include "game/data/records/Reward.h"
#include "tools/check/DataSource.h"

namespace {

// What members of these names stand for, wherever they are in the file.
constexpr std::pair<std::string_view, std::string_view> configured[] = {
    {"localizedFrom", "text"},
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
    {"PvPMatchListRefreshCost", "cost"},
    {"ftueFourthHero", "Character"},
    {"firstLearner", "Character"},
    {"storyHero", "Character"},
    {"storyMission", "Mission"},
    {"firstBattle", "ScriptedBattle"},
    {"secondBattle", "ScriptedBattle"},
};

const Check globalConfig([](ContentReading& content) {
  content.EachText(content.OpenFile("streaming/GlobalConfig.txt"), [&](const Json::Value& name) {
    for (const auto& [key, what] : configured) {
      if (key == content.Key() && !name.View().empty()) content.Names(what, name.Text());
    }
  });
});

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
