#include "game/assets/AssetManager.h"

#include <zlib.h>

#include <fstream>

#include "engine/content/Resources.h"
#include "engine/objects/Layout.h"
#include "tests/game/assets/AssetFixture.h"

namespace {

// As part of a template, it is notified when the template is loaded or unloaded.
class Told : public Component {
 public:
  static void Describe(Type<Told>& type) {
    type.Base<Component>();
    type.Operation("OnAssetLoaded", &Told::OnAssetLoaded);
    type.Operation("OnAssetUnloaded", &Told::OnAssetUnloaded);
  }
  void OnAssetLoaded() { said += "loaded "; }
  void OnAssetUnloaded() { said += "unloaded "; }
  static inline std::string said;
};
const Json::Registered<Told> registered;

class AssetManagerTest : public AssetFixture {
 protected:
  AssetManagerTest() {
    Told::said.clear();
    AddBundle("steel", {{"Heroes/Steel.txt", "grey"}});
    AddBundle(
        "varn",
        {{"Heroes/Varn.layout.json",
          R"({"name": "Varn", "components": [{"class": "Told"}], "children": [{"use": "Heroes/Sword"}]})"},
         {"Heroes/Sword.layout.json", R"({"name": "Sword"})"},
         {"Heroes/Story.txt", "Once"}},
        {"steel"});
  }

  template <class T>
  AssetHandle<T> Load(const std::string& name) {
    return assets.LoadAssetAsync<T>(name, [this, name](AssetHandle<T> handle) {
      answers.push_back(name + (handle.IsLoaded() ? " loaded" : " not loaded"));
    });
  }
  std::vector<std::string> answers;
};

TEST_F(AssetManagerTest, LoadsEachBundleOnceWithWhatItNeeds) {
  SetupAssets();
  AssetHandle<Template> varn = Load<Template>("Varn");
  AssetHandle<Template> again = Load<Template>("Varn");
  AssetHandle<TextAsset> story = Load<TextAsset>("Story");
  const AssetHandle<TextAsset> wrongType = Load<TextAsset>("Varn");
  EXPECT_TRUE(answers.empty());
  Until([&] { return answers.size() == 4; });
  ASSERT_TRUE(varn.IsLoaded() && again.IsLoaded());
  EXPECT_TRUE(varn.Asset()->Root().FindChild("Sword"));
  EXPECT_EQ(story.Asset()->Text(), "Once");
  EXPECT_FALSE(wrongType.IsLoaded());
  EXPECT_EQ(server.Paths(), (std::vector<std::string>{"/steel", "/varn"})) << "dependencies first, each once";
  EXPECT_EQ(Told::said, "loaded ");

  const Ref<Template> loaded = varn.Asset();
  AssetHandle<Template> kept = varn.Clone();
  varn.Release();
  again = {};
  story.Release();
  Step();
  EXPECT_TRUE(kept.IsLoaded() && !varn.IsLoaded());
  kept.Release();
  IAssetHandle(wrongType).Release();
  Frames(1);
  Step();
  Step();
  EXPECT_EQ(Told::said, "loaded unloaded ");
  EXPECT_FALSE(loaded) << "the bundle and all that came from it are gone";

  Load<Template>("Varn");
  Until([&] { return answers.size() == 5; });
  EXPECT_EQ(answers.back(), "Varn loaded");
  EXPECT_EQ(server.Paths().size(), 2u) << "the device has kept them";
}

TEST_F(AssetManagerTest, ACloneOfALoadingAssetHoldsWhatThatNeeds) {
  SetupAssets();
  Ref<TextAsset> steel;
  assets.LoadAssetAsync<TextAsset>("Steel", [&](AssetHandle<TextAsset> handle) { steel = handle.Asset(); });
  AssetHandle<Template> varn = Load<Template>("Varn");
  const AssetHandle<Template> clone = varn.Clone();
  varn.Release();
  Until([&] { return clone.IsLoaded(); });
  for (int32_t frames = 0; frames < 3; ++frames) Step();
  EXPECT_TRUE(steel);
}

TEST_F(AssetManagerTest, UnknownNamesAnswerAtOnce) {
  EXPECT_FALSE(Load<TextAsset>("Story").IsLoaded()) << "not set up yet";
  SetupAssets();
  Load<TextAsset>("Nobody");
  Load<TextAsset>("");
  EXPECT_EQ(answers, (std::vector<std::string>{"Story not loaded", "Nobody not loaded", " not loaded"}));
  std::vector<std::string> downloaded;
  assets.DownloadAsset("nothing", [&](const std::string& bundle) { downloaded.push_back(bundle); });
  EXPECT_EQ(downloaded, std::vector<std::string>{"nothing"});
  EXPECT_TRUE(std::isnan(assets.GetDownloadProgress().fraction));
}

TEST_F(AssetManagerTest, WhatIsReleasedWhileItLoadsLeavesNothingBehind) {
  SetupAssets();
  AssetHandle<TextAsset> story = Load<TextAsset>("Story");
  assets.AddAssetDownloadCallback([&](const std::string& name) {
    if (name == "Story") story.Release();
  });
  Until([&] { return !answers.empty(); });
  EXPECT_EQ(answers.back(), "Story not loaded");
  Step();
  Step();
  EXPECT_FALSE(Resources::Load<TextAsset>("Heroes/Story")) << "its bundle is closed";
}

TEST_F(AssetManagerTest, ADownloadKeepsTheBundleAndHarmsNoUserOfIt) {
  SetupAssets();
  int ended = 0;
  const auto count = [&](const std::string&) { ++ended; };
  assets.DownloadAsset("steel", count);
  Until([&] { return ended == 1; });
  AssetHandle<TextAsset> steel = Load<TextAsset>("Steel");
  Until([&] { return !answers.empty(); });
  assets.DownloadAsset("steel", count);
  Until([&] { return ended == 2; });
  for (int i = 0; i < 5; ++i) Step();
  EXPECT_TRUE(steel.IsLoaded());
  EXPECT_EQ(server.Paths().size(), 1u);
  EXPECT_TRUE(assets.LoadAssetSync<TextAsset>("Steel").IsLoaded());
  EXPECT_FALSE(assets.LoadAssetSync<TextAsset>("Story").IsLoaded());
}

// The sizes in the index are absurd, but their sum matches the length of the file.
std::string BundleWithSizesThatLie() {
  const std::string index = R"([["a",9000000000000000000,0],["b",-9000000000000000000,0]])";
  const uint32_t head[] = {
      static_cast<uint32_t>(index.size()),
      static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(index.data()), index.size()))};
  return "OBUN" + std::string(reinterpret_cast<const char*>(head), sizeof head) + index;
}

