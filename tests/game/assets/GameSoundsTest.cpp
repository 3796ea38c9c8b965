#include "engine/sound/AudioSource.h"
#include "game/ui/framework/UISoundManager.h"
#include "tests/game/app/BootFixture.h"

namespace {

using GameSoundsTest = BootTest;

TEST_F(GameSoundsTest, TheHubHasItsMusicAndTapsAreHeard) {
  const auto playing = [] {
    std::set<std::string> clips;
    for (const Ref<AudioSource>& source : App().CoroutineRunner().Owner().GetAllInTree<AudioSource>()) {
      if (source->Playing() && source->Volume() > 0) clips.insert(source->Clip()->Name());
    }
    return clips;
  };
  const ServerProcess server("new", ServerProcess::Content::Whole);
  ServeAt(server.Port());
  Scene::Load("StartScene");
  ASSERT_TRUE(Until(IsBooted));
  EXPECT_TRUE(Until([&] { return playing() == std::set<std::string>{"music_skyholm"}; }))
      << testing::PrintToString(playing());
  const auto isAsLoudAsWritten = [](const Ref<AudioSource>& source) {
    return source->Playing() && source->Volume() == 0.8f;  // as in content/data/AudioConfig.json
  };
  EXPECT_TRUE(Until([&] {
    return std::ranges::any_of(App().CoroutineRunner().Owner().GetAllInTree<AudioSource>(),
                               isAsLoudAsWritten);
  }));
  App().GetUISoundManager().PlaySound("Default");
  EXPECT_TRUE(Until([&] { return playing().contains("sound_tap"); }));
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
