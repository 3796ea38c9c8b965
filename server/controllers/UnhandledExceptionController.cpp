#include <iostream>

#include "server/Controller.h"

namespace {

// The game reports what went wrong in it. The text is URL-escaped, so it stays on its line.
Json::Value OnError(Call& call) {
  std::string message = call.body["message"].Text().substr(0, 2000);
  std::erase_if(message, [](uint8_t c) { return c < 0x20; });
  std::cout << "error in the game: " << message << std::endl;
  return Json::Value::Object();
}

const Controller controller("UnhandledExceptionController",
                            {{"OnError", OnError, Controller::Reply::BeforeLogin}});

}  // namespace
