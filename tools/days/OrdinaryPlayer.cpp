#include "tools/days/OrdinaryPlayer.h"

#include "tools/simulate/Simulator.h"

namespace {

constexpr int64_t secondsPerDay = 86400, firstMidnight = 1804636800;  // a Wednesday, 10 March 2027
constexpr double minutesOfATap = 0.06, minutesAroundABattle = 0.4, minutesOfATurn = 0.045,
                 minutesOfTheTutorial = 8;

bool Has(const Json::Value& names, std::string_view name) {
  for (const Json::Value one : names.Elements()) {
    if (one.View() == name) return true;
  }
  return false;
}

bool IsStory(const Json::Value& campaign) {
  return campaign["Type"].View() == "Normal";
}

}  // namespace

OrdinaryPlayer::OrdinaryPlayer(const BattleContent& battles, uint32_t seed)
    : _battles(battles),
      _account("newcomer", firstMidnight + 18 * 3600, seed),
      _seed(static_cast<int32_t>(seed * 1000)),
      _midnight(firstMidnight) {
  for (const auto& [id, campaign] : _account.Table("ProtoDB")["Campaign"].Members()) {
    for (const Json::Value chapter : campaign["Maps"].Elements()) {
      const Json::Value set = _account.Record("Mapset", chapter["MapID"].View());
      if (IsStory(campaign)) {
        for (const Battle& battle : BattlesOf(set["NormalMapId"].Text()))
          (battle.id.starts_with("trial") ? _trials : _story).push_back(battle);
        std::ranges::copy(BattlesOf(set["HardMapId"].Text()), std::back_inserter(_heroic));
      } else if (campaign["Type"].View() != "PvP" && campaign["Type"].View() != "SurvivalMode") {
        std::ranges::copy(BattlesOf(set.IsNull() ? chapter["MapID"].Text() : set["NormalMapId"].Text()),
                          std::back_inserter(_events));
      }
    }
  }
  std::ranges::stable_sort(_events, std::greater<>(), &Battle::Level);
}

std::vector<OrdinaryPlayer::Battle> OrdinaryPlayer::BattlesOf(const std::string& map) const {
  std::vector<Battle> battles;
  for (const auto& [name, node] : _account.Record("Map", map)["Nodes"].Members()) {
    for (const Json::Value id : node["Battles"].Elements())
      battles.push_back({id.Text(), _account.Record("ScriptedBattle", id.View())});
  }
  return battles;
}

// --- what he has

int64_t OrdinaryPlayer::Held(const char* currency) const {
  const int64_t amount = Data()["Currencies"][currency].AsLong();
  const Json::Value refill = _account.Table("CurrencyRecharge")[currency];
  if (refill.IsNull()) return amount;
  const Json::Value level = _account.Table("HeroLevelCost")["PlayerLevel"][Level() - 1];
  const int64_t limit = level[std::string_view(currency) == "Energy" ? 1 : 3].AsLong();
  const int64_t since = _account.Now() - Data()["CurrenciesLastUpdate"][currency].AsLong();
  return std::max(amount, std::min(limit, amount + since * refill["rechargeAmount"].AsLong() /
                                                       refill["rechargeTick"].AsLong()));
}

bool OrdinaryPlayer::HasFinishedTheStory() const {
  return HasWon(_story.back().id);
}

std::string OrdinaryPlayer::LastBattle() const {
  std::string last = "-";
  for (const auto* road : {&_story, &_heroic}) {
    for (const Battle& battle : *road) {
      if (HasWon(battle.id)) last = battle.id.substr(7);
    }
  }
  return last;
}

bool OrdinaryPlayer::HasRoom(std::string_view room) const {
  return Has(Data()["UnlockedRooms"], room);
}

