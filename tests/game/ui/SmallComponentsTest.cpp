#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/WidgetBatch.h"
#include "engine/toolkit/TextureWidget.h"
#include "game/assets/AssetManager.h"
#include "game/assets/audio/SoundManager.h"
#include "game/ui/framework/PlayUISoundEventButton.h"
#include "game/ui/framework/UIParticleSorter.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/UITextureScroller.h"
#include "json/Parser.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

class SmallComponentsTest : public PlayerUITest {
 protected:
  static Ref<Object> Show(const std::string& layout) {
    return Object::Copy(*Layout::Read(Json::Parser::Parse(layout), "Test"), UI().GetOrCreateUIRootNode());
  }
};

TEST_F(SmallComponentsTest, ParticlesTakeTheirPlaceWhenTheirWidgetIsFirstDrawn) {
  const Ref<Object> screen = Show(R"({"layer": "UI", "components": ["Panel"], "children": [
      {"name": "Card", "active": false, "components": [{"class": "Sprite", "sprite": "white"}]},
      {"name": "Sparks", "components": [{"class": "ParticleSystem", "materials": ["Materials/Motes"]},
                                        {"class": "UIParticleSorter", "targetToSortOn": "Card:Sprite"}]}]})");
  const Ref<UIParticleSorter> sorter = screen->GetInTree<UIParticleSorter>();
  const Ref<ParticleSystem> sparks = screen->GetInTree<ParticleSystem>();
  const int32_t sharedQueue = sparks->SharedMaterials().at(0)->Queue();
  Wait(0.2f);
  EXPECT_TRUE(sorter->Enabled());
  sorter->targetToSortOn->Owner().SetActive(true);
  Wait(0.2f);
  EXPECT_FALSE(sorter->Enabled());
  EXPECT_EQ(sparks->UsedMaterials().at(0)->Queue(), sorter->targetToSortOn->Batch()->material.Queue() + 1);

  sorter->position = UIParticleSorter::Position::Behind;
  sorter->ForceParticleSort(3000);
  EXPECT_EQ(sparks->UsedMaterials().at(0)->Queue(), 2999);
  EXPECT_EQ(sparks->SharedMaterials().at(0)->Queue(), sharedQueue);
}

TEST_F(SmallComponentsTest, ATextureRunsRoundEitherWay) {
  const Ref<Object> band =
      Show(R"({"components": ["TextureWidget", {"class": "UITextureScroller", "X": 0.5, "Y": -0.1}]})");
  Frames(25);
  const Rect shown = band->Get<TextureWidget>()->TextureRect();
  EXPECT_NEAR(shown.x, 0.25f, 0.06f);
  EXPECT_NEAR(shown.y, 0.75f, 0.02f);
}

TEST_F(SmallComponentsTest, AButtonIsHeardForWhatItsTriggerNames) {
  const DataLoader load = App().GetDataManager().TextLoader();
  std::string clip;
  load("UISounds", [&](const DataFile& file) {
    clip = Json::Parser::Parse(file.asset->Text())["button.click"]["AssetName"].Text();
  });
  ASSERT_TRUE(Until([&] { return !clip.empty(); }));
  const auto isHeard = [&] { return App().GetSoundManager().GetNumChannelsSoundPlayingOn(clip) > 0; };

  const Ref<Object> button = Show(R"({"components": [{"class": "PlayUISoundEventButton", "trigger": 0}]})");
  bool done = false;
  App().GetUISoundManager().PlaySound("unknown", 0, [&] { done = true; });
  button->Send("OnClick");
  for (int32_t frame = 0; frame < 20 || WebRequest::AnyUnderWay(); ++frame) {
    Step(0.01f);
    ASSERT_FALSE(isHeard() || done);
  }
  button->Get<PlayUISoundEventButton>()->trigger =
      static_cast<int32_t>(PlayUISoundEventButton::EventTrigger::OnClick);
  button->Send("OnClick");
  EXPECT_TRUE(Until(isHeard, 0.005f));
}

}  // namespace
