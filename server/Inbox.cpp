#include "server/Inbox.h"

#include "server/Feature.h"

namespace {

bool HasExpired(const Json::Value& message, int64_t now) {
  return message["expirationDate"].AsLong() > 0 && now >= message["expirationDate"].AsLong();
}

void Deliver(Call& call) {
  const Player& player = call.player;
  for (const auto& [id, letter] : player.Design().Table("Letters").Members()) {
    if (player.Level() >= letter["level"].AsInt())
      Inbox::Send(player, id, letter["message"], letter["days"].AsLong());
  }
}

const Feature feature({.name = "Inbox", .catchUp = Deliver});

}  // namespace

void Inbox::Send(const Player& player, std::string_view id, const Json::Value& message, int64_t days) {
  const Json::Value sent = player.Hidden("LettersSent");
  if (sent.Has(id)) return;
  sent.SetItem(id, true);
  const Json::Value copy = Json::Factory::Clone(message);
  copy.SetItem("id", id);
  copy.SetItem("timestamp", player.Now());
  copy.SetItem("expirationDate", days > 0 ? player.Now() + days * secondsPerDay : 0);
  copy.SetItem("seen", false);
  player.Hidden("Inbox").SetItem(id, copy);
}

Json::Value Inbox::Messages(const Player& player, int32_t limit) {
  const Json::Value all = player.Hidden("Inbox"), shown = Json::Value::Object();
  std::vector<std::string> ids = all.MemberNames();
  std::erase_if(ids, [&](const std::string& id) { return HasExpired(all[id], player.Now()); });
  std::ranges::stable_sort(ids, std::greater<>(),
                           [&](const std::string& id) { return all[id]["timestamp"].AsLong(); });
  if (limit >= 1 && std::ssize(ids) > limit) ids.resize(limit);
  for (const std::string& id : ids) shown.SetItem(id, all[id]);
  return shown;
}

Inbox::Code Inbox::Claim(Player& player, std::string_view id) {
  const Json::Value message = player.Hidden("Inbox")[id];
  const std::string type = message["type"].Text();
  if (message.IsNull()) return Code::InvalidMessage;
  if (HasExpired(message, player.Now())) return Code::MessageExpired;
  if (type != "ClaimableMessage" && type != "PvPLeagueClaim") return Code::MessageNotClaimable;
  if (message["rewards"].IsEmpty()) return Code::NoRewards;
  for (const Json::Value reward : message["rewards"].Elements()) player.Grant(reward);
  player.Hidden("Inbox").Remove(id);
  return Code::Success;
}

void Inbox::SetSeen(Player& player, std::string_view id, bool seen) {
  const Json::Value message = player.Hidden("Inbox")[id];
  if (!message.IsNull()) message.SetItem("seen", seen);
}
