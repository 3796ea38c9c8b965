#include "server/AlliancePoints.h"

namespace {

// What the player may do to another member. Leaders may do anything, officers only remove plain members.
std::string OtherMember(Alliances& alliances, const Call& call, bool officersMay = false) {
  const std::string alliance = call.body["allianceId"].Text(), member = call.body["memberId"].Text();
  const Alliances::Place mine = alliances.MineIn(alliance), theirs = alliances.PlaceOf(member);
  if (theirs.alliance != alliance || member == call.player.Id()) throw Refusal("tf_alliance_no_such_member");
  if (mine.rank != Alliances::Leader && !(officersMay && mine.rank > theirs.rank))
    throw Refusal("tf_alliance_leader_only");
  return member;
}

Json::Value GetUserData(Call& call) {
  Alliances alliances(call);
  alliances.CatchUp();
  const Json::Value user = alliances.UserOf(call.body["userId"].Text());
  if (user.IsNull()) throw Refusal("tf_no_user_profile");
  return Json::Value::Object({{"success", true}, {"result", user}});
}

Json::Value GetMemberList(Call& call) {
  Alliances alliances(call);
  const std::string alliance = call.body["allianceId"].Text();
  alliances.MineIn(alliance);
  const Json::Value members = Json::Value::Array();
  for (const std::string& member : alliances.Members(alliance)) {
    members.Append(Json::Value::Object({{"Rank", Alliances::NameOf(alliances.PlaceOf(member).rank)},
                                        {"UserId", member},
                                        {"UserData", alliances.UserOf(member)}}));
  }
  return Json::Value::Object({{"success", true}, {"result", members}});
}

Json::Value PromoteMember(Call& call) {
  Alliances alliances(call);
  alliances.SetRank(OtherMember(alliances, call), Alliances::Officer);
  return Done();
}

Json::Value DemoteMember(Call& call) {
  Alliances alliances(call);
  alliances.SetRank(OtherMember(alliances, call), Alliances::Member);
  return Done();
}

// Rivals have an alliance of their own to lead, and would never give this one back.
Json::Value TransferLeadership(Call& call) {
  Alliances alliances(call);
  const std::string member = OtherMember(alliances, call);
  if (alliances.IsRival(member)) throw Refusal("tf_alliance_declines_leadership");
  alliances.SetRank(member, Alliances::Leader);
  alliances.SetRank(call.player.Id(), Alliances::Officer);
  return Done();
}

Json::Value RemoveMember(Call& call) {
  Alliances alliances(call);
  const std::string member = OtherMember(alliances, call, true);
  if (alliances.IsRival(member)) AlliancePoints(call, alliances).KeepOf(member);
  alliances.Leave(member);
  return Done();
}

Json::Value LeaveAlliance(Call& call) {
  Alliances alliances(call);
  if (alliances.MineIn(call.body["allianceId"].Text()).rank == Alliances::Leader)
    throw Refusal("tf_leave_alliance_pass_leadership_desc");
  alliances.Leave(call.player.Id());
  return Done();
}

const Controller controller("AllianceMemberController",
                            {{"GetUserData", GetUserData, Reply::Plain},
                             {"GetMemberList", GetMemberList, Reply::Plain},
                             {"PromoteMember", PromoteMember, Reply::Plain},
                             {"DemoteMember", DemoteMember, Reply::Plain},
                             {"TransferLeadership", TransferLeadership, Reply::Plain},
                             {"RemoveMember", RemoveMember, Reply::Plain},
                             {"LeaveAlliance", LeaveAlliance, Reply::Plain}});

}  // namespace
