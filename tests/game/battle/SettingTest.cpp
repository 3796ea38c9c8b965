// The place and the music of a battle.
#include "engine/drawing/Graphics.h"
#include "engine/sound/AudioSource.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/TacticalCameraNode.h"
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

  EnterBattle("battle_1_6");
  EXPECT_EQ(App().CurrentSceneID(), "ArenaSquare") << "some battles of a chapter have a place of their own";
  EXPECT_EQ(World::FindFirst<EncounterNodes>()->SelectedLayout()->Name(), "Right");
  AwaitMusic("music_terrace");
  Lose();
  AwaitMusic("music_defeat");
}

// At 4:3, another camera stands farther back, so that the outermost characters are visible.
TEST_F(SettingTest, AWindowThatChangesItsShapeOnTheWayInShowsEverybody) {
  StartBattle("battle_1_2");
  const auto camera = [] { return World::FindFirst<CombatCamera>(); };
  Await("the flight to the battle", [&] {
    return camera() && camera()->Mode() == CombatCamera::Key::Tactical && World::FindFirst<EncounterNodes>();
  });
  Pass(0.3f);
  Graphics::SetSize(1024, 768);
  AwaitBattle();
  const Ref<TacticalCameraNode> place = World::FindFirst<EncounterNodes>()->SelectedLayout()->GetCameraNode();
  EXPECT_TRUE(Near(camera()->CurrentPose().position, place->Owner().Position()));
  EXPECT_EQ(camera()->CurrentFoV(), place->fov);
}

}  // namespace