TEST_F(AssetManagerTest, FailuresAreToldAndTheNextTryWorks) {
  SetupAssets();
  const LocalServer::Reply good = served.at("/steel");
  LocalServer::Reply cut = good, wrong = good, other = good;
  cut.cutAfter = 50;
  wrong.body[wrong.body.size() - 2] ^= 1;
  other.body = Bundle::Pack({{"Heroes/Steel.txt", "a later version"}});
  for (const LocalServer::Reply& bad : std::vector<LocalServer::Reply>{
           cut, wrong, other, {.body = BundleWithSizesThatLie()}, {.status = 500}}) {
    {
      const std::lock_guard guard(lock);
      served["/steel"] = bad;
    }
    std::string error;
    assets.LoadAssetAsync<TextAsset>("Steel", [&](AssetHandle<TextAsset> handle) {
      EXPECT_FALSE(handle.IsLoaded());
      error = handle.Error();
    });
    Until([&] { return !error.empty(); });
    EXPECT_EQ(panics.back(), error);
    Step();
  }
  {
    const std::lock_guard guard(lock);
    served["/steel"] = good;
  }
  Load<TextAsset>("Steel");
  Until([&] { return !answers.empty(); });
  EXPECT_EQ(answers.back(), "Steel loaded");
  EXPECT_EQ(panics.size(), 5u);
}

