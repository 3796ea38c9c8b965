#include "game/assets/audio/MusicManager.h"

#include "tests/game/assets/PackagedAssets.h"

namespace {

class MusicManagerTest : public PackagedAssetsTest {
 protected:
  MusicManagerTest() {
    AddSound("Hub", 3);
    AddSound("Battle", 3);
    AddSound("Victory", 3);
    SetupAssets();
    files["AudioConfig"] = R"({"musicVolume": 0.5, "musicTracks":
        {"hub": {"AssetName": "Hub", "VolumePercent": 1.0, "NextTrackName": "Battle"}}})";
    music.Setup(runner.Owner(), assets, files.Loader(), options);
    Update(music);  // until the file is loaded
    music.ReloadData();
  }
  ~MusicManagerTest() override { music.Teardown(); }

  // The volume of the source that plays this clip; -1 if there is none.
  float VolumeOf(const std::string& clip) const {
    for (const Ref<AudioSource>& source : runner.Owner().GetAllInTree<AudioSource>()) {
      if (source->Playing() && source->Clip()->Name() == clip) return source->Volume();
    }
    return -1;
  }

  MusicManager music;
};

TEST_F(MusicManagerTest, OnePieceFadesIntoTheOther) {
  music.PlayMusic(music.GetMusicTrack("hub"), false, 0, true);
  Update(music, 3);
  EXPECT_EQ(VolumeOf("Hub"), 0.5f);
  music.PlayMusic("Battle", true, 1, 0.8f, true);
  Update(music, 4);
  EXPECT_GT(VolumeOf("Hub"), 0);
  EXPECT_GT(VolumeOf("Battle"), 0);
  Update(music, 10);
  EXPECT_EQ(VolumeOf("Hub"), -1);
  EXPECT_FLOAT_EQ(VolumeOf("Battle"), 0.4f);
}

TEST_F(MusicManagerTest, NothingIsBrokenOffWhileItFades) {
  music.PlayMusic("Hub", false, 0, 1, true);
  for (const char* clip : {"Battle", "Battle", "Victory"}) {
    Update(music, 3);
    music.PlayMusic(clip, true, 3, 1, true);
  }
  Update(music, 3);
  EXPECT_GT(VolumeOf("Hub"), 0);
  EXPECT_GT(VolumeOf("Battle"), 0);
  EXPECT_GT(VolumeOf("Victory"), 0);
}

TEST_F(MusicManagerTest, TheFollowingClipBeginsByItself) {
  music.PlayMusic(music.GetMusicTrack("hub"), false, 0, false);
  Update(music, 25);
  EXPECT_EQ(VolumeOf("Battle"), -1);
  Update(music, 60);
  EXPECT_EQ(VolumeOf("Hub"), -1);
  EXPECT_EQ(VolumeOf("Battle"), 0.5f) << "and goes on";
}

TEST_F(MusicManagerTest, TheSwitchFadesOutAndInAgain) {
  music.PlayMusic("Battle", false, 0, 1, true);
  Update(music, 3);
  music.SetMusicEnabled(false);
  Update(music, 10);
  EXPECT_EQ(VolumeOf("Battle"), -1);
  music.PlayMusic("Hub", true, 1, 1, true);
  Update(music, 10);
  EXPECT_LE(VolumeOf("Hub"), 0) << "nothing is heard while the music is off";
  music.SetMusicEnabled(true);
  Update(music, 10);
  EXPECT_EQ(VolumeOf("Hub"), 0.5f);
}

TEST_F(MusicManagerTest, ADamagedFileLeavesWhatWasThere) {
  files["AudioConfig"] = "{";
  music.ReloadData();
  EXPECT_EQ(problems.size(), 1u);
  EXPECT_TRUE(music.HasMusicTrack("hub"));
  music.PlayMusic("Nothing", true, 1, 1, true);
  Update(music, 3);
}

}  // namespace
