#include "server/Feature.h"

#include "server/Database.h"

namespace {

std::multimap<std::string_view, Feature::Share>& Shares() {
  static std::multimap<std::string_view, Feature::Share> shares;
  return shares;
}

void AddMissing(const Json::Value& object, const Json::Value& initial) {
  for (const auto& [name, value] : initial.Members()) {
    if (!object.Has(name))
      object.SetItem(name, Json::Factory::Clone(value));
    else if (object[name].IsObject())
      AddMissing(object[name], value);
  }
}

}  // namespace

Feature::Feature(Share share) {
  Shares().emplace(share.name, share);
}

void Feature::CreateTables(Database& database) {
  for (const auto& [name, share] : Shares()) {
    for (const char* statement : share.tables) database.Run(statement);
  }
}

void Feature::Complete(const Player& player) {
  for (const auto& [name, share] : Shares()) {
    if (share.initial) AddMissing(player.User(), share.initial(player));
  }
}

void Feature::CatchUp(Call& call) {
  for (const auto& [name, share] : Shares()) {
    if (share.catchUp) share.catchUp(call);
  }
  const std::vector<Player::Deed> deeds = call.player.TakeDeeds();
  for (const auto& [name, share] : Shares()) {
    if (share.count) share.count(call, deeds);
  }
}
