// Tests `play`, the script that starts the game.
#include <sys/file.h>
#include <unistd.h>

#include <csignal>
#include <fstream>
#include <future>
#include <regex>

#include "engine/content/FileSet.h"
#include "tests/engine/Fixtures.h"

namespace {

namespace fs = std::filesystem;

struct PlayTest : testing::Test {
  // Returns the output of the script, or of another program, for a player with an empty home folder.
  std::string Play(const std::string& options, const std::string& program = "/../../play") const {
    const std::string command =
        "XDG_DATA_HOME= HOME=" + home.Path() + " timeout 300 " + built + program + " " + options + " 2>&1";
    const std::unique_ptr<FILE, int (*)(FILE*)> script(popen(command.c_str(), "r"), &pclose);
    std::string said;
    for (int c; (c = std::fgetc(script.get())) != EOF;) said += static_cast<char>(c);
    return said;
  }

  // Waits for a process of this player whose command contains these words.
  pid_t Await(const std::string& words) const {
    for (int i = 0; i < 600; ++i, usleep(50'000)) {
      if (const pid_t process = Find(words)) return process;
    }
    ADD_FAILURE() << "there is no " << words;
    return 0;
  }

  pid_t Find(const std::string& words) const {
    for (const fs::directory_entry& process : fs::directory_iterator("/proc")) {
      std::ifstream file(process.path() / "cmdline");
      std::string command;
      std::getline(file, command);  // fails quietly if the process has just ended
      std::ranges::replace(command, '\0', ' ');
      if (command.find(words) != command.npos && command.find(home.Path()) != command.npos)
        return std::stoi(process.path().filename());
    }
    return 0;
  }

  const std::string built = fs::read_symlink("/proc/self/exe").parent_path();
  const TemporaryFolder home;
};

TEST_F(PlayTest, HelpNamesEveryOptionAndDoesNothingElse) {
  const std::string help = Play("--headless --help"),
                    program = ReadFile(built + "/../../game/main.cpp").value();
  const std::regex option("name == \"(--[a-z]+)\"");
  for (std::sregex_iterator found(program.begin(), program.end(), option), end; found != end; ++found)
    EXPECT_NE(help.find("  " + found->str(1) + " "), help.npos) << found->str(1);
  EXPECT_NE(Play("--halp").find("./play --help"), std::string::npos);
  EXPECT_NE(Play("--profile").find("needs a value"), std::string::npos);
  EXPECT_NE(Play("--profile nobody").find("there is no profile nobody"), std::string::npos);
  for (const char* elsewhere : {"10.9.9.9:47123", "127.0.0.1", "localhost:65536", "garbage"})
    EXPECT_NE(Play(std::string("--server ") + elsewhere).find("not the address"), std::string::npos);
  EXPECT_TRUE(fs::is_empty(home.Path()));
}

TEST_F(PlayTest, ASecondStartInTheSameFolderIsRefused) {
  const std::string game = home.Path() + "/.local/share/ostrel";
  fs::create_directories(game);
  const int lock = open((game + "/lock").c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, 0600);
  ASSERT_EQ(flock(lock, LOCK_EX), 0);
  EXPECT_NE(Play("--server 127.0.0.1:1").find("is already running"), std::string::npos);
  close(lock);
}

TEST_F(PlayTest, AServerThatDiesIsReplacedUntilTheGameEnds) {
  if (!fs::exists(built + "/../normal/ostrel")) GTEST_SKIP() << "the script starts the normal build";
  setenv("OSTREL_IS_BUILT", "1", 1);
  const std::future<std::string> script =
      std::async(std::launch::async, [this] { return Play("--headless"); });
  const pid_t game = Await("/ostrel --data");
  const pid_t server = Find("/ostrel-server --port 0");
  ASSERT_TRUE(game && server);
  kill(server, SIGKILL);
  std::string port;
  std::ifstream(home.Path() + "/.local/share/ostrel/port") >> port;
  Await("/ostrel-server --port " + port);
  kill(game, SIGKILL);
  script.wait();
  EXPECT_EQ(Find("/ostrel-server"), 0);
  unsetenv("OSTREL_IS_BUILT");
}

TEST_F(PlayTest, TheProgramSaysWhyItDoesNotBegin) {
  const std::pair<const char*, const char*> cases[] = {
      {"--tool Hammer", "ChoreographyTool"}, {"--bot Nobody", "RoadSmokeStrategy"},
      {"--size large", "1280x720"},          {"--data /proc/ostrel", "cannot make the folder /proc/ostrel"},
      {"", "there is no display"},
  };
  setenv("SDL_VIDEODRIVER", "dummy", 1);
  for (const auto& [options, reason] : cases)
    EXPECT_NE(Play(options, "/ostrel").find(reason), std::string::npos) << options;
  unsetenv("SDL_VIDEODRIVER");
  EXPECT_TRUE(fs::exists(home.Path() + "/.local/share/ostrel"));
}

}  // namespace
