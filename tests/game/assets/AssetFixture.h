#pragma once

#include <mutex>

#include "engine/content/Bundle.h"
#include "engine/device/Device.h"
#include "engine/web/WebRequest.h"
#include "game/assets/AssetManager.h"
#include "json/Compiler.h"
#include "tests/engine/Fixtures.h"
#include "tests/engine/LocalServer.h"

// A file server with a few bundles, and an asset manager whose manifest lists them.
class AssetFixture : public WorldTest {
 protected:
  struct Runner : Component {
    static void Describe(Type<Runner>& type) { type.Base<Component>(); }
  };

  AssetFixture() : runner(Object::Create("runner")->Add<Runner>()) {
    Device::SetFolders(folder.Path() + "/data", folder.Path() + "/cache");
  }
  ~AssetFixture() override {
    silent = false;
    assets.Teardown();
    Device::SetFolders("", "");
  }

  // Each file becomes an asset. The first one is the bundle's main asset.
  void AddBundle(const std::string& name, const std::vector<std::pair<std::string, std::string>>& files,
                 std::vector<std::string> dependencies = {}) {
    const std::string bytes = Bundle::Pack({files.begin(), files.end()});
    const std::string path = folder.Path() + "/built";
    WriteFile(path, bytes);
    const int64_t crc = Bundle::Open(path)->Crc();
    const auto nameOf = [](const std::string& file) {
      const std::string base = file.substr(file.rfind('/') + 1);
      return base.substr(0, base.find('.'));
    };
    const Json::Value depends = Json::Value::Array();
    for (const std::string& dependency : dependencies) depends.Append(dependency);
    bundles.SetItem(name, Json::Value::Object({{"crc", crc},
                                               {"mainAsset", nameOf(files.front().first)},
                                               {"bytes", static_cast<int64_t>(bytes.size())},
                                               {"hash", "hash-of-" + name},
                                               {"dependencies", depends}}));
    for (const auto& [file, content] : files) {
      entries.SetItem(
          nameOf(file),
          Json::Value::Object(
              {{"v", std::abs(static_cast<int32_t>(crc))}, {"c", crc}, {"b", name}, {"p", "Heroes"}}));
    }
    served["/" + name] = {.body = bytes};
  }

  void SetupAssets(int32_t limit = 1) {
    manifest.LoadFromBytes(
        Json::Compiler::Compile(Json::Value::Object({{"bundles", bundles}, {"assets", entries}})));
    assets.Setup(manifest, runner, server.Address(), true, limit, nullptr,
                 [this](const std::string& error) { panics.push_back(error); });
  }

  void Step(float seconds = 0.01f) {
    if (WebRequest::AnyUnderWay()) WebRequest::Await(0.01f);
    assets.Update();
    Frames(1, seconds);
  }
  template <class F>
  void Until(F&& done) {
    for (int i = 0; i < 5000 && !done(); ++i) Step();
    ASSERT_TRUE(done());
  }

  TemporaryFolder folder;
  Runner& runner;
  Json::Value bundles = Json::Value::Object(), entries = Json::Value::Object();
  std::mutex lock;
  std::map<std::string, LocalServer::Reply> served;
  std::atomic<bool> silent = false;  // if true, requests wait
  LocalServer server{[this](const LocalServer::Request& request) {
    while (silent) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    const std::lock_guard guard(lock);
    const auto reply = served.find(request.path);
    return reply == served.end() ? LocalServer::Reply{.status = 404} : reply->second;
  }};
  AssetManifest manifest;
  AssetManager assets;
  std::vector<std::string> panics;
};
