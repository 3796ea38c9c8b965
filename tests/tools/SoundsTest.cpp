#include <gtest/gtest.h>

#include "engine/content/FileSet.h"
#include "engine/sound/AudioClip.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"
#include "tools/pack/Packing.h"
#include "tools/pack/Score.h"
#include "tools/pack/Synthesis.h"

namespace {

const std::string package = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "package";

// Decodes the sound like the game does.
Recording Decoded(const std::string& file) {
  const AudioClip clip(ReadFile(file).value());
  const AudioClip::Samples& samples = clip.Decoded();
  Recording recording;
  recording.channels.resize(samples.channels);
  for (size_t i = 0; i < samples.data.size(); ++i) {
    recording.channels[i % samples.channels].push_back(samples.data[i] / 32768.0f);
  }
  return recording;
}

Json::Value Score(const std::string& part, const std::string& more = "") {
  return Json::Parser::Parse(R"({"tempo": 120, "loudness": -20, )" + more + R"("parts": [)" + part + "]}");
}

TEST(SynthesisTest, NotesComeAtTheirTimeAndPitch) {
  const Recording sound = Synthesize(Score(R"({"voice": "bell", "notes": "-:2 | Bb4"})"));
  const std::vector<float>& samples = sound.channels.at(0);
  const auto second = samples.begin() + Recording::rate;
  EXPECT_TRUE(std::all_of(samples.begin(), second, [](float sample) { return sample == 0; }));
  int waves = 0;
  for (auto at = second; at != second + Recording::rate; ++at) waves += at[0] <= 0 && at[1] > 0;
  EXPECT_NEAR(waves, 466, 2);
  EXPECT_NEAR(sound.Loudness(0.1f), -20, 0.01);
}

TEST(SynthesisTest, AScoreThatCannotBePlayedIsRefused) {
  for (const char* part :
       {R"({"voice": "tuba", "notes": "A4"})", R"({"voice": "harp", "notes": "H4"})",
        R"({"voice": "harp", "notes": "A4:x"})", R"({"voice": "harp", "notes": "A"})",
        R"({"voice": "harp", "notes": "-"})", R"({"voice": "harp", "notes": "A4 A4 A4"})"}) {
    EXPECT_THROW(Synthesize(Score(part, R"("loop": 4, )")), std::runtime_error) << part;
  }
  const Json::Value tooLoud = Score(R"({"voice": "wood", "notes": "A4"})");
  tooLoud.SetItem("loudness", -6);
  EXPECT_THROW(Synthesize(tooLoud), std::runtime_error);
}

// Lists each note as "beat:half tones from the A above middle C".
std::string Played(const std::string& notes, const std::string& chords = "D Em/G") {
  const Json::Value score =
      Score(R"({"voice": "harp", "notes": )" + notes + "}",
            R"("form": "A1 B A2", "bar": 2, "chords": {"B": "A4", "A": ")" + chords + "\"}, ");
  std::string text;
  for (const ScoreNote& note : ReadPart(score, score["parts"][0]).notes) {
    text += std::to_string(std::lround(note.start)) + ":" +
            std::to_string(std::lround(12 * std::log2(note.frequency / 440))) + " ";
  }
  return text;
}

TEST(ScoreTest, FiguresFollowTheChordsOfEachSection) {
  EXPECT_EQ(Played(R"({"A": "1 5"})"), "0:-19 1:-3 2:-26 3:-5 6:-19 7:-3 8:-26 9:-5 ");
  EXPECT_EQ(Played(R"({"A": "A4:4", "A2": "B", "B": "4:2"})"), "0:0 4:-7 6:-7 8:-10 ");
  EXPECT_THROW(Played(R"({"A": "A4:3"})"), std::runtime_error) << "a bar is short of a beat";
  EXPECT_THROW(Played(R"({"A": "1"})", "Dx"), std::runtime_error);
}

