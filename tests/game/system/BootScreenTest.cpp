#include "game/system/loading/BootScreenHub.h"

#include "game/assets/AssetManager.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "tests/game/app/BootFixture.h"

namespace {

TEST_F(ServedBootTest, TheBootScreenTellsWhatIsGoingOn) {
  std::vector<std::string> told;
  Scene::Load("StartScene");
  ASSERT_TRUE(Until([&] {
    const Ref<BootScreenHub> screen = World::FindFirst<BootScreenHub>();
    if (screen && (told.empty() || told.back() != screen->statusMessageLabel->Text()))
      told.push_back(screen->statusMessageLabel->Text());
    return !screen && !told.empty();
  }));
  EXPECT_EQ(told,
            std::vector<std::string>({"One moment...", "Reading the old books...",
                                      "Opening the gates of the Skyholm...", "Lighting the lanterns..."}));
}

TEST_F(ServedBootTest, ItsBarCreepsAfterADownloadAndBeginsAnewWithTheNext) {
  Boot();
  const auto hubHasItsThings = [] {
    const Ref<CharacterSpawner> people = World::FindFirst<CharacterSpawner>();
    return SkyholmUIController::GetActive() && !people->IsLoading() && !App().GetAssetManager().Downloading();
  };
  ASSERT_TRUE(Until(hubHasItsThings));
  const Ref<BootScreenHub> screen =
      App().GetUIManager().ReplaceLayer(UILayerEnums::DebugLayer, "boot")->Get<BootScreenHub>();
  Step(0.02f);
  EXPECT_EQ(screen->downloadBytesLabel->Text(), "");
  EXPECT_FALSE(screen->progressLabel->Owner().Active());

  for (const char* place : {"locks", "arena", "terraces"})
    App().GetAssetManager().DownloadAsset(std::string("loading_loading") + place);
  ASSERT_TRUE(Until([&] { return screen->progressBar->Value() > 0; }, 0.001f));
  const float before = screen->progressBar->Value();
  Step(0.1f);
  EXPECT_LE(screen->progressBar->Value(), before + 0.0301f);
  EXPECT_TRUE(screen->progressLabel->Owner().Active());
  EXPECT_TRUE(screen->downloadBytesLabel->Text().starts_with("0.0 of "))
      << screen->downloadBytesLabel->Text();

  Look("boot");

  EXPECT_TRUE(App().GetEventManager().TriggerEvent(BootScreenHub::ClearDownloadStateEventName));
  Step(0.02f);
  EXPECT_EQ(screen->progressLabel->Text(), "0%");
  EXPECT_EQ(screen->downloadBytesLabel->Text(), "");
}

}  // namespace
