#include <filesystem>

#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/content/FileSet.h"
#include "engine/device/Device.h"
#include "engine/device/Keychain.h"
#include "engine/device/Preferences.h"
#include "tests/engine/Fixtures.h"

namespace {

class StorageTest : public WorldTest {
 protected:
  StorageTest() { Device::SetFolders(folder.Path() + "/data", folder.Path() + "/cache"); }
  ~StorageTest() override { Device::SetFolders("", ""); }
  TemporaryFolder folder;
};

TEST_F(StorageTest, PreferencesComeBackAsTheyWere) {
  Preferences::SetInt("level", -7);
  Preferences::SetFloat("speed", 0.1f);
  Preferences::SetString("key\twith\ttabs", "two\nlines \\n");
  Preferences::SetString("gone", "soon");
  Preferences::Delete("gone");
  for (int i = 0; i < 1000; ++i) Preferences::SetInt("counter", i);

  for (int pass = 0; pass < 2; ++pass) {  // the first pass rewrites the journal
    Preferences::Reload();
    EXPECT_EQ(Preferences::GetInt("level"), -7);
    EXPECT_EQ(Preferences::GetFloat("speed"), 0.1f);
    EXPECT_EQ(Preferences::GetString("key\twith\ttabs"), "two\nlines \\n");
    EXPECT_EQ(Preferences::GetInt("counter"), 999);
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_EQ(Preferences::GetInt("speed", 5), 5) << "another kind reads as absent";
  }
  EXPECT_LT(std::filesystem::file_size(Device::DataFolder() + "/preferences"), 200u);
}

TEST_F(StorageTest, WhatWasWrittenSurvivesAKill) {
  const pid_t child = fork();
  if (child == 0) {
    Preferences::SetString("LastUser", "Ada");
    Keychain::Set("Current.UUID", "1234");
    kill(getpid(), SIGKILL);
  }
  int status;
  waitpid(child, &status, 0);
  ASSERT_TRUE(WIFSIGNALED(status));

  Preferences::Reload();
  Keychain::Reload();
  EXPECT_EQ(Preferences::GetString("LastUser"), "Ada");
  EXPECT_EQ(Keychain::Get("Current.UUID"), "1234");

  struct stat file;
  ASSERT_EQ(stat((Device::DataFolder() + "/keychain").c_str(), &file), 0);
  EXPECT_EQ(file.st_mode & 0777, 0600u);
}

TEST_F(StorageTest, AnInterruptedLastLineIsDroppedAndHarmsNoOther) {
  WriteFile(Device::DataFolder() + "/preferences", "int\ta\t1\nint\tb\t23");
  Preferences::Reload();
  EXPECT_FALSE(Preferences::Has("b"));
  Preferences::SetInt("c", 3);
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("a"), 1);
  EXPECT_EQ(Preferences::GetInt("c"), 3);
}

// For a while no file can grow, as on a full disk.
TEST_F(StorageTest, WhatFoundNoRoomIsStoredOnceThereIsSome) {
  Preferences::SetInt("a", 1);
  std::vector<LogKind> logged;
  const Log::Listener listener([&](const auto&, const auto&, LogKind kind) { logged.push_back(kind); });
  Log::Listen(listener);
  signal(SIGXFSZ, SIG_IGN);
  rlimit usual;
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit full{std::filesystem::file_size(Device::DataFolder() + "/preferences") + 3, usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  Preferences::SetString("result", "won");
  setrlimit(RLIMIT_FSIZE, &usual);
  signal(SIGXFSZ, SIG_DFL);
  Log::Unlisten(listener);
  EXPECT_EQ(logged, std::vector{LogKind::Warning}) << "an error would come up as a pop-up in the fight";
  Preferences::SetString("result", "won");
  Preferences::Save();
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("a"), 1);
  EXPECT_EQ(Preferences::GetString("result"), "won");
}

TEST_F(StorageTest, TheDeviceKeepsItsIdentifier) {
  const std::string identifier = Device::Identifier();
  EXPECT_EQ(identifier.size(), 36u);
  for (const char* damaged : {"/keychain", "/keychain.1", "/keychain"}) {
    WriteFile(Device::DataFolder() + damaged, "text\tDev");
    Keychain::Reload();
    EXPECT_EQ(Device::Identifier(), identifier) << "the other file still has it";
  }
}

TEST_F(StorageTest, AFileIsWrittenWholeOrNotAtAll) {
  const std::string path = Device::DataFolder() + "/file";
  ASSERT_TRUE(WriteFile(path, "old"));
  {
    const FullDisk full(1000);
    EXPECT_FALSE(WriteFile(path, std::string(5000, 'x')));
    EXPECT_TRUE(WriteFile(path + "2", "small"));
  }
  EXPECT_TRUE(problems.empty()) << "whoever writes sees the result, and tells the player";
  EXPECT_EQ(ReadFile(path), "old");
  EXPECT_EQ(Folder(Device::DataFolder()).Names(), (std::vector<std::string>{"file", "file2"}));
}

TEST(DeviceTest, SpeaksTheLanguageOfItsLocale) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"de_DE.UTF-8", "German", "DE"},       {"en_GB", "English", "GB"},
      {"zh_TW", "ChineseTraditional", "TW"}, {"zh_CN.UTF-8", "ChineseSimplified", "CN"},
      {"pt_BR@latin", "Portuguese", "BR"},   {"", "English", "US"},
  };
  for (const auto& [locale, language, country] : cases) {
    Device::SetLocale(locale);
    EXPECT_EQ(Device::Language(), language);
    EXPECT_EQ(Device::Country(), country);
  }
}

TEST(DeviceTest, OpensWebAddressesOnly) {
  Log::SetPrinted(false);
  std::vector<std::string> opened;
  Device::SetBrowser([&](const std::string& url) { opened.push_back(url); });
  for (const char* url : {"https://example.org/a?b=c", "HTTP://x", "file:///etc/passwd",
                          "javascript:alert(1)", "", "https", "--help", "https://x y", "market://details"}) {
    Device::OpenUrl(url);
  }
  Device::SetBrowser(nullptr);
  EXPECT_EQ(opened, (std::vector<std::string>{"https://example.org/a?b=c", "HTTP://x"}));
}

}  // namespace
