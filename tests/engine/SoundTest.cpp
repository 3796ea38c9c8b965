#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/sound/AudioSource.h"
#include "tests/engine/Fixtures.h"

namespace {

// A WAV file of silence.
std::string Wave(float seconds, int32_t rate = 8000) {
  const auto number = [](uint32_t value, int bytes) {
    return std::string(reinterpret_cast<const char*>(&value), static_cast<size_t>(bytes));
  };
  const std::string data(static_cast<size_t>(seconds * static_cast<float>(rate)) * 2, '\0');
  return "RIFF" + number(uint32_t(36 + data.size()), 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
         number(1, 2) + number(uint32_t(rate), 4) + number(uint32_t(rate) * 2, 4) + number(2, 2) +
         number(16, 2) + "data" + number(uint32_t(data.size()), 4) + data;
}

class SoundTest : public WorldTest {
 protected:
  SoundTest() : source(Object::Create("speaker")->Add<AudioSource>()), clip(Wave(1)) {
    source.SetClip(&clip);
  }
  AudioSource& source;
  AudioClip clip;
};

TEST_F(SoundTest, EndsByItselfWithoutADevice) {
  EXPECT_EQ(clip.Length(), 1);
  source.PlayDelayed(0.5f);
  Clock::SetTimeScale(0);
  Frames(14);
  EXPECT_TRUE(source.Playing());
  Frames(2);
  EXPECT_FALSE(source.Playing());

  source.SetLoop(true);
  source.Play();
  Frames(50);
  EXPECT_TRUE(source.Playing());
  source.Owner().SetActive(false);
  EXPECT_FALSE(source.Playing());
}

TEST_F(SoundTest, PlaysOnADevice) {
  setenv("ALSOFT_DRIVERS", "null", 1);
  ASSERT_TRUE(AudioOutput::Open());
  clip.Decoded();
  source.SetPositional(true);
  source.Play();
  Frames(5);
  World::SetPaused(true);
  World::SetPaused(false);
  Frames(6);
  EXPECT_FALSE(source.Playing());
  source.Play();
  {
    AudioClip gone(Wave(2));
    gone.Decoded();
    source.SetClip(&gone);
    source.Play();
  }
  Frames(1);
  EXPECT_FALSE(source.Playing()) << "its clip was unloaded";
  AudioOutput::Close();
}

TEST_F(SoundTest, ClipsAreResources) {
  const TemporaryFolder folder;
  WriteFile(folder.Path() + "/Sounds/Bell.wav", Wave(0.25f));
  WriteFile(folder.Path() + "/Sounds/Broken.ogg", "OggS and then nothing");
  const Folder files(folder.Path());
  const Ref<AudioClip> bell = As<AudioClip>(Resources::LoadFrom(files, "Sounds/Bell", typeid(AudioClip)));
  ASSERT_TRUE(bell);
  EXPECT_EQ(bell->Name(), "Bell");
  EXPECT_EQ(bell->Decoded().data.size(), 2000u);
  EXPECT_FALSE(Resources::LoadFrom(files, "Sounds/Broken", typeid(AudioClip)));
  EXPECT_EQ(problems.size(), 1u);
  Resources::UnloadAllOf(files);
}

}  // namespace
