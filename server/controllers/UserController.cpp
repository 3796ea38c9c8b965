#include "json/Parser.h"
#include "server/Accounts.h"
#include "server/Alliances.h"
#include "server/ArenaBoard.h"
#include "server/Fights.h"
#include "server/Publisher.h"
#include "server/Survival.h"
#include "server/Text.h"

namespace {

constexpr size_t mostSeenFlags = 2000;
constexpr size_t longestIssue = 10000;
constexpr int32_t mostNativeViews = 20;

// The present version of the packed content, which may be packed again while the server runs.
Json::Value DeliveredVersion(const Call& call, const std::string& file, const char* name) {
  try {
    const Json::Value version = Json::Parser::ParseFile(call.delivery + "/" + file)[name];
    if (!version.IsEmpty()) return version;
  } catch (const std::exception&) {
    // Tests of single actions run the server without packed content.
  }
  return "1";
}

Json::Value GetTransactionBuildVersion(Call& call) {
  return Json::Value::Object({{"AssetVersion", DeliveredVersion(call, "asset.version.json", "AssetVersion")},
                              {"DataVersion", DeliveredVersion(call, "data.version.json", "DataVersion")},
                              {"TransactionVersion", "1"},
                              {"PlatformVersion", "1"},
                              {"AssetProtocol", "http"},
                              {"DataProtocol", "http"}});
}

// For players who are not signed in to the games platform. Others must be able to tell them apart.
std::string UsualName(const std::string& account) {
  return "Player " + std::to_string(1000 + std::stoul(Sha256(account).substr(0, 6), nullptr, 16) % 9000);
}

Json::Value UserInit(Call& call) {
  call.accounts.SettleConflict(call.player.Id(), call.token);
  const std::string offered = call.body["profileName"].Or("").Text(call.content.LongestName());
  const std::string usual = UsualName(call.player.Id());
  std::string name = call.player.Name();
  // An old name may have line breaks or nothing visible. "Player" was once the name of those who chose none.
  const bool hasChosen = !IsBlank(name) && name != "Player" && name != usual;
  if (!hasChosen && !offered.empty()) name = offered;
  std::ranges::replace(name, '\n', ' ');
  call.player.Data().SetItem("Name", IsBlank(name) ? usual : name);
  Fights::OnLogin(call.player);
  return Json::Value::Object({{"RuntimeConfig", call.content.Table("RuntimeVars")},
                              {"ServerMessages", Json::Value::Array()},
                              {"userData", Survival::UserData(call)}});
}

Json::Value MarkAsSeen(Call& call) {
  if (static_cast<size_t>(call.player.Data()["SeenFlags"].Size()) >= mostSeenFlags)
    throw Refusal("There are too many flags");
  call.player.MarkAsSeen(call.body["seen"].Text());
  return Done();
}

Json::Value RenameUser(Call& call) {
  const std::string name = call.body["name"].Line(call.content.LongestName());
  if (IsBlank(name)) throw Refusal("A name needs a letter at least");
  call.player.Data().SetItem("Name", name);
  return Done();
}

Json::Value RateMeSeen(Call& call) {
  call.player.Data().SetItem("RateMeLastSeen", call.now);
  return Done();
}

Json::Value NoMoreRateMe(Call& call) {
  call.player.Data().SetItem("NoMoreRateMe", true);
  return Done();
}

Json::Value SetTosAcceptanceTs(Call& call) {
  call.player.Data().SetItem("ToSAcceptanceTs", call.now);
  return Done();
}

Json::Value UpdateGDPRData(Call& call) {
  const Json::Value consent = Json::Value::Object();
  for (const char* purpose : {"1a", "1b"})
    consent.SetItem(purpose,
                    call.body["consentDetail"][purpose]["consentValue"].Or("").Text() == "Y" ? "Y" : "N");
  call.player.Data().SetItem("LatestGDPRData", consent);
  return Done();
}

Json::Value NativeRateViewed(Call& call) {
  const Json::Value views = call.player.Data()["RateMeiOSNativeViews"];
  if (views.Size() >= mostNativeViews) views.Remove(0);
  call.player.Data().SetItem("RateMeiOSNativeCount", call.player.Data()["RateMeiOSNativeCount"].AsInt() + 1);
  views.Append(call.body["Time"].Int());
  return Done();
}

// --- the publisher

Json::Value TollanIDSignUp(Call& call) {
  const std::string address = Publisher(call.database)
                                  .SignUp(call.body["email"].Text(), call.body["password"].Text(),
                                          call.body["age"].Number(0, 150), call.body["optIn"].Flag());
  call.player.Data().SetItem("TollanID", address);
  return Done();
}

Json::Value TollanIDLogin(Call& call) {
  call.player.Data().SetItem(
      "TollanID", Publisher(call.database).LogIn(call.body["email"].Text(), call.body["password"].Text()));
  return Done();
}

Json::Value CustomerService(Call& call) {
  const Json::Value ticket =
      Json::Value::Object({{"email", Publisher::CheckedAddress(call.body["email"].Text())},
                           {"issue", call.body["issue"].Text(longestIssue)}});
  if (ticket["issue"].IsEmpty()) throw Refusal("Please say what has happened");
  for (const char* member : {"subject", "issueType", "language", "country", "deviceType", "deviceSpecific",
                             "deviceVariant", "osversion", "clientVersion"}) {
    if (call.body[member].IsGiven()) ticket.SetItem(member, call.body[member].Text(500));
  }
  Publisher(call.database).FileTicket(call.player.Id(), WriteJson(ticket), call.now);
  return Done();
}

// --- the player as a whole

Json::Value ResetProfile(Call& call) {
  const Json::Value fresh = call.accounts.NewState(call.player.Id(), call.now);
  for (const char* part : {"User", "Hidden"}) call.player.State().SetItem(part, fresh[part]);
  return Done();
}

Json::Value InspectProfile(Call& call) {
  const std::string other = call.body["OtherUserID"].Text();
  if (const Json::Value rival = Alliances(call).Inspect(other); !rival.IsNull()) return rival;
  const Json::Value seen = call.accounts.Inspect(other);
  if (seen.IsNull()) throw Refusal("There is no such player");
  // The stored count is that of the player's last visit. Others may have attacked since, or the week is over.
  const std::string event = call.accounts.Load(other)["Hidden"]["ArenaVisit"]["Event"].Text();
  seen["ProfileData"]["Currencies"].SetItem("VictoryPoints", ArenaBoard(call, event).ScoreOf(other));
  return seen;
}

const Controller controller("UserController",
                            {{"GetTransactionBuildVersion", GetTransactionBuildVersion, Reply::BeforeLogin},
                             {"UserInit", UserInit, Reply::Login},
                             {"MarkAsSeen", MarkAsSeen, Reply::Plain},
                             {"RenameUser", RenameUser},
                             {"RateMeSeen", RateMeSeen},
                             {"NativeRateViewed", NativeRateViewed},
                             {"TollanIDSignUp", TollanIDSignUp},
                             {"TollanIDLogin", TollanIDLogin},
                             {"CustomerService", CustomerService, Reply::Plain},
                             {"ResetProfile", ResetProfile, Reply::Login},
                             {"InspectProfile", InspectProfile, Reply::Plain},
                             {"NoMoreRateMe", NoMoreRateMe},
                             {"SetTosAcceptanceTs", SetTosAcceptanceTs},
                             {"UpdateGDPRData", UpdateGDPRData}});

}  // namespace
