#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Quality.h"
#include "game/assets/Platforms.h"
#include "game/assets/quality/AndroidQualitySettings.h"
#include "game/assets/quality/QualityDetection.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"
#include "tests/game/data/Fixtures.h"

namespace {

using Class = QualityDefines::QualitySetting;

TEST(QualityDetectionTest, ComparesAsTheRulesSay) {
  const std::tuple<const char*, const char*, bool> cases[] = {
      {"adreno (tm) 530", "500+", true},
      {"adreno (tm) 500", "500+", false},
      {"adreno (tm) 405", "500-", true},
      {"adreno (tm) 530", "500-", false},
      {"no digits", "500+", false},
      {"no digits", "500-", true},
      {"adreno 1", "any+", true},
      {"mali-t880 mp12", "Mali T880", true},
      {"mali-t860 mp2", "mali t880", false},
      {"anything", "", true},
      {"2156", "2048-", false},
  };
  for (const auto& [value, descriptor, fits] : cases) {
    EXPECT_EQ(QualityDetection::CheckComparisonSymbols(value, descriptor), fits)
        << value << " / " << descriptor;
  }
  EXPECT_TRUE(QualityDetection::DoesKeywordMatch("mali-g72", "adreno mali", false));
  EXPECT_FALSE(QualityDetection::DoesKeywordMatch("SM-G930F", "SM-G930", false))
      << "the model keeps its case";
}

class QualityTest : public DataTest {
 protected:
  QualityTest() {
    for (const char* name : {"QualitySettings", "AndroidQualityProfiles"}) {
      files[name] = ReadFile(std::string("content/data/") + name + ".json").value();
    }
    Preferences::Reload();
    events.Setup(nullptr);
    manager.Setup(events);
  }
  ~QualityTest() override {
    Quality::Set({});
    QualityDetection::CachedQualitySetting = Class::NotFound;
  }

  EventManager events;
  QualitySettingsManager manager;
};

TEST_F(QualityTest, EveryDeviceFindsALevel) {
  const Json::Value rules = Json::Parser::Parse(files["AndroidQualityProfiles"]);
  const std::tuple<const char*, int32_t, int32_t, Class> devices[] = {
      {"llvmpipe (llvm 15.0.6, 256 bits)", 8, 8000, Class::MediumLow},
      {"", 2, 2000, Class::MediumLow},
      {"nvidia geforce rtx 3060/pcie/sse2", 8, 16000, Class::Ultra},
      {"mesa intel(r) uhd graphics 620 (kbl gt2)", 8, 16000, Class::Medium},
      {"adreno (tm) 405", 8, 2000, Class::Low},
  };
  for (const auto& [gpu, cores, memory, expected] : devices) {
    const QualityDetection::GPUDescription device{.gpu_name = gpu, .cpu_cores = cores, .memory_size = memory};
    EXPECT_EQ(QualityDetection::DetermineQualitySetting(rules, device), expected) << gpu;
  }
  EXPECT_EQ(QualityDetection::DetermineQualitySetting(Json::Value::Array(), {}), Class::NotFound);

  manager.ReloadData(files.Loader(), "QualitySettings");
  EXPECT_TRUE(manager.IsLoaded());
  EXPECT_NE(manager.GetCurrentQualitySetting(), nullptr);
  EXPECT_TRUE(manager.GetExtra("Shadows"));
  EXPECT_FALSE(manager.GetExtra("Nothing"));
  for (const std::string& level : manager.GetSupportedQualityLevels())
    EXPECT_TRUE(manager.GetQualitySetting(level));
}

TEST_F(QualityTest, AFailedDetectionStillReadsTheLevels) {
  files["AndroidQualityProfiles"] = "[{";
  manager.ReloadData(files.Loader(), "QualitySettings");
  EXPECT_EQ(problems.size(), 1u);
  EXPECT_TRUE(manager.IsLoaded());
  EXPECT_EQ(manager.DeviceName(), "AndroidNotFound");
  EXPECT_EQ(manager.QualitySettingsLevel(), "High");
}

TEST_F(QualityTest, ARuleThatNamesNoClassChangesNothing) {
  const auto detect = [this](const std::string& quality) {
    files["AndroidQualityProfiles"] = R"([{"Profiles": [{"Tracking": 0, "Quality": ")" + quality + "\"}]}]";
    AndroidQualitySettings::ReloadData(files.Loader(), {});
    return QualityDetection::GetQualitySettingCached();
  };
  EXPECT_EQ(detect("High"), Class::High);
  EXPECT_TRUE(Preferences::Has(AndroidQualitySettings::TRACKING_PLAYER_PREF_STRING));
  EXPECT_EQ(detect("NotFound"), Class::High);
  EXPECT_EQ(problems.size(), 1u);
}

