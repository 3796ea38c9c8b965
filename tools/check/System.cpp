#include "game/system/rating/RateMeUIManager.h"
#include "game/system/services/AndroidAchievementManager.h"
#include "json/Parser.h"
#include "tools/check/DataSource.h"

namespace {

const NameList lists[] = {
    {"table", [](const ContentReading& content) { return content.TableNames(); }},
    {"quality",
     [](const ContentReading& content) {
       return content.Table("QualitySettings")["Qualities"].MemberNames();
     }},
    {"quality of a device",
     [](const ContentReading& content) {
       NameList::List names = content.Table("QualitySettings")["Devices"].MemberNames();
       for (std::string& name : names) name.erase(0, std::string_view("Android").size());
       return names;
     }},
};

const NameList loadingScreens("loading screen", [](const ContentReading& content) {
  NameList::List ids;
  for (const Json::Value screen : content.Table("LoadingScreens")["Screens"].Elements())
    ids.push_back(screen["ID"].Text());
  return ids;
});

// The game's code or its settings must name each variable.
void CheckRuntimeVars(ContentReading& content, const Json::Value& vars) {
  const Json::Value flags = content.File("streaming/GlobalConfig.txt")["notifications"];
  content.Each(vars, [&](const Json::Value& value) {
    content.Expect(!content.Key().ends_with("_ACTIVE") || value.IsBoolean(), "true or false is expected");
    if (flags["featureRuntimeFlags"]["localFlagName"].View() != content.Key())
      content.Names("word of the game", content.Key());
  });
  content.In(vars, "GDPR_COUNTRIES", [&](const Json::Value& countries) {
    content.Expect(Json::Parser::Parse(countries.Text()).IsArray(), "a list is expected between the quotes");
  });
}

const DataSource sources[] = {
    {"LoadingScreen",
     "LoadingScreens",
     "Screens=>",
     {"ID", ValidateAssetManifestElement("ImageAssetName"), ValidateBoolean("ShowRotatingHints", Nullable),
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
    {"Suggestions",
     "ScreenSuggestions",
     "*=>",
     {ValidateLocStringElement("text"), ValidateNumber("score", {0}), ValidateNumber("maxScore", {-1})}},
    {"RateMe", "RateMePopup", "Screens=>", {ValidateRecord<RateMeUIManager::ScreenParams>("")}},
    {"RateMeLists", "RateMePopup", "", {{"*", Nullable}}},
    {"QualityProfile",
     "AndroidQualityProfiles",
     "=>",
     {{"GPU", Nullable},
      {"Profiles=>GPU", Nullable},
      {"Profiles=>CPUCores", Nullable},
      {"Profiles=>Memory", Nullable},
      {"Profiles=>DeviceName", Nullable},
      ValidateDataSourceReference("quality of a device", "Profiles=>Quality")}},
    {"QualityOfDevice",
     "QualitySettings",
     "Devices/*",
     {"AssetPath", ValidateDataSourceReference("quality", "SupportedLevels")}},
    {"Quality",
     "QualitySettings",
     "Qualities/*",
     {"Name", ValidateNumber("Order", {0}), ValidateNumber("ShaderLOD", {0}),
      ValidateNumber("AntiAliasing", {0, 8}), ValidateNumber("BlendWeigths", {0, 4}),
      ValidateNumber("PixelLights", {0}), ValidateNumber("VSync", {0, 2}), ValidateNumber("FPS", {1}),
      ValidateNumber("MaxTextureMip", {0}), ValidateBoolean("AnisotropicEnabled"),
      ValidateNumber("Extra/*", {0})}},
    {"Achievement",
     "AndroidAchievements",
     "=>",
     {"AchievementID", "ProdGooglePlayGamesID", "DevGooglePlayGamesID", ValidateLocStringElement("Name"),
      ValidateLocStringElement("Description"),
      ValidateEnum(EnumTableOf(AndroidAchievementManager::AchievementType()), "Type"),
      ValidateDataSourceReference("ScriptedBattle", "Value"), ValidateNumber("Points", {0})}},
    {"Languages", "LocalizedTextToLanguageMapping", "", {ValidateDataSourceReference("table", "*")}},
    {"CustomerService", "ParatureIDs", "=>", {"Key", "Value"}},
    {"Community", "KTPlayConfig", "", {ValidateBoolean("KTPlayEnabled_Android")}},
    {"AnimationStates", "AnimationStatesByContext", "", {{"*", Nullable}}},
    {"RuntimeVars",
     "server/RuntimeVars.json",
     "",
     {ValidateBoolean("USE_NEW_PVP_COST"), {"", false, &CheckRuntimeVars, ReadsAll}}},
    {"RivalNames", "server/Rivals.json", "", {"names", "bynames"}},
    // What a new player starts with.
    {"Player",
     "server/players/*",
     "",
     {{"Name", Nullable},
      ValidateNumber("Level", {1}, Nullable),
      ValidateNumber("Heroes", {0}, Nullable),
      ValidateNumber("Rank", {0}, Nullable),
      ValidateNumber("HeroLevel", {1}, Nullable),
      ValidateNumber("Won", {0}, Nullable),
      ValidateBoolean("AcceptedTerms", Nullable),
      ValidateDataSourceReference("room", "UnlockedRooms", Nullable),
      ValidateDataSourceReference("flag", "SeenFlags", Nullable),
      {"Currencies", Nullable,
       [](ContentReading& content, const Json::Value& amounts) {
         content.Each(amounts, [&](const Json::Value& amount) {
           content.Names("currency", content.Key());
           content.Expect(content.Read<int64_t>(amount) >= 0, "nobody begins with less than nothing");
         });
       }},
      ValidateRewards("Rewards", Nullable)}},
};

}  // namespace
