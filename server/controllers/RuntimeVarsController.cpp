#include "server/Controller.h"

namespace {

Json::Value GetRuntimeVars(Call& call) {
  return call.content.Table("RuntimeVars");
}

const Controller controller("RuntimeVarsController", {{"GetRuntimeVars", GetRuntimeVars, Reply::Plain}});

}  // namespace
