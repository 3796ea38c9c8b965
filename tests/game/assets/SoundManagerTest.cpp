#include "game/assets/audio/SoundManager.h"

#include "tests/game/assets/PackagedAssets.h"

namespace {

class SoundManagerTest : public PackagedAssetsTest {
 protected:
  SoundManagerTest() {
    AddSound("Short", 1);
    AddSound("Long", 5);
    for (int i = 0; i < 40; ++i) AddSound("Sound" + std::to_string(i), 5);
    SetupAssets();
    sounds.Setup(runner.Owner(), assets, files.Loader(), options);
  }
  ~SoundManagerTest() override { sounds.Teardown(); }

  static Ref<AudioClip> Clip(const std::string& name) { return Resources::Load<AudioClip>(name); }
  int32_t Playing(const std::string& name) const { return sounds.GetNumChannelsSoundPlayingOn(name); }
  void Configure(const std::string& config) {
    Update(sounds);  // until the file is loaded
    files["AudioConfig"] = config;
    sounds.ReloadData();
  }

  SoundManager sounds;
};

TEST_F(SoundManagerTest, ASoundByNameTakesAChannelUntilItHasEnded) {
  int32_t channel = -2, done = 0;
  sounds.PlaySound(
      "Short", [&](int32_t its) { channel = its; }, false, 1, 2, [&] { ++done; });
  Update(sounds, 5);
  ASSERT_GE(channel, SoundManager::Num3DSoundChannels);
  EXPECT_TRUE(sounds.IsChannelPlayingSound(channel, "Short"));
  Update(sounds, 15);
  EXPECT_EQ(done, 1) << "a clip length after it was loaded, in spite of the delay";
  Update(sounds, 8);
  EXPECT_TRUE(sounds.IsChannelPlayingSound(channel, "Short"));
  Update(sounds, 10);
  EXPECT_EQ(Playing("Short"), 0);
  EXPECT_EQ(done, 1);
}

TEST_F(SoundManagerTest, TheSameSoundPlaysTwiceAtMost) {
  const int32_t first = sounds.PlaySound(Clip("Long"));
  Update(sounds);
  const int32_t second = sounds.PlaySound(Clip("Long"));
  Update(sounds);
  const int32_t third = sounds.PlaySound(Clip("Long"));
  EXPECT_EQ(Playing("Long"), 2);
  EXPECT_TRUE(sounds.IsChannelPlayingSound(first, "Long"));
  EXPECT_EQ(second, third) << "the younger one has made room";
}

TEST_F(SoundManagerTest, WithoutAFreeChannelASoundIsDropped) {
  for (int i = 0; i < 32; ++i) {
    EXPECT_EQ(sounds.PlaySoundAt(Clip("Sound" + std::to_string(i)), Vec3(0)), i);
  }
  EXPECT_EQ(sounds.PlaySoundAt(Clip("Sound32"), Vec3(0)), SoundManager::InvalidSoundChannel);
  EXPECT_NE(sounds.PlaySound(Clip("Sound32")), SoundManager::InvalidSoundChannel) << "flat ones are apart";
  sounds.StopChannel(7);
  Update(sounds);
  EXPECT_EQ(sounds.PlaySoundAt(Clip("Sound33"), Vec3(0)), 7);
  sounds.StopChannel(SoundManager::InvalidSoundChannel);
}

TEST_F(SoundManagerTest, FollowsItsTargetAndStaysWhereThatWasLast) {
  const Ref<Object> hero = Object::Create("hero");
  sounds.PlaySoundOn(Clip("Long"), hero);
  hero->SetPosition({3, 0, 0});
  Update(sounds);
  EXPECT_EQ(Object::Find("Sound")->Position(), Vec3(3, 0, 0));
  Object::Destroy(hero);
  Update(sounds);
  EXPECT_EQ(Object::Find("Sound")->Position(), Vec3(3, 0, 0));
  EXPECT_EQ(Playing("Long"), 1);
}

TEST_F(SoundManagerTest, TheFilesSwitchHoldsUntilThePlayerHasChosen) {
  Configure(R"({"soundEnabled": false})");
  Update(sounds);
  EXPECT_FALSE(sounds.SoundEnabled());
  sounds.SetSoundEnabled(true);
  EXPECT_EQ(sounds.SoundVolume(), 1);
}

TEST_F(SoundManagerTest, TheSwitchSilencesEverythingAtOnce) {
  Configure("{}");
  sounds.PlaySound(Clip("Long"), true);
  sounds.SetSoundEnabled(false);
  Update(sounds);
  EXPECT_EQ(Playing("Long"), 0);
  sounds.SetSoundEnabled(true);
  Update(sounds, 3);
  EXPECT_EQ(Playing("Long"), 0);
}

}  // namespace
