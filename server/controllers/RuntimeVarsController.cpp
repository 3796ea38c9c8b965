#include "server/Controller.h"

namespace {

Json::Value GetRuntimeVars(Call& call) {
  return call.content.Table("RuntimeVars");
}

const Controller controller("RuntimeVarsController",
                            {{"GetRuntimeVars", GetRuntimeVars, Refuses::AsFailure, Reply::Plain}});

}  // namespace
