#include <set>

#include "engine/content/Resources.h"
#include "engine/device/Device.h"
#include "engine/objects/Layout.h"
#include "engine/web/BundleFetch.h"
#include "tests/engine/Fixtures.h"
#include "tests/engine/LocalServer.h"

namespace {

class BundleTest : public WorldTest {
 protected:
  BundleTest() { Device::SetFolders(folder.Path() + "/data", folder.Path() + "/cache"); }
  ~BundleTest() override { Device::SetFolders("", ""); }

  static void Finish(BundleFetch& fetch) {
    for (int i = 0; i < 1000 && !fetch.Done(); ++i) {
      WebRequest::Await(0.02f);
      Frames(1, 0.01f);
    }
    ASSERT_TRUE(fetch.Done());
  }

  TemporaryFolder folder;
  const std::string bytes = Bundle::Pack({
      {"Heroes/Varn/Varn.layout.json", R"({"name": "Varn", "children": [{"use": "Heroes/Varn/Sword"}]})"},
      {"Heroes/Varn/Sword.layout.json", R"({"name": "Sword"})"},
      {"Heroes/Varn/Story.txt", "Once"},
  });
};

TEST_F(BundleTest, AssetsLoadByNameAndFindEachOther) {
  WriteFile(folder.Path() + "/varn", bytes);
  std::unique_ptr<Bundle> bundle = Bundle::Open(folder.Path() + "/varn");
  ASSERT_TRUE(bundle);
  const Ref<Template> varn = As<Template>(bundle->Load("Varn"));
  ASSERT_TRUE(varn);
  EXPECT_TRUE(varn->Root().FindChild("Sword"));
  EXPECT_EQ(As<TextAsset>(bundle->Load("Story"))->Text(), "Once");
  EXPECT_FALSE(bundle->Load("Nobody"));
  EXPECT_TRUE(Resources::Load<Template>("Heroes/Varn/Sword")) << "open to all while it is loaded";
  bundle.reset();
  Frames(1);
  EXPECT_FALSE(varn);
  EXPECT_FALSE(Resources::Load<Template>("Heroes/Varn/Sword"));
  EXPECT_TRUE(problems.empty());
}

TEST_F(BundleTest, EveryPackageBringsItsOwnAssets) {
  const std::string before = Resources::Package();
  for (const std::string name : {"a", "b", "c", "d"}) {
    WriteFile(folder.Path() + "/" + name + "/Resources/Name.txt", name);
    Resources::SetPackage(folder.Path() + "/" + name);
    EXPECT_EQ(Resources::Load<TextAsset>("Name")->Text(), name);
  }
  Resources::SetPackage(before);
}

TEST_F(BundleTest, NothingButAWholeBundleIsTakenForOne) {
  const std::string path = folder.Path() + "/bundle";
  for (const size_t cut : {size_t{0}, size_t{3}, size_t{12}, size_t{60}, bytes.size() - 1}) {
    WriteFile(path, bytes.substr(0, cut));
    EXPECT_FALSE(Bundle::Open(path)) << cut;
  }
  WriteFile(path, bytes + "x");
  EXPECT_FALSE(Bundle::Open(path));
  for (size_t i = 0; i < bytes.size(); ++i) {
    std::string damaged = bytes;
    damaged[i] ^= 0x10;
    WriteFile(path, damaged, 0644, false);
    const std::unique_ptr<Bundle> bundle = Bundle::Open(path);
    ASSERT_FALSE(bundle && bundle->IsWhole()) << "byte " << i;
  }
}

TEST_F(BundleTest, AFetchedBundleIsFetchedOnce) {
  LocalServer server([&](const LocalServer::Request&) { return LocalServer::Reply{.body = bytes}; });
  const std::string url = server.Address() + "/a/varn";
  for (int i = 0; i < 2; ++i) {
    BundleFetch fetch(url, 7);
    Finish(fetch);
    EXPECT_EQ(fetch.Error(), "");
    EXPECT_TRUE(fetch.TakeBundle());
  }
  EXPECT_TRUE(BundleStore::Holds(url, 7));
  EXPECT_FALSE(BundleStore::Holds(url, 8));
  EXPECT_EQ(server.Paths().size(), 1u);

  WriteFile(Device::CacheFolder() + "/bundles/varn-7", "damaged since");
  BundleFetch again(url, 7);
  Finish(again);
  EXPECT_TRUE(again.TakeBundle());
  EXPECT_EQ(server.Paths().size(), 2u);

  BundleStore::SetExpiry(1000);
  EXPECT_TRUE(BundleStore::Holds(url, 7));
  BundleStore::SetExpiry(-1000);
  EXPECT_FALSE(BundleStore::Holds(url, 7));
}

TEST_F(BundleTest, ABadFetchSaysWhyAndLeavesNothing) {
  const std::string large = Bundle::Pack({{"Big.txt", std::string(100000, 'x')}});
  LocalServer server([&](const LocalServer::Request& request) {
    if (request.path == "/cut") return LocalServer::Reply{.body = large, .cutAfter = 50000};
    if (request.path == "/missing") return LocalServer::Reply{.status = 404, .body = "sorry"};
    if (request.path == "/wrong") return LocalServer::Reply{.body = large.substr(0, 90000)};
    return LocalServer::Reply{.body = large};
  });
  std::set<std::string> errors;
  for (const char* path : {"/cut", "/missing", "/wrong", "/other", "/full"}) {
    std::optional<FullDisk> full;
    if (std::string_view(path) == "/full") full.emplace(20000);
    BundleFetch fetch(server.Address() + path, 1, std::string_view(path) == "/other" ? 4711 : 0);
    Finish(fetch);
    errors.insert(fetch.Error());
    EXPECT_FALSE(fetch.TakeBundle());
    EXPECT_FALSE(BundleStore::Holds(server.Address() + path, 1));
  }
  EXPECT_EQ(errors.size(), 5u);
  EXPECT_FALSE(errors.contains(""));
  EXPECT_TRUE(Folder(Device::CacheFolder()).Names().empty());
}

}  // namespace
