#include "json/Text.h"
#include "server/Alliances.h"
#include "server/Text.h"

namespace {

constexpr size_t longestText = 1000;  // in bytes; the design has limits in letters

// Removes what nobody should read: markup for labels, and the words on the list.
std::string Cleaned(const Call& call, const std::string& text) {
  std::string clean;
  for (const char c : text) clean += static_cast<uint8_t>(c) < ' ' ? ' ' : c;
  for (size_t open = 0; (open = clean.find('[', open)) != clean.npos;) {
    const size_t close = clean.find(']', open);
    if (close == clean.npos) break;
    clean.erase(open, close - open + 1);
  }
  const size_t first = clean.find_first_not_of(' '), last = clean.find_last_not_of(' ');
  clean = first == clean.npos ? "" : clean.substr(first, last - first + 1);
  const std::string lower = Json::AsciiLower(clean);
  for (const Json::Value word : call.content.Table("AllianceRivals")["ForbiddenWords"].Elements()) {
    const std::string bad = word.Text();
    for (size_t at = lower.find(bad); at != lower.npos; at = lower.find(bad, at + 1))
      clean.replace(at, bad.size(), std::string(bad.size(), '*'));
  }
  return clean;
}

// A Refusal if the text is too long or not clean. It is trimmed, because keyboards often add a space.
std::string TextOf(const Call& call, const Input& input, const char* limit, const char* refusal) {
  constexpr size_t mostBytesOfACharacter = 4;
  const int32_t most = Alliances::Config(call)[limit].AsInt();
  const std::string text(Json::Trim(input.Text(std::max(longestText, most * mostBytesOfACharacter)))),
      clean = Cleaned(call, text);
  const bool fits = Json::CountCharacters(text) <= most;
  if (clean != text || !fits) throw Refusal(refusal, Json::Value::Object({{"hashed", fits ? clean : ""}}));
  return text;
}

struct TextRule {
  const char *member, *limit, *refusal;
};
constexpr TextRule textRules[] = {
    {"description", "allianceDescriptionCharacterLimit", "INVALID_ALLIANCE_DESCRIPTION"},
    {"notice", "allianceNoticeCharacterLimit", "INVALID_ALLIANCE_NOTICE"}};

// If a text is not allowed as it is, stores what remains of it after cleaning, and tells the client.
Json::Value ChangeText(const Call& call, Alliances& alliances, const std::string& alliance,
                       const TextRule& rule) {
  const Input text = call.body["allianceInfo"][rule.member];
  try {
    alliances.Change(alliance, rule.member, TextOf(call, text, rule.limit, rule.refusal));
    return Done();
  } catch (const Refusal& refused) {
    const std::string rest = refused.details["hashed"].Text();
    if (rest.empty()) throw;
    alliances.Change(alliance, rule.member, rest);
    return Json::Value::Object({{"success", false}, {"error", rule.refusal}, {"hashed", rest}});
  }
}

Json::Value EmblemOf(const Call& call, const Input& emblem) {
  const std::vector<Input> icons = emblem["icons"].List(3);
  if (icons.empty() || IndexOf(call.content.Table("AllianceEmblemNames"), icons[0].Text()) < 0)
    throw Refusal("There is no such emblem");
  return emblem.Whole(longestText);
}

std::string OwnAlliance(Alliances& alliances, const Input& id) {
  const std::string alliance = id.Text();
  if (alliances.MineIn(alliance).rank != Alliances::Leader) throw Refusal("tf_alliance_leader_only");
  return alliance;
}

Json::Value GetAllianceInfoByID(Call& call) {
  Alliances alliances(call);
  const std::string alliance = call.body["allianceId"].Text();
  alliances.MineIn(alliance);  // whoever was sent away must not see it as a member
  return alliances.Info(alliance);
}

Json::Value GetAllianceInfoByUser(Call& call) {
  Alliances alliances(call);
  const Json::Value info = alliances.Info(alliances.PlaceOf(call.body["userId"].Text()).alliance);
  return Json::Value::Object(
      {{"success", true}, {"allianceInfo", info.IsNull() ? Json::Value::Object() : info}});
}

Json::Value CreateAlliance(Call& call) {
  Alliances alliances(call);
  const Json::Value config = Alliances::Config(call);
  if (!alliances.Mine().alliance.empty()) throw Refusal("PLAYER_ALREADY_IN_AN_ALLIANCE");
  if (!alliances.AskedFor(call.player.Id()).empty()) throw Refusal("PLAYER_HAS_REQUEST");
  if (call.player.Level() < config["allianceCreationMinimumLevelReq"].AsInt())
    throw Refusal("Your level is too low for this");
  const std::string name =
      TextOf(call, call.body["name"], "allianceNameCharacterLimit", "INVALID_ALLIANCE_NAME");
  if (IsBlank(name) || Json::CountCharacters(name) < config["allianceNameCharacterMinimum"].AsInt())
    throw Refusal("INVALID_ALLIANCE_NAME", Json::Value::Object({{"hashed", name}}));
  if (alliances.IsTaken(name)) throw Refusal("UNAVAILABLE_ALLIANCE_NAME");
  const std::string description = TextOf(call, call.body["description"], "allianceDescriptionCharacterLimit",
                                         "INVALID_ALLIANCE_DESCRIPTION");
  const Json::Value settings = Json::Value::Object({{"description", description},
                                                    {"notice", ""},
                                                    {"isPrivate", call.body["isPrivate"].Flag()},
                                                    {"emblem", EmblemOf(call, call.body["emblem"])}});
  call.player.Pay(config["allianceCreationCost"]);
  alliances.Found(name, settings);
  return Json::Value::Object({{"userData", alliances.UserOf(call.player.Id())}});
}

Json::Value UpdateAllianceInfo(Call& call) {
  Alliances alliances(call);
  const std::string alliance = OwnAlliance(alliances, call.body["id"]);
  const Input change = call.body["allianceInfo"];
  if (change["isPrivate"].IsGiven()) alliances.Change(alliance, "isPrivate", change["isPrivate"].Flag());
  if (change["emblem"].IsGiven()) alliances.Change(alliance, "emblem", EmblemOf(call, change["emblem"]));
  Json::Value answer = Done();
  for (const TextRule& rule : textRules) {
    if (!change[rule.member].IsGiven()) continue;
    const Json::Value changed = ChangeText(call, alliances, alliance, rule);
    if (changed.Has("error")) answer = changed;
  }
  return answer;
}

// All other members must have left or been removed before.
Json::Value DeleteAlliance(Call& call) {
  Alliances alliances(call);
  const std::string alliance = OwnAlliance(alliances, call.body["id"]);
  if (alliances.Members(alliance).size() > 1) throw Refusal("tf_leave_alliance_pass_leadership_desc");
  alliances.Dissolve(alliance);
  return Done();
}

Json::Value GetAllianceHubInfo(Call& call) {
  Alliances alliances(call);
  alliances.CatchUp();
  const Alliances::Place place = alliances.Mine();
  if (place.alliance.empty()) throw Refusal("tf_alliance_not_yours");
  const bool isOfficer = place.rank >= Alliances::Officer;
  return Json::Value::Object(
      {{"success", true},
       {"canAcceptMembership", isOfficer},
       {"numRequests", isOfficer ? static_cast<int32_t>(alliances.Requests(place.alliance).size()) : 0},
       {"memberList", alliances.Ranks(place.alliance)}});
}

Json::Value SetJustJoinedAllianceSeenFlag(Call& call) {
  Alliances(call).ForgetNews(Alliances::Joined);
  return Done();
}

Json::Value SetJustRejectedAllianceSeenFlag(Call& call) {
  Alliances(call).ForgetNews(Alliances::Rejected);
  return Done();
}

const Controller controller("AllianceInfoController",
                            {{"GetAllianceInfoByID", GetAllianceInfoByID, Reply::Plain},
                             {"GetAllianceInfoByUser", GetAllianceInfoByUser, Reply::Plain},
                             {"CreateAlliance", CreateAlliance},
                             {"UpdateAllianceInfo", UpdateAllianceInfo, Reply::Plain},
                             {"DeleteAlliance", DeleteAlliance, Reply::Plain},
                             {"GetAllianceHubInfo", GetAllianceHubInfo, Reply::Plain},
                             {"SetJustJoinedAllianceSeenFlag", SetJustJoinedAllianceSeenFlag, Reply::Plain},
                             {"SetJustRejectedAllianceSeenFlag", SetJustRejectedAllianceSeenFlag,
                              Reply::Plain}});

}  // namespace
