#include "tests/server/ServerProcess.h"

#include <csignal>
#include <filesystem>

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/content/FileSet.h"
#include "json/Parser.h"
#include "server/Database.h"

ServerProcess::ServerProcess(std::string profile, Content content, std::string delivery)
    : _profile(std::move(profile)), _content(content), _delivery(std::move(delivery)) {
  Restart();
}

ServerProcess::ServerProcess(std::string profile, std::string world, int64_t unixTime,
                             std::optional<uint32_t> seed)
    : _profile(std::move(profile)), _content(Content::Whole), _world(std::move(world)), _seed(seed) {
  RestartAt(unixTime);
}

ServerProcess::~ServerProcess() {
  Kill();
  std::filesystem::remove_all(_folder);
}

std::string ServerProcess::Log() const {
  return ReadFile(_folder + "/log").value_or("");
}

void ServerProcess::LimitFiles(uint64_t bytes) const {
  const rlimit limit{bytes, RLIM_INFINITY};
  prlimit(_process, RLIMIT_FSIZE, &limit, nullptr);
}

void ServerProcess::Kill() {
  if (_process < 0) return;
  kill(_process, SIGKILL);
  waitpid(_process, nullptr, 0);
  _process = -1;
  _silent = false;
}

void ServerProcess::Refuse(const std::string& action) const {
  WriteFile(_folder + "/refusals", action, 0644, false);
}

void ServerProcess::SetSilent(bool silent) {
  if (_process < 0 || std::exchange(_silent, silent) == silent) return;
  kill(_process, silent ? SIGSTOP : SIGCONT);
  if (silent) waitpid(_process, nullptr, WUNTRACED);
}

int32_t ServerProcess::Answered(const std::string& action) const {
  const std::string log = Log(), mark = "/" + action + " ";
  int32_t count = 0;
  for (size_t at = log.find(mark); at != log.npos; at = log.find(mark, at + 1)) ++count;
  return count;
}

bool ServerProcess::HasWritten(std::string_view text) const {
  return std::ranges::any_of(std::filesystem::directory_iterator(_folder), [text](const auto& file) {
    return ReadFile(file.path()).value_or("").find(text) != std::string::npos;
  });
}

void ServerProcess::RestartAt(int64_t unixTime) {
  _time = unixTime;
  _timeBegan = Wall::now();
  Restart();
}

void ServerProcess::RestartWithDebugController() {
  _debug = true;
  Restart();
}

void ServerProcess::Restart() {
  Kill();
  if (_folder.empty()) {
    _folder = std::filesystem::temp_directory_path() / "ostrel-server-XXXXXX";
    if (!mkdtemp(_folder.data())) throw std::runtime_error("no folder for the server");
  }
  const std::filesystem::path built = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  const std::string program = built / "ostrel-server";
  const std::string world = _world.empty() ? (built / "package/Data").string() : _world;
  const std::string content = _content == Content::Small ? "tests/server/content" : world;
  const std::string usual = _content == Content::Small ? content : (built / "package/Delivery").string();
  const std::string delivery = _delivery.empty() ? usual : _delivery;
  const std::string port = std::to_string(_port);
  const auto sinceThen = std::chrono::duration_cast<std::chrono::seconds>(Wall::now() - _timeBegan);
  const std::string time = std::to_string(_time.value_or(0) + sinceThen.count());
  const std::string seed = std::to_string(_seed ? (*_seed)++ : 0);  // so that results differ each time
  const std::string log = _folder + "/log", refusals = _folder + "/refusals";
  std::vector<const char*> words = {program.c_str(),  "--port",    port.c_str(),     "--data",
                                    _folder.c_str(),  "--content", content.c_str(),  "--delivery",
                                    delivery.c_str(), "--profile", _profile.c_str(), "--refusals",
                                    refusals.c_str()};
  if (_time) words.insert(words.end(), {"--time", time.c_str()});
  if (_seed) words.insert(words.end(), {"--seed", seed.c_str()});
  if (_debug) words.push_back("--debug");
  words.push_back(nullptr);
  std::filesystem::remove(log);
  _process = fork();
  if (_process == 0) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // if a test crashes, its server ends too
    signal(SIGXFSZ, SIG_IGN);
    const int output = open(log.c_str(), O_CREAT | O_WRONLY, 0600);
    dup2(output, STDOUT_FILENO);
    dup2(output, STDERR_FILENO);
    execv(program.c_str(), const_cast<char**>(words.data()));
    _exit(127);
  }
  std::string line;
  while (_process >= 0 && (line.find("http://") == line.npos || !line.ends_with('\n'))) {
    if (waitpid(_process, nullptr, WNOHANG) == _process) _process = -1;
    usleep(1000);
    line = ReadFile(log).value_or("");
  }
  if (line.find("is not available") != line.npos) {  // another program has taken its port for a moment
    sleep(1);
    return Restart();
  }
  if (line.find("http://") == line.npos)
    throw std::runtime_error("The server has ended: " + program + ": " + line);
  const size_t colon = line.rfind(':');
  _port = std::stoi(line.substr(colon + 1));
}

std::vector<Json::Value> ServerProcess::Events() const {
  std::vector<Json::Value> events;
  for (const Database::Row& row :
       Database(_folder + "/events.db").Run("SELECT event FROM events ORDER BY number")) {
    events.push_back(Json::Parser::Parse(row.at(0)));
  }
  return events;
}
