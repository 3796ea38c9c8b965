#include "engine/drawing/Renderer.h"
#include "game/assets/AssetManager.h"
#include "game/assets/audio/SoundManager.h"
#include "game/render/MaterialOverride.h"
#include "game/render/MaterialOverrideLink.h"
#include "game/render/StatusEffectMaterialOverride.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXBase.h"
#include "tests/game/render/Fixtures.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

Ref<Material> MaterialOf(const Object& figure) {
  return figure.GetInTree<SkinnedRenderer>()->UsedMaterials().at(0);
}

using MaterialOverrideTest = SceneTest;

TEST_F(MaterialOverrideTest, RulesPickByTheFirstNamesAndChangeOnlyTheFiguresOwnCopies) {
  const auto rule = [](const std::string& how, const std::string& name,
                       const std::string& overrides = "true") {
    return R"({"overrideSearch": ")" + how + R"(", "overrideMaterialName": ")" + name +
           R"(", "overrideMaterial": "Materials/Rival",
               "overrideProperties": [{"propertyId": "_Gray", "overrideProperty": )" +
           overrides + "}]}";
  };
  const std::string replace =
      R"({"overrideSearch": "Always", "overrideFunction": "Replace", "overrideMaterial": "Materials/Statue"})";
  const std::pair<std::string, float> cases[] = {{rule("Exact", "FIGURE"), 0.3f},
                                                 {rule("Exact", "Figur"), 0},
                                                 {rule("Contains", "IGU"), 0.3f},
                                                 {rule("StartsWith", "ure"), 0},
                                                 {rule("EndsWith", "URE"), 0.3f},
                                                 {rule("Always", "", "false"), 0},
                                                 {replace + "," + rule("Exact", "Figure"), 0.3f},
                                                 {replace, 1},
                                                 {R"({"overrideSearch": "Always"})", 0}};
  for (const auto& [rules, gray] : cases) {
    const Ref<Object> figure = Layout::Show("Figures/ashka");
    ShowLayout(R"({"components": [{"class": "MaterialOverride", "overrides": [)" + rules + "]}]}")
        ->Get<MaterialOverride>()
        ->ApplyOverrides(*figure);
    EXPECT_EQ(MaterialOf(*figure)->Float("_Gray"), gray) << rules;
  }
}

using FigureLooksTest = PlayerUITest;

TEST_F(FigureLooksTest, ARivalGetsItsLookAndItsEmbersOnceAndKeepsThemThroughAStatusEffect) {
  const Ref<Object> figure = Layout::Show("Figures/ashka");
  figure->Add<CharacterAnimationController>();
  const Ref<MaterialOverrideLink> link = figure->Get<MaterialOverrideLink>();
  link->SetupMaterialOverrides(App().GetAssetManager(), false);
  link->SetupMaterialOverrides(App().GetAssetManager(), true);
  ASSERT_TRUE(Until([&] { return figure->GetInTree<VFXBase>() != nullptr; }));
  link->SetupVFX();
  Wait(0.5f);
  ASSERT_EQ(figure->GetAllInTree<VFXBase>().size(), 1);
  EXPECT_EQ(figure->GetInTree<VFXBase>()->Owner().Parent()->Name(), "Base_Hips");

  auto& status = figure->Add<StatusEffectMaterialOverride>();
  status.overrideMaterial = MaterialOf(*Layout::Show("Figures/pell"));
  status.overrideLayer = Layers::Mask(Layers::Outline);
  status.SetOverrideEnabled(true);
  status.SetOverrideEnabled(true);
  EXPECT_EQ(MaterialOf(*figure)->Float("_Gray"), 0);
  EXPECT_EQ(figure->FindChild("Body")->Layer(), Layers::Outline);
  status.SetOverrideEnabled(false);
  EXPECT_EQ(MaterialOf(*figure)->Float("_Gray"), 0.3f);
  EXPECT_EQ(figure->FindChild("Body")->Layer(), Layers::Default);
}

TEST_F(FigureLooksTest, ALoopingSoundEndsWithItsEffectAlsoIfItWasStillOnItsWay) {
  const auto start = [] {
    const Ref<Object> effect = ShowLayout(R"({"components": [{"class": "VFXBase", "type": "GroundEnd"},
        {"class": "SFXBase", "clipAssetName": "sound_glide", "looping": true, "stopOnEnd": true}]})");
    effect->Get<VFXBase>()->StartEffect();
    return effect;
  };
  const auto playing = [] { return App().GetSoundManager().GetNumChannelsSoundPlayingOn("sound_glide"); };
  Object::Destroy(start());
  const Ref<Object> second = start();
  ASSERT_TRUE(Until([&] { return playing() > 0; }));
  Wait(0.5f);
  EXPECT_EQ(playing(), 1);
  Object::Destroy(second);
  EXPECT_EQ(playing(), 0);
}

}  // namespace
