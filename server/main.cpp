#include <sys/stat.h>

#include <csignal>
#include <iostream>

#include "server/GameServer.h"
#include "server/Player.h"
#include "server/Text.h"

namespace {

GameServer* running = nullptr;

void StopRunning(int) {
  if (running) running->Stop();
}

ServerOptions Read(int count, char** arguments) {
  ServerOptions options;
  const std::map<std::string_view, std::string*> texts = {{"--data", &options.data},
                                                          {"--content", &options.content},
                                                          {"--delivery", &options.delivery},
                                                          {"--profile", &options.profile},
                                                          {"--refusals", &options.refusals}};
  const std::vector<std::string> words(arguments + 1, arguments + count);
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string& name = words[i];
    if (name == "--debug")
      options.debug = true;
    else if (name == "--port")
      options.port = std::stoi(words.at(++i));
    else if (name == "--time")
      SetUnixTime(std::stoll(words.at(++i)));
    else if (name == "--seed")
      Player::SeedRolls(std::stoull(words.at(++i)));
    else
      *texts.at(name) = words.at(++i);
  }
  if (options.content.empty()) throw std::invalid_argument("--content is missing");
  return options;
}

}  // namespace

int main(int count, char** arguments) {
  ServerOptions options;
  try {
    options = Read(count, arguments);
  } catch (const std::exception&) {
    std::cerr
        << "ostrel-server --content DIR [--port N] [--data DIR] [--delivery DIR] [--profile "
           "new|ready|rich|heroes|FILE.json] [--time UNIX_SECONDS] [--seed N] [--refusals FILE] [--debug]\n";
    return 2;
  }
  try {
    umask(077);
    GameServer server(options);
    running = &server;
    std::signal(SIGINT, StopRunning);
    std::signal(SIGTERM, StopRunning);
    std::cout << "ostrel-server: http://127.0.0.1:" << server.Port() << std::endl;
    server.Run();
    running = nullptr;
    return 0;
  } catch (const std::exception& exception) {
    std::cerr << "ostrel-server: " << exception.what() << std::endl;
    return 1;
  }
}
