#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "engine/objects/Layout.h"
#include "engine/web/WebRequest.h"
#include "game/assets/AssetManager.h"
#include "json/Compiler.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"
#include "tests/engine/LocalServer.h"

namespace {

namespace fs = std::filesystem;

// Packs content with the real tool, and downloads it like a player's device.
class DeliveryTest : public WorldTest {
 protected:
  struct Runner : Component {
    static void Describe(Type<Runner>& type) { type.Base<Component>(); }
  };

  DeliveryTest() : runner(Object::Create("runner")->Add<Runner>()) {
    Device::SetFolders(folder.Path() + "/device", folder.Path() + "/device");
    Write("assets/Heroes/Varn/Varn.layout.json", R"({"name": "Varn", "children": [{"use": "Metal/Sword"}]})");
    Write("assets/Heroes/Varn/Aria.txt", "la la");
    Write("assets/Metal/Sword.layout.json", R"({"name": "Sword"})");
    for (const std::string file : {"figures/ashka.json", "acts/spear.json", "acts/pole.json",
                                   "acts/anybody.json", "resources/Figures/Hero.animator.json"}) {
      Write(file, ReadFile("content/" + file).value());
    }
    Write("data/ProtoDB.json", R"({"Hero": {"varn": {"Power": 7}}})");
    Write("data/Costs.json", R"({"level": 5})");
    Write("data/texts/Text_English.json", "{}");
  }
  ~DeliveryTest() override { Device::SetFolders("", ""); }

  void Write(const std::string& file, const std::string& text) const {
    WriteFile(folder.Path() + "/content/" + file, text);
  }
  bool Pack() const {
    const std::string tool = fs::read_symlink("/proc/self/exe").parent_path() / "pack";
    const std::string command =
        tool + " " + folder.Path() + "/content " + folder.Path() + "/package > /dev/null 2>&1";
    return std::system(command.c_str()) == 0;
  }
  std::string Delivered(const std::string& file) const {
    return ReadFile(folder.Path() + "/package/Delivery/" + file).value_or("");
  }

  // A start of the game, with the manifest of that moment and an asset manager that uses it.
  struct Start {
    AssetManifest manifest;
    AssetManager assets;
    ~Start() { assets.Teardown(); }
  };
  std::unique_ptr<Start> Begin(const std::string& kind, const std::string& bundles,
                               const std::string& manifests, const std::string& target) {
    auto start = std::make_unique<Start>();
    const std::string versionName = kind == "Data" ? "DataVersion" : "AssetVersion";
    const std::string version = Json::Parser::Parse(Delivered(
        kind == "Data" ? "data.version.json" : "asset.version.json"))[versionName]
                                    .Text();
    start->manifest.UseBundleHash = !bundles.starts_with("22/");
    start->manifest.LoadFromBytes(
        Delivered(manifests + "/" + kind + ".manifest." + version + "." + target + ".bin"));
    start->assets.Setup(start->manifest, runner, server.Address() + "/" + bundles, true, 1);
    return start;
  }
  std::unique_ptr<Start> BeginAssets() {
    return Begin("Assets", "Assets/VersionedBundles/22", "Assets/AndroidASTC6x6Full/22",
                 "AndroidASTC6x6Full");
  }

  template <class T>
  AssetHandle<T> Load(Start& start, const std::string& name) {
    bool done = false;
    const AssetHandle<T> handle =
        start.assets.LoadAssetAsync<T>(name, [&](const AssetHandle<T>&) { done = true; });
    for (int i = 0; i < 1000 && !done; ++i) {
      if (WebRequest::AnyUnderWay()) WebRequest::Await(0.01f);
      start.assets.Update();
      Frames(1, 0.01f);
    }
    EXPECT_TRUE(done);
    return handle;
  }