std::vector<std::string> OrdinaryPlayer::ClosedRooms() const {
  std::vector<std::string> closed;
  for (const Json::Value room : _account.Table("UnlockableObjects").Elements()) {
    if (room["UnlockLevel"].AsInt() >= 0 && !HasRoom(room["ObjectId"].View()))
      closed.push_back(room["ObjectId"].Text());
  }
  return closed;
}

Json::Value OrdinaryPlayer::PriceOf(const Json::Value& battle, const char* kind) const {
  const Json::Value price = _account.Table("Costs")[battle[kind].View()];
  return price.IsNull() ? Json::Value::Object() : price;
}

bool OrdinaryPlayer::CanPay(const Json::Value& price) const {
  for (const auto& [currency, amount] : price.Members()) {
    if (Held(std::string(currency).c_str()) < amount.AsLong()) return false;
  }
  return true;
}

// --- his day

void OrdinaryPlayer::Note(const std::string& what, bool isNews) {
  if (isNews) _day.news.push_back(what);
  if (_diary)
    *_diary << "  " << _day.number << " +" << static_cast<int32_t>(_day.minutes) << " min  " << what << "\n";
}

Json::Value OrdinaryPlayer::Try(const std::string& action, std::initializer_list<Json::Member> body) {
  const Json::Value result = _account.Do(action, Json::Value::Object(body));
  if (result.Has("error") && _diary) Note(action + ": " + result["error"].Text());
  return result;
}

// On the first day he plays for a long evening, later a little in the morning and a little after work.
OrdinaryPlayer::Day OrdinaryPlayer::PlayDay() {
  const int32_t number = _day.number + 1;
  _day = Day{.number = number};
  _tried.clear();
  if (number == 1) {
    Sit(_midnight + 18 * 3600, 45);
  } else {
    Sit(_midnight + 7 * 3600 + 1800, 9);
    Sit(_midnight + 19 * 3600, 11);
  }
  Note("goes to bed with" + _company.Stores());
  _midnight += secondsPerDay;
  return _day;
}

void OrdinaryPlayer::Sit(int64_t from, double minutes) {
  _account.ComeBackAt(from);
  _left = minutes;
  if (_day.number == 1) Spend(minutesOfTheTutorial);
  TakeGifts();
  LookAround();
  Shop();
  Improve();
  const bool isEvening = from % secondsPerDay > secondsPerDay / 2;
  if (isEvening && _day.number > 1) {
    VisitEvents();
    VisitArena();
  }
  for (int32_t level = Level(); _left > 0 && GoOn(); level = Level()) {
    CollectMissions();
    if (Level() > level) TakeLetters();
    LookAround();
    Improve();
  }
  _day.waited += std::max(_left, 0.0);
  if (isEvening && _day.number > 1) VisitSurvival();
}

void OrdinaryPlayer::TakeGifts() {
  const auto isTaken = [](const Json::Value& reply) { return reply["error"].Text().empty(); };
  if (isTaken(Try("LoginRewardController/CollectDailyLoginBonus"))) Spend(minutesOfATap);
  if (HasRoom("DailySpinRoom") && isTaken(Try("DailySpinController/SpinRewards"))) Spend(0.2);
  if (HasRoom("DailyDripRoom") && isTaken(Try("DailyDripController/CollectDailyDrip"))) Spend(minutesOfATap);
  TakeLetters();
  CollectMissions();
}

void OrdinaryPlayer::TakeLetters() {
  for (const auto& [id, letter] : Try("InboxController/GetMessages")["messages"].Members()) {
    if (letter["rewards"].IsEmpty()) continue;
    Try("InboxController/ClaimMessage", {{"messageId", id}});
    Spend(0.15);
  }
}

void OrdinaryPlayer::CollectMissions() {
  for (const std::string& id : _account.User()["MissionData"].MemberNames()) {
    if (_account.User()["MissionData"][id]["state"].View() != "Collectable") continue;
    Try("MissionController/CollectMission", {{"id", id}});
    Spend(minutesOfATap);
    Note("collects " + id);
  }
}

