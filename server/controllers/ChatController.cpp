#include "server/Alliances.h"
#include "server/ChatRooms.h"
#include "server/Feature.h"
#include "server/Text.h"

namespace {

constexpr int64_t messagesOnJoining = 50;
constexpr int64_t mostMessages = 200;  // in one reply
constexpr size_t mostRooms = 32;       // that a player is in at once

// Only members can use the channel of an alliance. The client knows this error text.
std::string ChannelOf(const Call& call) {
  const std::string channel = call.body["channelId"].Text();
  if (channel.empty()) throw Refusal("A channel needs a name");
  if (Alliances::IsChannel(channel) && Alliances(call).Mine().alliance != channel)
    throw Refusal("Not in Alliance");
  return channel;
}

std::string JoinedChannelOf(const Call& call) {
  const std::string channel = ChannelOf(call);
  if (!Alliances::IsChannel(channel) &&
      std::ranges::count(call.chat.JoinedBy(call.player.Id()), channel) == 0)
    throw Refusal("You have not joined this channel");
  return channel;
}

Json::Value Names(const std::vector<std::string>& channels) {
  const Json::Value names = Json::Value::Array();
  for (const std::string& channel : channels) names.Append(channel);
  return names;
}

// The game joins many rooms and hardly ever leaves one, so the oldest are left here, but never an alliance.
void Join(const Call& call, const std::string& channel) {
  const std::string& me = call.player.Id();
  call.chat.Join(channel, me);
  std::vector<std::string> rooms = call.chat.JoinedBy(me);
  std::erase_if(rooms, &Alliances::IsChannel);
  for (size_t i = 0; i + mostRooms < rooms.size(); ++i) call.chat.Leave(rooms[i], me);
}

Json::Value Subscribe(Call& call) {
  const std::string channel = ChannelOf(call);
  Join(call, channel);
  return Json::Value::Object({{"TickerRefreshTime", 60},
                              {"ChatRoomRefreshTime", 5},
                              {"Result", call.chat.Since(channel, 0, messagesOnJoining)}});
}

// This also works for the channel of an alliance that the player has left.
Json::Value Unsubscribe(Call& call) {
  const std::string channel = call.body["channelId"].Text();
  call.chat.Leave(channel, call.player.Id());
  return Json::Value::Object({{"channel", channel}});
}

// Players can read every channel that they could join.
Json::Value Poll(Call& call) {
  return call.chat.Since(ChannelOf(call), call.body["lastSeenIndex"].Number(0, INT64_MAX),
                         std::min(call.body["numToReturn"].Number(0, INT64_MAX), mostMessages));
}

Json::Value PollWithRanks(Call& call) {
  const Json::Value news = Poll(call);
  const std::string channel = ChannelOf(call);
  if (Alliances::IsChannel(channel)) news.SetItem("memberList", Alliances(call).Ranks(channel));
  return news;
}

// In bytes: as many characters of any script as the game lets players type.
size_t LongestMessage(const Call& call) {
  constexpr int64_t usual = 1000, mostBytesOfACharacter = 4;
  const int64_t characters = call.content.Table("ChatConfig")["ChatHubLineCharacterCount"].AsLong();
  return std::max(characters * mostBytesOfACharacter, usual);
}

// Joins the room first, because the player may have been removed from it to make room for others.
Json::Value Send(Call& call) {
  const std::string channel = ChannelOf(call), message = call.body["message"].Line(LongestMessage(call));
  if (IsBlank(message)) throw Refusal("There is nothing to say");
  Join(call, channel);
  Alliances(call).CatchUp();  // marks the player as active
  call.chat.Say(channel, call.player, message, call.now);
  return call.chat.Since(channel, call.body["lastSeenIndex"].Number(0, INT64_MAX), mostMessages);
}

Json::Value List(Call& call) {
  return Names(call.chat.All());
}

Json::Value Subscriptions(Call& call) {
  return Names(call.chat.JoinedBy(call.player.Id()));
}

Json::Value RequestRealtime(Call& call) {
  return call.chat.Invite(JoinedChannelOf(call), call.player);
}

// --- settings

Json::Value Settings(const Player&) {
  const Json::Value chat = Json::Value::Object(
      {{"MutedUsers", Json::Value::Object()}, {"Language", "English"}, {"ChatEnableForQA", true}});
  return Json::Value::Object({{"Chat", chat}});
}

Json::Value SetChatLanguage(Call& call) {
  const std::string language = call.body["chatLanguage"].Text();
  if (!call.content.Table("LocalizedTextToLanguageMapping").Has(language))
    throw Refusal("There is no chat in this language");
  call.player.User()["Chat"].SetItem("Language", language);
  return Done();
}

Json::Value Mute(Call& call) {
  constexpr int32_t mostMuted = 500;
  const Json::Value muted = call.player.User()["Chat"]["MutedUsers"];
  if (muted.Size() >= mostMuted) throw Refusal("You have muted too many players");
  muted.SetItem(call.body["mutedUserID"].Text(), "");
  return Done();
}

Json::Value Unmute(Call& call) {
  call.player.User()["Chat"]["MutedUsers"].Remove(call.body["mutedUserID"].Text());
  return Done();
}

const Feature feature({.name = "Chat", .initial = Settings});
const Controller controller("ChatController", {{"Subscribe", Subscribe, Reply::Plain},
                                               {"Unsubscribe", Unsubscribe, Reply::Plain},
                                               {"Poll", Poll, Reply::Plain},
                                               {"PollWithRanks", PollWithRanks, Reply::Plain},
                                               {"Send", Send, Reply::Plain},
                                               {"List", List, Reply::Plain},
                                               {"Subscriptions", Subscriptions, Reply::Plain},
                                               {"RequestRealtime", RequestRealtime, Reply::Plain},
                                               {"SetChatLanguage", SetChatLanguage},
                                               {"Mute", Mute},
                                               {"Unmute", Unmute}});

}  // namespace
