#include <iostream>

#include "server/Controller.h"
#include "server/Text.h"

namespace {

// The game reports what went wrong in it.
Json::Value OnError(Call& call) {
  std::cout << "error in the game: " + Printable(call.body["message"].Or("").Text(SIZE_MAX), 2000) + "\n"
            << std::flush;
  return Json::Value::Object();
}

const Controller controller("UnhandledExceptionController", {{"OnError", OnError, Reply::BeforeLogin}});

}  // namespace
