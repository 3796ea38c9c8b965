#include "engine/content/Bundle.h"
#include "engine/content/Resources.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/Layout.h"
#include "game/render/vfx/VFXBase.h"
#include "tests/engine/Fixtures.h"

namespace {

class BattleEffectsTest : public WorldTest {
 protected:
  BattleEffectsTest() {
    const std::string folder = Resources::Package() + "/Delivery/Assets/VersionedBundles/";
    for (const std::string& file : Folder(folder).Names()) _bundles.push_back(Bundle::Open(folder + file));
  }

 private:
  std::vector<std::unique_ptr<Bundle>> _bundles;
};

// Particles that live longer than their effect would disappear suddenly.
TEST_F(BattleEffectsTest, EachIsBriefFitsTheLowestQualityAndIsOverBeforeItIsTakenAway) {
  constexpr int32_t fewestParticles = 20;
  const std::vector<std::string> files = Folder("content/assets/Effects/Battle").Names();
  ASSERT_FALSE(files.empty());
  for (const std::string& file : files) {
    SCOPED_TRACE(file);
    Object& root = Resources::Load<Template>("Effects/Battle/" + file.substr(0, file.find('.')))->Root();
    const VFXBase& effect = *root.Get<VFXBase>();
    EXPECT_EQ(effect.isLooping, file.starts_with("fx_lasting_"));
    EXPECT_LE(effect.life, 1.5f);
    const float stays = effect.life * (effect.fadeOutWhenDead ? 2 : 1);
    for (const Ref<ParticleSystem>& system : root.GetAllInTree<ParticleSystem>(true)) {
      EXPECT_LE(system->burst, fewestParticles);
      const float lastBirth = system->delay + (system->rate > 0 && !system->loops ? system->duration : 0);
      EXPECT_TRUE(effect.isLooping || lastBirth + system->life.high <= stays + 0.001f)
          << system->Owner().Name();
    }
  }
  EXPECT_EQ(problems, std::vector<std::string>());
}

}  // namespace
