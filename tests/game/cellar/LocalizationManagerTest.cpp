#include "game/cellar/LocalizationManager.h"

#include "engine/content/FileSet.h"
#include "engine/device/Culture.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/cellar/OptionsManager.h"
#include "tests/game/data/Fixtures.h"

namespace {

class LocalizationManagerTest : public DataTest {
 protected:
  LocalizationManagerTest() {
    WriteFile(folder.Path() + "/Strings_Default.txt", R"({"tf_wait": "Wait!"})");
    Device::SetFolders(folder.Path(), folder.Path());
    Preferences::DeleteAll();
    options.Setup();
    files["Mapping"] = R"({"Default": "Text_EN", "French": "Text_FR"})";
    files.AddCompiled("Text_EN", R"({"tf_hero": "Hero"})");
    files.AddCompiled("Text_FR", R"({"tf_hero": "Héros", "Gold_FR": "Or", "tf_sum": "{a} + {a} = {b}"})");
  }
  ~LocalizationManagerTest() override { Device::SetFolders("", ""); }

  // Loads the texts like the boot phases do.
  void Load(const std::string& language) {
    options.SetString(OptionsManager::LocaleKey, language);
    texts.Setup(files.Loader(), options, false);
    texts.LoadMappingFile("Mapping", [] {});
    texts.LoadLocalizedText(texts.GetLocalizedTextFilename(texts.LanguageToUse()), [this] { ++loaded; });
  }

  TemporaryFolder folder;
  OptionsManager options;
  LocalizationManager texts;
  int loaded = 0;
};

TEST_F(LocalizationManagerTest, BuiltInTextsServeUntilTheDatabaseIsThere) {
  texts.Setup(files.Loader(), options, false);
  EXPECT_EQ(texts.T("tf_wait"), "Wait!");
  Load("Klingon");
  EXPECT_EQ(texts.T("tf_hero"), "Hero");
  EXPECT_EQ(texts.T("tf_wait"), "[tf_wait]");
  texts.Teardown();
  EXPECT_EQ(texts.T("tf_wait"), "Wait!");
  Load("French");
  EXPECT_EQ(texts.T("tf_hero"), "Héros");
  EXPECT_EQ(loaded, 2);
}

TEST_F(LocalizationManagerTest, FallsBackToTheGeneralTextOrTheLanguagesOwn) {
  Load("French");
  EXPECT_EQ(texts.T("tf_hero_small"), "Héros");
  EXPECT_EQ(texts.T("tf_hero_small_red"), "[tf_hero_small_red]");
  EXPECT_EQ(texts.T("_nothing"), "[_nothing]");
  EXPECT_EQ(texts.T("Gold"), "Or");
  EXPECT_EQ(texts.T("tf_sum", {{"a", "{b}"}, {"b", "4"}}), "4 + 4 = 4");
}

TEST_F(LocalizationManagerTest, MarksTextsThatAreServedAgain) {
  files["Mapping"] = "{}";
  texts.Setup(files.Loader(), options, true);
  EXPECT_EQ(texts.T("tf_wait"), "Wait!");
  EXPECT_EQ(texts.T("tf_wait"), "******Wait!******");
}

TEST_F(LocalizationManagerTest, ADamagedDatabaseLeavesTheBuiltInTexts) {
  files["Text_EN"] = "no database";
  Load("English");
  EXPECT_EQ(loaded, 1);
  EXPECT_EQ(texts.T("tf_wait"), "Wait!");
  EXPECT_EQ(problems.size(), 1u);
}

TEST_F(LocalizationManagerTest, WithoutADefaultThereIsNoFile) {
  files["Mapping"] = R"({"French": "Text_FR"})";
  EXPECT_THROW(Load("German"), std::runtime_error);
}

TEST_F(LocalizationManagerTest, LanguagesHaveShortNamesAndCultures) {
  for (const char* name : {"English", "Portuguese", "ChineseSimplified", "ChineseTraditional", "German",
                           "French", "Italian", "Japanese", "Korean", "Spanish", "Russian"}) {
    const std::string_view shortName = LocalizationManager::LanguageNamevToLanguageAbrv(name);
    EXPECT_EQ(LocalizationManager::LanguageAbrvToLanguageName(shortName), name);
  }
  EXPECT_EQ(LocalizationManager::LanguageAbrvToLanguageName("SP"), "Spanish");
  EXPECT_EQ(LocalizationManager::LanguageNamevToLanguageAbrv("Chinese"), "EN");
  LocalizationManager::SetCulture("Chinese");
  EXPECT_EQ(Culture::Name(), "zh-CN");
  LocalizationManager::SetCulture("");
  EXPECT_EQ(Culture::Name(), "en-US");
}

}  // namespace
