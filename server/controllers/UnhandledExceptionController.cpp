#include <iostream>

#include "json/Text.h"
#include "server/Controller.h"
#include "server/Text.h"

namespace {

// The game reports its errors here. Their texts are escaped like parts of a web address.
Json::Value OnError(Call& call) {
  std::string message = Json::UnescapeUrl(call.body["message"].Or("").Text(SIZE_MAX));
  std::ranges::replace(message, '\n', ' ');
  std::cout << "error in the game: " + Printable(message, 2000) + "\n" << std::flush;
  return Json::Value::Object();
}

const Controller controller("UnhandledExceptionController", {{"OnError", OnError, Reply::BeforeLogin}});

}  // namespace