TEST_F(AssetManagerTest, OneMoreDownloadRunsThanTheLimitSays) {
  for (const char* name : {"One", "Two", "Three"})
    AddBundle(name, {{std::string("Heroes/") + name + ".txt", std::string(1000, 'x')}});
  SetupAssets(1);
  Load<TextAsset>("Steel");
  Until([&] { return !answers.empty(); });
  silent = true;
  std::vector<std::string> begun;
  assets.AddAssetDownloadCallback([&](const std::string& name) { begun.push_back(name); });
  for (const char* name : {"One", "Two", "Three", "Steel"}) Load<TextAsset>(name);
  for (int i = 0; i < 5; ++i) Step();
  EXPECT_EQ(begun, (std::vector<std::string>{"One", "Two"}));
  EXPECT_EQ(answers.size(), 2u) << "what is on the device does not wait";
  EXPECT_TRUE(assets.Downloading());
  EXPECT_GE(assets.GetDownloadProgress().totalBytes, 3000) << "the one that waits counts too";

  silent = false;
  float progress = 0;
  Until([&] {
    const float now = assets.GetDownloadProgress().fraction;
    EXPECT_GE(now, progress);
    progress = now;
    return answers.size() == 5;
  });
  EXPECT_EQ(progress, 1);
  EXPECT_EQ(server.Paths().size(), 4u);
}

TEST_F(AssetManagerTest, AStandingDownloadIsReportedAndGivenUp) {
  silent = true;
  SetupAssets();
  int second = 0;
  std::vector<int> reportedAt;
  assets.AddAssetPoorConnectionCallback([&](const std::string& path, const std::string&) {
    EXPECT_EQ(path, "steel");
    reportedAt.push_back(second);
  });
  std::string error;
  assets.AddAssetDownloadedCallback(
      [&](const std::string&, const std::string&, const std::string& its) { error = its; });
  Load<TextAsset>("Steel");
  Step(0);
  while (answers.empty() && ++second < 200) Step(1.001f);
  EXPECT_EQ(reportedAt, (std::vector{30, 60, 90, 120, 150}));
  EXPECT_EQ(answers, std::vector<std::string>{"Steel not loaded"});
  EXPECT_EQ(panics, std::vector{error}) << "and nobody takes it for a success";
  EXPECT_FALSE(assets.Downloading());
}

TEST_F(AssetManagerTest, AStandingRequestIsAborted) {
  silent = true;
  RemoteAssetLoader loader;
  int reports = 0;
  loader.assetPoorConnectionCallbacks.Add([&](const std::string&, const std::string&) { ++reports; });
  const auto request = std::make_shared<WebRequest>(server.Address() + "/steel");
  const RoutineHandle watch = runner.Start(loader.DownloadWithTimeout("steel", request, 10, 2));
  Frames(2, 11);
  EXPECT_EQ(reports, 2);
  EXPECT_FALSE(request->Done());
  Frames(2, 11);
  EXPECT_TRUE(request->Failed());
  EXPECT_FALSE(watch.Running());
  EXPECT_EQ(reports, 2);
}

TEST_F(AssetManagerTest, WhatShipsInThePackageIsNotDownloaded) {
  const std::string package = Resources::Package();
  Resources::SetPackage(folder.Path() + "/the package");
  WriteFile(Resources::Package() + "/StreamingAssets/PredeliveredBundles/steel", served.at("/steel").body);
  WriteFile(Resources::Package() + "/Resources/Texts/Motto.txt", "Onward");
  for (const char* name : {"Motto", "Missing"})
    entries.SetItem(name, Json::Value::Object({{"b", "none"}, {"p", "Resources/Texts"}, {"l", true}}));
  manifest.UseBundleHash = true;
  SetupAssets();
  assets.SetAllowLocalBundles(true);
  assets.AddAssetDownloadCallback([](const std::string& name) { ADD_FAILURE() << name; });

  EXPECT_EQ(assets.LoadAssetSync<TextAsset>("Motto", true).Asset()->Text(), "Onward");
  for (const char* name : {"Steel", "Motto", "Missing"}) Load<TextAsset>(name);
  Until([&] { return answers.size() == 3; });
  std::ranges::sort(answers);
  EXPECT_EQ(answers, (std::vector<std::string>{"Missing not loaded", "Motto loaded", "Steel loaded"}));
  EXPECT_TRUE(server.Paths().empty() && panics.empty());
  Resources::SetPackage(package);
}

