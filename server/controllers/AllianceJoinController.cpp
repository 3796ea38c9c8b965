#include "json/Text.h"
#include "server/Alliances.h"

namespace {

Json::Value Entries(Alliances& alliances, const std::vector<std::string>& ids) {
  const Json::Value entries = Json::Value::Array();
  for (const std::string& id : ids) entries.Append(alliances.Entry(id));
  return entries;
}

Json::Value GetRecommendations(Call& call) {
  Alliances alliances(call);
  const std::string request = alliances.AskedFor(call.player.Id());
  std::vector<std::string> pending;
  if (!request.empty()) pending.push_back(request);
  return Json::Value::Object(
      {{"success", true},
       {"recommendations",
        Entries(alliances, alliances.Recommended(std::min(call.body["recommendations"].Int(), 100)))},
       {"request", Entries(alliances, pending)}});
}

Json::Value Search(Call& call) {
  const std::string text = call.body["searchString"].Text();
  if (Json::CountCharacters(text) < 3) throw Refusal("tf_invalid_search_entry_description");
  Alliances alliances(call);
  return Json::Value::Object({{"success", true}, {"result", Entries(alliances, alliances.Named(text))}});
}

Json::Value MakeRequest(Call& call) {
  Alliances alliances(call);
  const std::string alliance = call.body["allianceId"].Text(), me = call.player.Id();
  if (call.player.Level() < Alliances::Config(call)["allianceCreationMinimumLevelReq"].AsInt())
    throw Refusal("tf_alliance_level_too_low");
  if (!alliances.Mine().alliance.empty()) throw Refusal("tf_alliance_player_already_in_an_alliance");
  if (!alliances.AskedFor(me).empty()) throw Refusal("tf_alliance_one_request");
  if (alliances.Info(alliance).IsNull()) throw Refusal("tf_alliance_gone");
  if (alliances.IsFull(alliance)) throw Refusal("tf_alliance_full");
  alliances.Ask(me, alliance);
  return Done();
}

Json::Value CancelRequest(Call& call) {
  Alliances alliances(call);
  if (!alliances.Mine().alliance.empty()) throw Refusal("tf_alliance_player_already_in_an_alliance");
  alliances.Withdraw(call.player.Id());
  return Done();
}

// --- for the alliance's officers

std::string Guarded(Alliances& alliances, const Call& call) {
  const std::string alliance = call.body["allianceId"].Text();
  if (alliances.MineIn(alliance).rank < Alliances::Officer) throw Refusal("tf_alliance_officers_only");
  return alliance;
}

std::string AskingPlayer(Alliances& alliances, const Call& call) {
  const std::string alliance = Guarded(alliances, call), user = call.body["userId"].Text();
  if (alliances.AskedFor(user) != alliance) throw Refusal("tf_alliance_request_gone");
  return user;
}

Json::Value GetRequestList(Call& call) {
  Alliances alliances(call);
  const Json::Value users = Json::Value::Array();
  for (const std::string& user : alliances.Requests(Guarded(alliances, call)))
    users.Append(alliances.UserOf(user));
  return Json::Value::Object({{"success", true}, {"result", users}});
}

Json::Value AcceptRequest(Call& call) {
  Alliances alliances(call);
  const std::string user = AskingPlayer(alliances, call), alliance = alliances.Mine().alliance;
  if (alliances.IsFull(alliance)) throw Refusal("tf_alliance_full");
  alliances.Join(user, alliance);
  alliances.Tell(user, Alliances::Joined);
  return Done();
}

Json::Value RejectRequest(Call& call) {
  Alliances alliances(call);
  const std::string user = AskingPlayer(alliances, call);
  alliances.Withdraw(user);
  alliances.Tell(user, Alliances::Rejected);
  return Done();
}

const Controller controller("AllianceJoinController",
                            {{"GetRecommendations", GetRecommendations, Reply::Plain},
                             {"Search", Search, Reply::Plain},
                             {"MakeRequest", MakeRequest, Reply::Plain},
                             {"CancelRequest", CancelRequest, Reply::Plain},
                             {"GetRequestList", GetRequestList, Reply::Plain},
                             {"AcceptRequest", AcceptRequest, Reply::Plain},
                             {"RejectRequest", RejectRequest, Reply::Plain}});

}  // namespace
