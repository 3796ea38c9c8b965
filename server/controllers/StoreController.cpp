#include "server/Controller.h"

namespace {

Json::Value GetOffers(Call& call) {
  const Json::Value offers = call.content.Table("StoreOffers");
  return offers.IsArray() ? offers : Json::Value::Array();
}

const Controller controller("StoreController", {{"GetOffers", GetOffers, Refuses::AsFailure, Reply::Plain}});

}  // namespace
