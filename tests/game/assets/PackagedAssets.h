#pragma once

#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/OptionsManager.h"
#include "json/Compiler.h"
#include "tests/game/data/Fixtures.h"

// An asset manager with all its assets in the package.
class PackagedAssetsTest : public DataTest {
 protected:
  struct Runner : Component {
    static void Describe(Type<Runner>& type) { type.Base<Component>(); }
  };

  PackagedAssetsTest() : runner(Object::Create("runner")->Add<Runner>()) {
    Preferences::DeleteAll();
    options.Setup();
    Resources::SetPackage(folder.Path());
  }
  ~PackagedAssetsTest() override { assets.Teardown(); }

  void Add(const std::string& name, const std::string& extension, const std::string& bytes) {
    WriteFile(folder.Path() + "/Resources/" + name + extension, bytes, 0644, false);
    entries.SetItem(name, Json::Value::Object({{"v", 1}, {"p", ""}, {"l", true}}));
  }
  // A WAV file of silence.
  void AddSound(const std::string& name, float seconds) {
    const auto number = [](uint32_t value, size_t bytes) {
      return std::string(reinterpret_cast<const char*>(&value), bytes);
    };
    constexpr uint32_t rate = 8000;
    const std::string data(static_cast<size_t>(seconds * rate) * 2, '\0');
    Add(name, ".wav",
        "RIFF" + number(uint32_t(36 + data.size()), 4) + "WAVEfmt " + number(16, 4) + number(1, 2) +
            number(1, 2) + number(rate, 4) + number(rate * 2, 4) + number(2, 2) + number(16, 2) + "data" +
            number(uint32_t(data.size()), 4) + data);
  }
  void SetupAssets() {
    manifest.LoadFromBytes(Json::Compiler::Compile(
        Json::Value::Object({{"bundles", Json::Value::Object()}, {"assets", entries}})));
    assets.Setup(manifest, runner, "", true, 1);
  }
  template <class Manager>
  void Update(Manager& manager, int frames = 1, float seconds = 0.1f) {
    for (int i = 0; i < frames; ++i) {
      World::Frame(seconds);
      assets.Update();
      manager.OnUpdate();
    }
  }

  TemporaryFolder folder;
  Runner& runner;
  Json::Value entries = Json::Value::Object();
  AssetManifest manifest;
  AssetManager assets;
  OptionsManager options;
};