void OrdinaryPlayer::LookAround() {
  for (const Json::Value design : _account.Table("UnlockableObjects").Elements()) {
    const std::string room = design["ObjectId"].Text();
    const int32_t level = design["UnlockLevel"].AsInt();
    if (level < 0 || level > Level() || HasRoom(room)) continue;
    const Json::Value price = PriceOf(design);
    _company.SaveFor(price["HeroPoints"].AsLong());
    if (!CanPay(price)) continue;
    _company.SaveFor(0);
    if (Try("SkyholmController/UnlockRoom", {{"RoomName", room}, {"Cost", price}})["error"].Text().empty())
      Note("opens " + room, true);
  }
  if (_isInAnAlliance ||
      Level() < _account.Table("AllianceConfig")["allianceCreationMinimumLevelReq"].AsInt())
    return;
  const Json::Value open =
      Try("AllianceJoinController/GetRecommendations", {{"recommendations", 10}})["recommendations"];
  for (const Json::Value alliance : open.Elements()) {
    Try("AllianceJoinController/MakeRequest", {{"allianceId", alliance["allianceInfo"]["id"]}});
    if (!Try("SkyholmController/OnReturnToSkyholm")["badging"]["InAlliance"].AsBoolean()) continue;
    _isInAnAlliance = true;
    Note("joins an alliance", true);
    return;
  }
}

// Buys food with skystones if he has no energy left to play, and a parcel if he has many skystones.
void OrdinaryPlayer::Shop() {
  const auto buy = [this](const char* offer) {
    for (const Json::Value one : _account.Table("StoreOffers").Elements()) {
      if (one["id"].View() != offer) continue;
      const bool isFree = one["FirstIsFree"].AsBoolean() && !Has(Data()["SeenFlags"], "FTUE_FirstPurchase");
      const Json::Value price = isFree ? Json::Value::Object() : one["costs"];
      if (!CanPay(price)) return false;
      const Json::Value bought =
          Try("StoreController/PurchaseProduct", {{"offerId", offer}, {"costs", price}});
      if (bought.Has("error")) return false;
      Spend(0.3);
      Note(std::string("buys ") + offer);
      return true;
    }
    return false;
  };
  if (Held("Tempus") >= 160 || _day.number == 1) buy("proto_loottable_store_premiumhc_001");
  if (Held("Tempus") >= 60 && Held("Energy") < 30) buy("offer_energy");
  while (Held("Alliance") >= 50 && buy("offer_seals")) {
  }
  // Buys parcels with cloth and shards if there is gold that nobody needs.
  while (!_company.IsSaving() && Held("HeroPoints") >= 5000 + _company.PriceOfGear() &&
         (buy("offer_bundle") || buy("offer_brown"))) {
  }
}

// Trains the heroes that will fight next.
void OrdinaryPlayer::Improve() {
  _company.ChooseTeam(_lostAt, !_lostAt.empty());
  for (int32_t i = 0; i < 60; ++i) {
    const std::string done = _company.Improve();
    if (done.empty()) break;
    Spend(minutesOfATap);
    Note(done, done.ends_with("joins"));
  }
}

// --- battles

bool OrdinaryPlayer::GoOn() {
  return FollowStory() || Gather();
}

// Fights the next battle of the story. After a defeat he tries it again when his team is better, or at once
// if he has just learned why he lost.
bool OrdinaryPlayer::FollowStory() {
  const auto next = std::ranges::find_if(_story, [this](const Battle& battle) { return !HasWon(battle.id); });
  if (next == _story.end() || !CanPay(PriceOf(next->record))) return false;
  const bool hasLostIt = _lostAt == next->id;
  const bool knowsWhy = _defeats == 1 && _seenThrough.contains(next->id);
  if (hasLostIt && !knowsWhy && _company.Strength() < _strengthThen + 4 * _defeats) return false;
  if (Fight(*next, hasLostIt)) {
    _lostAt.clear();
    _defeats = 0;
    if (next->id.ends_with("_8")) Note("has beaten " + next->id, true);
  } else {
    _defeats = hasLostIt ? _defeats + 1 : 1;
    _lostAt = next->id;
    _strengthThen = _company.Strength();
  }
  return true;
}

