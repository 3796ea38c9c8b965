#include "game/cellar/OptionsManager.h"

#include "engine/device/Preferences.h"
#include "tests/engine/Fixtures.h"

namespace {

class OptionsManagerTest : public WorldTest {
 protected:
  OptionsManagerTest() {
    Preferences::DeleteAll();
    options.Setup();
  }
  void Update(float seconds) {
    Clock::Advance(seconds);
    options.OnUpdate();
  }
  OptionsManager options;
};

TEST_F(OptionsManagerTest, ASlotIsReadOnceAndWrittenBackInTime) {
  Preferences::SetFloat("MusicVolume", 0.5f);
  EXPECT_EQ(options.GetFloat(OptionsManager::MusicVolumeKey, 1), 0.5f);
  Preferences::SetFloat("MusicVolume", 0.25f);
  EXPECT_EQ(options.GetFloat(OptionsManager::MusicVolumeKey, 1), 0.5f);
  EXPECT_EQ(options.GetFloat(OptionsManager::SoundVolumeKey, 0.75f), 0.75f);
  EXPECT_EQ(options.GetFloat(OptionsManager::SoundVolumeKey, 1), 0.75f) << "the first default stays";

  Update(0.1f);
  options.SetBool(OptionsManager::ChatKey, true);
  options.SetString(OptionsManager::LocaleKey, "German");
  Update(4);
  EXPECT_FALSE(Preferences::Has("Chat"));
  Update(1);
  EXPECT_EQ(Preferences::GetInt("Chat"), 1);
  EXPECT_EQ(Preferences::GetString("Locale"), "German");
}

TEST_F(OptionsManagerTest, OnlyOneIsTrueAndThereAreSevenSwitches) {
  Preferences::SetInt("Music", 2);
  EXPECT_FALSE(options.GetBool(OptionsManager::MusicKey, true));
  EXPECT_FALSE(options.GetBoolSlow("Music", true));
  options.SetBool(7, false);
  EXPECT_TRUE(options.GetBool(7, true));
  EXPECT_FALSE(options.GetBool(-1, false));
}

TEST_F(OptionsManagerTest, SetupForgetsWhatWasNotWrittenAndGoesOnSaving) {
  options.SetInt(OptionsManager::LastUsedSuperteam, 3);
  options.Teardown();
  options.Setup();
  EXPECT_EQ(options.GetInt(OptionsManager::LastUsedSuperteam, 0), 0);
  options.SetInt(OptionsManager::LastUsedSuperteam, 4);
  Update(5);
  EXPECT_EQ(Preferences::GetInt("LastUsedSuperteam"), 4);
}

}  // namespace