TEST_F(AssetManagerTest, ACallbackThatThrowsLosesNobodyElsesLoad) {
  SetupAssets();
  const AssetHandle<TextAsset> steel = Load<TextAsset>("Steel");
  Until([&] { return steel.IsLoaded(); });
  assets.LoadAssetAsync<TextAsset>("Steel", [](AssetHandle<TextAsset>) { throw std::runtime_error("no"); });
  Load<TextAsset>("Steel");
  EXPECT_THROW(Step(), std::runtime_error);
  Step();
  EXPECT_EQ(answers.size(), 2u);
}

TEST_F(AssetManagerTest, AListenerThatThrowsHoldsNoLoadUp) {
  SetupAssets();
  assets.AddAssetDownloadCallback([](const std::string&) { throw std::runtime_error("no"); });
  const AssetHandle<Template> varn = Load<Template>("Varn");
  Until([&] { return !answers.empty(); });
  EXPECT_TRUE(varn.IsLoaded());
  EXPECT_FALSE(assets.Downloading());
  EXPECT_EQ(std::exchange(problems, {}).size(), 2u);
}

TEST_F(AssetManagerTest, ASpoiledPartOfAStoredBundleIsFetchedAgain) {
  const auto spoilTheSword = [] {
    for (const std::string& name : Folder(Device::CacheFolder()).Names()) {
      const std::string path = Device::CacheFolder() + "/" + name;
      const size_t at = ReadFile(path).value().find(R"("Sword"})");
      if (at != std::string::npos) std::fstream(path).seekp(static_cast<std::streamoff>(at)).put('?');
    }
  };
  const auto loadsWhole = [&] {
    const size_t before = answers.size();
    const AssetHandle<Template> varn = Load<Template>("Varn");
    Until([&] { return answers.size() > before; });
    return varn.IsLoaded() && varn.Asset()->Root().FindChild("Sword");
  };
  SetupAssets();
  EXPECT_TRUE(loadsWhole());
  Step();
  spoilTheSword();
  EXPECT_TRUE(loadsWhole()) << "it is found before anybody uses it";
  EXPECT_TRUE(panics.empty());

  Step();
  const AssetHandle<TextAsset> story = Load<TextAsset>("Story");
  Until([&] { return story.IsLoaded(); });
  spoilTheSword();
  EXPECT_FALSE(loadsWhole()) << "spoiled while the bundle is open";
  EXPECT_EQ(panics.size(), 1u);
  EXPECT_TRUE(loadsWhole()) << "although the story holds the spoiled one";
  EXPECT_EQ(story.Asset()->Text(), "Once");
  problems.clear();
}

TEST_F(AssetManagerTest, ALoadThatAPurgeFindsWaitingEndsWithAnError) {
  SetupAssets();
  const AssetHandle<Template> varn = Load<Template>("Varn");
  assets.PurgeCache();
  Until([&] { return !answers.empty(); });
  EXPECT_EQ(varn.Error(), "The load of Varn was cancelled");
  EXPECT_TRUE(server.Paths().empty() && panics.empty());
}

TEST_F(AssetManagerTest, APurgeOrANewAddressEndsWhatIsUnderWay) {
  silent = true;
  SetupAssets();
  const AssetHandle<TextAsset> steel = Load<TextAsset>("Steel");
  Until([&] { return assets.Downloading(); });
  assets.SetBaseAssetURL(server.Address());
  EXPECT_TRUE(assets.Downloading());
  assets.SetBaseAssetURL(server.Address() + "/");
  EXPECT_FALSE(assets.Downloading());
  Until([&] { return !answers.empty(); });
  EXPECT_FALSE(steel.IsLoaded());
  EXPECT_TRUE(panics.empty());

  Load<TextAsset>("Steel");
  Until([&] { return assets.Downloading(); });
  assets.Teardown();
  Frames(3);
  EXPECT_EQ(answers.size(), 1u);
  silent = false;
  SetupAssets();
  Load<TextAsset>("Steel");
  Until([&] { return answers.size() == 2; });
  EXPECT_EQ(answers.back(), "Steel loaded");
}

}  // namespace