// Collects what he needs outside of the story: in trials, on the heroic maps, and in battles that he has
// already won.
bool OrdinaryPlayer::Gather() {
  const int32_t strongest = _company.Team().front()["Level"].AsInt();
  const auto isNew = [&](const Battle& battle) {
    return !HasWon(battle.id) && battle.Level() <= strongest + 2;
  };
  for (const Battle& trial : _trials) {
    if (isNew(trial) && Challenge(trial)) return true;
  }
  if (HasFinishedTheStory()) {
    for (const Battle& heroic : _heroic) {
      if (isNew(heroic) && Challenge(heroic)) return true;
    }
  }
  // Battles with the shards that a hero needs come first, and later battles before earlier ones.
  std::vector<const Battle*> known;
  for (const auto* road : {&_heroic, &_story}) {
    for (const Battle& battle : std::views::reverse(*road)) {
      if (HasWon(battle.id)) known.push_back(&battle);
    }
  }
  const std::string shard = _company.WantedShard();
  const Json::Value shards = _account.Table("BattleShardData");
  std::ranges::stable_partition(known,
                                [&](const Battle* battle) { return shards[battle->id].View() == shard; });
  return std::ranges::any_of(known,
                             [this](const Battle* battle) { return Sweep(*battle) || HasFought(*battle); });
}

// Whether the server has allowed the battle, no matter how it ended.
bool OrdinaryPlayer::HasFought(const Battle& battle) {
  const int32_t before = _day.won + _day.lost;
  Fight(battle, _lostAt == battle.id);
  return _day.won + _day.lost > before;
}

// Tries a battle beside the road once a day. After the story, these battles are what he trains for.
bool OrdinaryPlayer::Challenge(const Battle& battle) {
  if (!_tried.insert(battle.id).second || !HasFought(battle)) return false;
  if (HasFinishedTheStory()) _lostAt = HasWon(battle.id) ? "" : battle.id;
  return true;
}

bool OrdinaryPlayer::Sweep(const Battle& battle) {
  const Json::Value price = PriceOf(battle.record), sand = PriceOf(battle.record, "AutoResolveCost");
  const int32_t stars = _account.User()["MapStateData"]["BattleRating"][battle.id].AsInt();
  if (stars < 3 || sand.IsEmpty() || !CanPay(price) || !CanPay(sand)) return false;
  const Json::Value swept =
      Try("BattleController/AutoResolveBattle",
          {{"battleInstanceID", battle.id}, {"Cost", price}, {"AutoResolveCost", sand}});
  if (swept.Has("error")) return false;
  Spend(0.2);
  ++_day.swept;
  Note("sweeps " + battle.id);
  return true;
}

bool OrdinaryPlayer::Fight(const Battle& battle, bool mindsClasses) {
  if (!CanPay(PriceOf(battle.record)) || !_company.ChooseTeam(battle.id, mindsClasses)) return false;
  const Json::Value started =
      Try("BattleController/StartPvEBattle",
          {{"scriptedBattleID", battle.id}, {"superteamIndex", 0}, {"Cost", PriceOf(battle.record)}});
  if (started["battleID"].Text().empty()) return false;
  const bool won =
      FightOut(_account.User()["BattleInstances"][0], battle.id, _seenThrough.contains(battle.id));
  if (!won && !_account.Table("BattleSpecialConditions")[battle.id]["DefenderMoves"].IsEmpty())
    _seenThrough.insert(battle.id);
  return won;
}