TEST_F(QualityTest, TheRulesOfThePackageAnswerAfterTheStoredClass) {
  const TemporaryFolder folder;
  const std::string package = Resources::Package();
  Resources::SetPackage(folder.Path());
  WriteFile(QualityDefines::JsonFileLocation(), R"([{"Profiles": [{"Quality": "Ultra"}]}])");
  Preferences::SetString(QualityDefines::PlayerPrefKey, "Low");
  std::vector<Class> heard;
  QualityDetection::QualitySettingDeterminedCallback.Add([&](Class found) { heard.push_back(found); });
  QualityDetection::GetAndCacheQualitySetting();
  EXPECT_EQ(heard, (std::vector{Class::Low, Class::Ultra}));
  EXPECT_EQ(Preferences::GetString(QualityDefines::PlayerPrefKey), "Ultra");
  QualityDetection::QualitySettingDeterminedCallback.Clear();
  Resources::SetPackage(package);
}

TEST_F(QualityTest, LevelsAreSetWithinWhatTheDeviceCan) {
  files["QualitySettings"] =
      R"({"Devices": {"AndroidNotFound": {"AssetPath": "Full", "SupportedLevels": ["B", "A"]}},
    "Qualities": {"A": {"Order": 1, "AntiAliasing": 3, "BlendWeigths": 3, "FPS": 120, "PixelLights": 20},
                  "B": {"Order": 2, "AntiAliasing": 4, "BlendWeigths": 4, "FPS": 15, "Extra": {"ResolutionScale": 50}},
                  "C": {"Order": 3}, "androidlow": {"Order": 0}}})";
  manager.ReloadData(files.Loader(), "QualitySettings");
  EXPECT_EQ(manager.QualitySettingsLevel(), "B");
  EXPECT_EQ(manager.FrameRate(), 30);
  EXPECT_EQ(manager.GetOrderedQualityLevels(), (std::vector<std::string>{"androidlow", "A", "B", "C"}));
  EXPECT_TRUE(manager.GetExtraBool("Nothing"));
  EXPECT_EQ(Graphics::Width(), 640);
  manager.IncrementQualitySetting();
  EXPECT_EQ(manager.QualitySettingsLevel(), "B");
  manager.DecrementQualitySetting();
  EXPECT_EQ(manager.QualitySettingsLevel(), "A");
  EXPECT_EQ(Quality::Now(), (Quality{.samples = 0,
                                     .verticalSyncs = 0,
                                     .frameRate = 60,
                                     .shaderDetail = 0,
                                     .bonesPerVertex = 1,
                                     .pixelLights = 8,
                                     .anisotropic = false}));
  manager.SetQualityLevel("C");
  EXPECT_EQ(manager.QualitySettingsLevel(), "B") << "not supported: the richest that is";
  EXPECT_EQ(Graphics::Width(), 640) << "scaled from the size at the start";
  EXPECT_EQ(QualitySetting::GetLastUsed()->first, "C");
  manager.SetQualityLevel("androidlow");
  EXPECT_EQ(manager.QualitySettingsLevel(), "androidlow");
  Graphics::SetSize(1920, 1080);
  EXPECT_EQ(Graphics::Height(), 540) << "the window keeps the size that the player gives it";
  Graphics::SetResolution(1);
  Graphics::SetSize(1280, 720);
}

TEST_F(QualityTest, ThePlayerTypeNamesTheBundlesVariant) {
  EXPECT_EQ(manager.GetPlayerType(), "AndroidASTC6x6Full");
  manager.SetLastPlayerType("AndroidATCFull");
  EXPECT_EQ(manager.GetPlayerType(), "AndroidASTC6x6Full");
  EXPECT_TRUE(manager.HasPlayerTypeChanged());
  manager.SetLastPlayerType("AndroidDXT");
  EXPECT_EQ(manager.GetPlayerType(), "AndroidDXT");
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"", "Qualcomm", "AndroidATC"},    {"Full", "Qualcomm", "AndroidASTC6x6Full"},
      {"", "ARM Ltd", "AndroidASTC6x6"}, {"Half", "Mesa", "AndroidASTC6x6Half"},
      {"", "Intel", "AndroidDXT"},
  };
  for (const auto& [path, vendor, expected] : cases)
    EXPECT_EQ(Platforms::GetBundlePlatform(path, vendor), expected);
}

}  // namespace
