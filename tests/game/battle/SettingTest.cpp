// Where a battle is fought, and what is heard there.
#include "engine/sound/AudioSource.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "tests/game/battle/Fixtures.h"

namespace {

struct SettingTest : FightTest {
  SettingTest() : FightTest("rich", R"({"Won": 9})") {}

  void AwaitMusic(const std::string& piece) {
    Await(piece, [&] {
      return std::ranges::any_of(World::FindAll<AudioSource>(), [&](const Ref<AudioSource>& source) {
        return source->Playing() && source->Clip() && source->Clip()->Name() == piece;
      });
    });
  }
};

TEST_F(SettingTest, ABattleHasItsChaptersPlaceAndMusicAndItsOwnVista) {
  EnterBattle("battle_2_2");
  EXPECT_EQ(App().CurrentSceneID(), "ArenaLocks");
  EXPECT_EQ(World::FindFirst<EncounterNodes>()->SelectedLayout()->Name(), "Left");
  AwaitMusic("music_locks");
  Win();
  AwaitMusic("music_victory");

  EnterBattle("battle_1_2");
  EXPECT_EQ(World::FindFirst<EncounterNodes>()->SelectedLayout()->Name(), "Right");
  AwaitMusic("music_terrace");
  Lose();
  AwaitMusic("music_defeat");
}

}  // namespace
