#include "server/ChatRooms.h"
#include "server/Controller.h"

namespace {

constexpr int64_t messagesOnJoining = 50;
constexpr int64_t mostMessages = 200;  // in one reply
constexpr size_t mostChannels = 32;    // of one player

std::string ChannelOf(const Call& call) {
  const std::string channel = call.body["channelId"].Text();
  if (channel.empty()) throw Refusal("A channel needs a name");
  return channel;
}

std::string JoinedChannelOf(const Call& call) {
  const std::string channel = ChannelOf(call);
  if (std::ranges::count(call.chat.JoinedBy(call.player), channel) == 0)
    throw Refusal("You have not joined this channel");
  return channel;
}

Json::Value Names(const std::vector<std::string>& channels) {
  const Json::Value names = Json::Value::Array();
  for (const std::string& channel : channels) names.Append(channel);
  return names;
}

void Leave(const Call& call, const std::string& channel) {
  call.chat.Leave(channel, call.player);
  call.player.Hidden("ChannelsJoinedAt").Remove(channel);
}

// The game joins anew with every start, and leaves hardly anything.
void LeaveOldChannels(const Call& call) {
  for (const std::string& channel : call.chat.JoinedBy(call.player)) {
    if (call.player.Hidden("ChannelsJoinedAt")[channel].AsLong() + secondsPerDay < call.now)
      Leave(call, channel);
  }
}

Json::Value Subscribe(Call& call) {
  const std::string channel = ChannelOf(call);
  if (call.chat.JoinedBy(call.player).size() >= mostChannels) LeaveOldChannels(call);
  call.chat.Join(channel, call.player);
  call.player.Hidden("ChannelsJoinedAt").SetItem(channel, call.now);
  if (call.chat.JoinedBy(call.player).size() > mostChannels)
    throw Refusal("You have joined too many channels");
  return Json::Value::Object({{"TickerRefreshTime", 60},
                              {"ChatRoomRefreshTime", 5},
                              {"Result", call.chat.Since(channel, 0, messagesOnJoining)}});
}

Json::Value Unsubscribe(Call& call) {
  const std::string channel = ChannelOf(call);
  Leave(call, channel);
  return Json::Value::Object({{"channel", channel}});
}

// Whoever could join a channel may read it without.
// later: only its members may read and join the channel of an alliance
Json::Value Poll(Call& call) {
  return call.chat.Since(ChannelOf(call), call.body["lastSeenIndex"].Number(0, INT64_MAX),
                         call.body["numToReturn"].Number(0, mostMessages));
}

Json::Value Send(Call& call) {
  const std::string channel = JoinedChannelOf(call);
  const std::string message = call.body["message"].Text(1000);
  if (message.empty()) throw Refusal("There is nothing to say");
  call.chat.Say(channel, call.player, message, call.now);
  return call.chat.Since(channel, call.body["lastSeenIndex"].Number(0, INT64_MAX), mostMessages);
}

Json::Value List(Call& call) {
  return Names(call.chat.All());
}

Json::Value Subscriptions(Call& call) {
  return Names(call.chat.JoinedBy(call.player));
}

Json::Value RequestRealtime(Call& call) {
  return call.chat.Invite(JoinedChannelOf(call), call.player);
}

const Controller controller("ChatController",
                            {{"Subscribe", Subscribe, Refuses::AsFailure, Reply::Plain},
                             {"Unsubscribe", Unsubscribe, Refuses::AsFailure, Reply::Plain},
                             {"Poll", Poll, Refuses::InResult, Reply::Plain},
                             {"PollWithRanks", Poll, Refuses::InResult, Reply::Plain},
                             {"Send", Send, Refuses::AsFailure, Reply::Plain},
                             {"List", List, Refuses::AsFailure, Reply::Plain},
                             {"Subscriptions", Subscriptions, Refuses::AsFailure, Reply::Plain},
                             {"RequestRealtime", RequestRealtime, Refuses::AsFailure, Reply::Plain}});

}  // namespace