bool OrdinaryPlayer::FightOut(const Json::Value& instance, const std::string& name, bool byHand) {
  Simulator simulator(_battles, instance, byHand);
  const Tally tally = simulator.Fight(++_seed);
  Spend(minutesAroundABattle + minutesOfATurn * static_cast<double>(tally.turns));
  const Json::Value verdict =
      Try("BattleController/FinishBattle",
          {{"battleInstanceID", instance["ID"]}, {"battleResults", Json::Value(simulator.Result().Store())}});
  const bool won = verdict["Conquered"].AsBoolean();
  ++(won ? _day.won : _day.lost);
  std::string company;
  for (const Json::Value& hero : _company.Team())
    company += " " + hero["ProtoID"].Text() + " " + hero["Level"].Text() + "/" + hero["Rank"].Text() + "/" +
               hero["GearLevel"].Text();
  Note((won ? "wins " : "LOSES ") + name + " in " + std::to_string(tally.turns) + " turns, " +
       std::to_string(tally.deaths) + " fallen;" + company + "; energy " + std::to_string(Held("Energy")));
  return won;
}

// Fights one battle of an event, for the day's mission.
void OrdinaryPlayer::VisitEvents() {
  if (!HasRoom("LiveEventsRoom") || _left <= 0) return;
  const int32_t strongest = _company.Team().front()["Level"].AsInt();
  for (const Battle& battle : _events) {
    if (battle.Level() <= strongest && HasFought(battle)) return;
  }
}

void OrdinaryPlayer::VisitArena() {
  if (!HasRoom("MapTerminalRoom")) return;
  for (const auto& [event, design] : _account.Table("ProtoDB")["PvPEventData"].Members()) {
    Json::Value list = Try("PvPMatchController/GetMatchData", {{"eventId", event}});
    if (list.Has("error")) continue;
    if (list["matches"].IsEmpty()) list = Try("PvPMatchController/GetNewMatchList", {{"eventId", event}});
    for (const Json::Value match : list["matches"].Elements()) {
      if (match["cleared"].AsBoolean()) continue;
      const Json::Value price =
          PriceOf(_account.Record("ScriptedBattle", match["battleInstance"]["ScriptedBattle"].View()));
      if (!CanPay(price) || _left <= 0) return;
      const Json::Value started =
          Try("PvPMatchController/StartBattle", {{"eventId", event},
                                                 {"battleInstanceId", match["battleInstance"]["ID"]},
                                                 {"superteamIndex", 0},
                                                 {"Cost", price}});
      if (started["battleInstance"].IsNull()) return;
      FightOut(started["battleInstance"], "in the arena");
      return;
    }
  }
}

// The long table needs no energy, so he ends the evening there, however long it takes. He fights one threat
// after the other, with those heroes of the team who have not fallen.
void OrdinaryPlayer::VisitSurvival() {
  if (!HasRoom("SurvivalModeRoom") || !_company.ChooseTeam()) return;
  const int32_t won = _day.won, lost = _day.lost;
  for (int32_t node = 0;; ++node) {
    const Json::Value run = Try("SurvivalModeController/GetSurvivalModeInfo")["userData"];
    const Json::Value wounds = run["playerData"]["allCharacters"], team = Json::Value::Array();
    for (const Json::Value& hero : _company.Team()) {
      const Json::Value status = wounds[hero["ID"].View()];
      if (status.IsNull() || status["health"].AsInt() > 0) team.Append(hero["ID"]);
    }
    if (node == run["nodes"].Size() || team.IsEmpty()) break;
    Try("SurvivalModeController/UpdateTeam", {{"team", team}});
    const Json::Value started = Try("SurvivalModeController/StartBattle", {{"nodeIndex", node}});
    if (started["battleInstance"].IsNull() || !FightOut(started["battleInstance"], "at the long table"))
      break;
  }
  _day.threats = std::exchange(_day.won, won) - won;
  _day.lost = lost;
  CollectMissions();
}