  const TemporaryFolder folder;
  Runner& runner;
  LocalServer server{[this](const LocalServer::Request& request) {
    std::string bytes = Delivered(request.path.substr(1));
    return bytes.empty() ? LocalServer::Reply{.status = 404} : LocalServer::Reply{.body = std::move(bytes)};
  }};
};

TEST_F(DeliveryTest, ABundleNeedsThoseWhoseTemplatesItNames) {
  Write("assets/Duel/Duel.layout.json", R"({"components": [{"class": "A", "b": "template:Metal/Sword:C"}]})");
  ASSERT_TRUE(Pack());
  EXPECT_TRUE(Delivered("22/AndroidASTC6x6Full/duel.manifest").ends_with("Dependencies:\n- metal\n"));
}

TEST_F(DeliveryTest, WhatIsAuthoredArrivesAndAWarmStartDownloadsNothing) {
  ASSERT_TRUE(Pack());
  for (int i = 0; i < 2; ++i) {
    const std::unique_ptr<Start> assets = BeginAssets();
    const AssetHandle<Template> varn = Load<Template>(*assets, "Varn");
    ASSERT_TRUE(varn.IsLoaded());
    EXPECT_TRUE(varn.Asset()->Root().FindChild("Sword"));
    const AssetHandle<Template> figure = Load<Template>(*assets, "ashka");
    ASSERT_TRUE(figure.IsLoaded());
    EXPECT_TRUE(figure.Asset()->Root().FindChild("Body"));
    const AssetHandle<Template> legend = Load<Template>(*assets, "ashka_legend");
    ASSERT_TRUE(legend.IsLoaded());
    EXPECT_TRUE(legend.Asset()->Root().FindChild("rankMask"));

    const std::unique_ptr<Start> data = Begin("Data", "Data/GameData/22", "Data/Manifest/22", "Android");
    const AssetHandle<TextAsset> records = Load<TextAsset>(*data, "ProtoDB");
    ASSERT_TRUE(records.IsLoaded());
    EXPECT_EQ(Json::Compiler::Parse(records.Asset()->Text())["Hero"]["varn"]["Power"].AsInt(), 7);
    EXPECT_EQ(Json::Parser::Parse(Load<TextAsset>(*data, "Costs").Asset()->Text())["level"].AsInt(), 5);
    EXPECT_EQ(server.Paths().size(), 4u);
  }
}

TEST_F(DeliveryTest, ADevelopersGameFindsTheBundlesByName) {
  ASSERT_TRUE(Pack());
  EXPECT_TRUE(Load<Template>(*Begin("Assets", "22/AndroidASTC6x6Full", "22", "AndroidASTC6x6Full"), "Sword")
                  .Error()
                  .empty());
  EXPECT_TRUE(
      Load<TextAsset>(*Begin("Data", "22/GameData/Android", "22", "Android"), "Costs").Error().empty());
  EXPECT_EQ(server.Paths(),
            (std::vector<std::string>{"/22/AndroidASTC6x6Full/metal", "/22/GameData/Android/data"}));
}

TEST_F(DeliveryTest, OnlyWhatChangedIsMadeAndDownloadedAgain) {
  ASSERT_TRUE(Pack());
  const std::unique_ptr<Start> before = BeginAssets();
  EXPECT_TRUE(Load<Template>(*before, "Sword").IsLoaded());
  const auto made = fs::last_write_time(folder.Path() + "/package/Delivery/22/AndroidASTC6x6Full/metal");

  Write("assets/Heroes/Varn/Aria.txt", "la la la");
  ASSERT_TRUE(Pack());
  EXPECT_EQ(fs::last_write_time(folder.Path() + "/package/Delivery/22/AndroidASTC6x6Full/metal"), made);
  EXPECT_FALSE(Load<TextAsset>(*before, "Aria").IsLoaded()) << "that version is no longer there";
  const std::unique_ptr<Start> after = BeginAssets();
  EXPECT_EQ(Load<TextAsset>(*after, "Aria").Asset()->Text(), "la la la");
  EXPECT_EQ(server.Paths().size(), 3u);
}

TEST_F(DeliveryTest, WhatCannotBeDeliveredIsAProblemOfTheBuild) {
  ASSERT_TRUE(Pack());
  const std::pair<const char*, const char*> mistakes[] = {
      {"assets/Metal/Circle.layout.json", R"({"use": "Heroes/Varn/Varn"})"},
      {"assets/Metal/Varn.txt", "a second Varn"},
      {"data/Broken.json", "{"},
  };
  for (const auto& [file, text] : mistakes) {
    Write(file, text);
    EXPECT_FALSE(Pack()) << file;
    fs::remove(folder.Path() + "/content/" + file);
    EXPECT_TRUE(Pack());
  }
}

}  // namespace