TEST(SynthesisTest, AStrokeComesAtItsTimeAndGlides) {
  const auto play = [](const std::string& stroke) {
    return Synthesize(Json::Parser::Parse(R"({"loudness": -20, "strokes": [{)" + stroke + "}]}"))
        .channels.at(0);
  };
  const std::vector<float> samples =
      play(R"("sound": "tone", "at": 0.5, "lasts": 2, "from": 800, "to": 100)");
  const auto wavesInATenth = [&](float seconds) {
    int waves = 0;
    const auto begin = samples.begin() + static_cast<ptrdiff_t>(seconds * Recording::rate);
    for (auto at = begin; at != begin + Recording::rate / 10; ++at) waves += at[0] <= 0 && at[1] > 0;
    return waves;
  };
  EXPECT_EQ(wavesInATenth(0.39f), 0);
  EXPECT_GT(wavesInATenth(0.5f), 2 * wavesInATenth(1.3f));
  for (const char* stroke : {R"("sound": "clap", "lasts": 1, "from": 80)", R"("sound": "rush", "lasts": 1)",
                             R"("sound": "rush", "lasts": 1, "rises": 1, "from": 80)"}) {
    EXPECT_THROW(play(stroke), std::runtime_error) << stroke;
  }
}

TEST(SoundsTest, TheSameScoreIsTheSameFile) {
  const TemporaryFolder folder;
  WriteFile(folder.Path() + "/content/sounds/ping.json",
            R"({"tempo": 60, "loudness": -20, "parts": [{"voice": "air", "notes": "A5"}]})");
  const auto pack = [&](const std::string& into) {
    Packing packing(folder.Path() + "/content", folder.Path() + into);
    PackSounds(packing);
    return ReadFile(packing.Package() + "/Sounds/ping.ogg").value();
  };
  EXPECT_TRUE(pack("/one") == pack("/two"));
}

TEST(SoundsTest, EverySoundOfTheInterfaceBeginsAndEndsInSilence) {
  const Json::Value table = Json::Parser::ParseFile(package + "/Data/data/UISounds.json");
  for (const auto [event, track] : table.Members()) {
    if (event == "None") continue;
    SCOPED_TRACE(event);
    const Recording sound = Decoded(package + "/Sounds/interface/" + track["AssetName"].Text() + ".ogg");
    EXPECT_LE(track["VolumePercent"].AsFloat(), 1);
    EXPECT_LT(sound.Peak(), 0.5f);
    EXPECT_NEAR(sound.Loudness(0.1f), -30, 11);
    EXPECT_LT(std::abs(sound.channels[0].front()), 0.004f);
    EXPECT_LT(std::abs(sound.channels[0].back()), 0.001f);
  }
}

// If a move hits several targets, its sound is played twice at the same time.
TEST(SoundsTest, EverySoundOfABattleIsBriefAndLeavesRoomForItsTwin) {
  const std::vector<std::string> files = Folder(package + "/Sounds/battle").Names();
  ASSERT_FALSE(files.empty());
  for (const std::string& file : files) {
    SCOPED_TRACE(file);
    const Recording sound = Decoded(package + "/Sounds/battle/" + file);
    EXPECT_LT(sound.Peak(), 0.5f);
    EXPECT_LT(sound.Frames(), 3u * Recording::rate);
    EXPECT_LT(std::abs(sound.channels[0].front()), 0.02f);
    EXPECT_LT(std::abs(sound.channels[0].back()), 0.001f);
  }
}

TEST(SoundsTest, MusicLoopsWithoutASeamAndNeverFallsSilentOrEndsInSilence) {
  std::vector<std::string> pieces = Folder("content/sounds").Names();
  std::erase_if(pieces, [](const std::string& file) { return !file.starts_with("music_"); });
  ASSERT_FALSE(pieces.empty());
  for (const std::string& file : pieces) {
    SCOPED_TRACE(file);
    const Recording music = Decoded(package + "/Sounds/" + file.substr(0, file.find('.')) + ".ogg");
    EXPECT_LT(music.Peak(), 0.5f);
    if (!Json::Parser::ParseFile("content/sounds/" + file).Has("loop")) {
      for (const std::vector<float>& samples : music.channels) EXPECT_NEAR(samples.back(), 0, 0.001f);
      continue;
    }
    for (const std::vector<float>& samples : music.channels) {
      const float expected = 2 * samples.back() - samples[samples.size() - 2];
      EXPECT_NEAR(samples.front(), expected, 0.004f);
    }
    const float loudest = music.Loudness(1);
    for (size_t at = 0; at + Recording::rate <= music.Frames(); at += Recording::rate) {
      const auto begin = music.channels[0].begin() + static_cast<ptrdiff_t>(at);
      const Recording second{{std::vector(begin, begin + Recording::rate)}};
      EXPECT_GT(second.Loudness(1), loudest - 14) << at / Recording::rate;
    }
  }
}

}  // namespace
