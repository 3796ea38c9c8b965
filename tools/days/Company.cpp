#include "tools/days/Company.h"

namespace {

std::string NameOf(const Json::Value& hero) {
  return hero["ProtoID"].Text();
}

// The wheel of the classes: A beats B, B beats C, C beats A.
bool Beats(std::string_view attacker, std::string_view defender) {
  constexpr std::pair<std::string_view, std::string_view> wheel[] = {
      {"DamageTypeA", "DamageTypeB"}, {"DamageTypeB", "DamageTypeC"}, {"DamageTypeC", "DamageTypeA"}};
  return std::ranges::find(wheel, std::pair(attacker, defender)) != std::end(wheel);
}

}  // namespace

int64_t Company::Held(const char* currency) const {
  return _account.User()["ProfileData"]["Currencies"][currency].AsLong();
}

int64_t Company::Held(const Json::Value& item) const {
  const Json::Value inventory = _account.User()["InventoryData"];
  if (item["Type"].View() != "Material") return 0;
  for (const Json::Value owned : inventory["GearMaterials"].Elements()) {
    if (owned["ID"].View() == item["ID"].View() && owned["RK"].AsInt() == item["Rank"].AsInt())
      return owned["NUM"].AsLong();
  }
  return 0;
}

std::string Company::ClassOf(const Json::Value& hero) const {
  return _account.Record("Character", hero["ProtoID"].View())["damageType"].Text();
}

int32_t Company::Worth(const Json::Value& hero) const {
  return hero["Level"].AsInt() + 4 * hero["Rank"].AsInt() + 2 * hero["GearLevel"].AsInt();
}

bool Company::Owns(std::string_view prototype) const {
  for (const Json::Value hero : Heroes().Elements()) {
    if (hero["ProtoID"].View() == prototype) return true;
  }
  return false;
}

std::vector<Json::Value> Company::Team() const {
  std::vector<Json::Value> team;
  for (const Json::Value id : _account.User()["SuperteamData"]["Teams"][0]["Heroes"].Elements()) {
    for (const Json::Value hero : Heroes().Elements()) {
      if (hero["ID"].View() == id.View()) team.push_back(hero);
    }
  }
  return team;
}

int32_t Company::Strength() const {
  int32_t strength = 0;
  for (const Json::Value& hero : Team()) {
    strength += Worth(hero);
    for (const auto& [piece, level] : hero["Gear"].Members()) strength += level.AsInt();
    for (const Json::Value move : hero["MoveUpgrades"].Elements()) strength += move["CommonLevel"].AsInt();
  }
  return strength;
}

// Checks the rules about single heroes, as the versus screen does.
bool Company::MayGo(const Json::Value& hero, const Json::Value& conditions) const {
  const Json::Value design = _account.Record("Character", hero["ProtoID"].View());
  for (const Json::Value rule : conditions["Requirements"].Elements()) {
    if (rule["Type"].View() == "CharacterRankCondition" && hero["Rank"].AsInt() < rule["Value"].AsInt())
      return false;
  }
  for (const Json::Value rule : conditions["Restrictions"].Elements()) {
    if (design["damageType"].View() == rule["Value"].View()) return false;
    for (const Json::Value tag : design["tags"].Elements()) {
      if (tag.View() == rule["Value"].View()) return false;
    }
  }
  return true;
}

std::vector<Json::Value> Company::BestTeam(const std::string& battle, bool mindsClasses) const {
  const Json::Value enemies =
      mindsClasses ? _account.Record("ScriptedBattle", battle)["EncounterCharacters"] : Json::Value();
  const Json::Value conditions = _account.Table("BattleSpecialConditions")[battle];
  ptrdiff_t places = 4;
  std::string asked;
  for (const Json::Value rule : conditions["Requirements"].Elements()) {
    if (rule["Type"].View() == "CharactersInTeamCondition" && rule["Operator"].View() == "LowerOrEqual")
      places = rule["Value"].AsInt();
    if (rule["Type"].View() == "CharacterProtoIdCondition") asked = rule["Value"].Text();
  }
  const auto suits = [&](const Json::Value& hero) {
    if (hero["ProtoID"].View() == asked) return 1000;
    int32_t advantage = 0;
    for (const Json::Value enemy : enemies.Elements()) {
      const std::string theirs = ClassOf(enemy), ours = ClassOf(hero);
      advantage += Beats(ours, theirs) - Beats(theirs, ours);
    }
    return enemies.IsEmpty() ? 0 : 6 * advantage / enemies.Size();
  };
  std::vector<Json::Value> best;
  for (const Json::Value hero : Heroes().Elements()) {
    if (MayGo(hero, conditions)) best.push_back(hero);
  }
  if (best.empty() || (!asked.empty() && !Owns(asked))) return {};
  std::ranges::stable_sort(best, std::greater<>(),
                           [&](const Json::Value& hero) { return Worth(hero) + suits(hero); });
  const auto heals = [&](const Json::Value& hero) {
    return _account.Record("Character", hero["ProtoID"].View())["class"].View() == "Controller";
  };
  // If there is no healer in the team, one gets the last place.
  if (std::ssize(best) > places && std::none_of(best.begin(), best.begin() + places, heals)) {
    const auto healer = std::ranges::find_if(best, heals);
    if (healer != best.end()) std::swap(best[static_cast<size_t>(places) - 1], *healer);
  }
  best.erase(best.begin() + std::min(std::ssize(best), places), best.end());
  return best;
}

bool Company::ChooseTeam(const std::string& battle, bool mindsClasses) {
  const std::vector<Json::Value> best = BestTeam(battle, mindsClasses);
  if (best.empty()) return false;
  const Json::Value team = Json::Value::Array(), now = _account.User()["SuperteamData"]["Teams"][0]["Heroes"];
  bool isSame = true;
  for (int32_t place = 0; place < 4; ++place) {
    const Json::Value id =
        place < std::ssize(best) ? best[static_cast<size_t>(place)]["ID"] : Json::Value("");
    team.Append(Json::Value::Object({{"characterId", id}, {"teamName", ""}}));
    isSame &= now[place].View() == id.View();
  }
  if (!isSame)
    _account.Do("SuperteamsController/UpdateSuperteams",
                Json::Value::Object({{"SuperTeam", Json::Value::Array({team})}}));
  return true;
}

std::string Company::WantedShard() const {
  const std::vector<Json::Value> team = Team();
  const auto least =
      std::ranges::min_element(team, {}, [](const Json::Value& hero) { return hero["Rank"].AsInt(); });
  return least == team.end() ? "" : "shard_" + NameOf(*least);
}

std::string Company::Stores() const {
  std::string stores;
  const Json::Value inventory = _account.User()["InventoryData"];
  for (const char* kind : {"Shards", "XPItems"}) {
    for (const auto& [id, held] : inventory[kind].Members()) {
      if (held.AsLong() > 0) stores += " " + std::string(id) + " " + held.Text();
    }
  }
  for (const Json::Value held : inventory["GearMaterials"].Elements())
    stores += " " + held["ID"].Text() + "_" + held["RK"].Text() + " " + held["NUM"].Text();
  return stores;
}

// --- improving them

std::string Company::Improve() {
  if (const std::string joined = Unlock(); !joined.empty()) return joined;
  std::vector<Json::Value> team = Team();
  std::ranges::stable_sort(team, {}, [this](const Json::Value& hero) { return Worth(hero); });
  for (const auto way : {&Company::RankUp, &Company::Teach, &Company::Equip, &Company::Practise}) {
    if (way == &Company::Equip && IsSaving()) return "";
    for (const Json::Value& hero : team) {
      if (const std::string done = (this->*way)(hero); !done.empty()) return done;
    }
  }
  return "";
}

std::string Company::Unlock() {
  for (const Json::Value prototype : _account.Table("CharacterIndex")["OwnableCharacters"].Elements()) {
    const Json::Value row = _account.Table("HeroStats")[prototype.View()][0];
    const Json::Value shards = _account.User()["InventoryData"]["Shards"];
    if (Owns(prototype.View()) || shards[row["RankUpItem"].View()].AsLong() < row["RankUpItemQty"].AsLong() ||
        Held("HeroPoints") < row["RankUpCost"].AsLong())
      continue;
    if (Works(_account.Do(
            "CharacterController/RankUp",
            Json::Value::Object({{"CharacterProtoId", prototype},
                                 {"Cost", Json::Value::Object({{"HeroPoints", row["RankUpCost"]}})}}))))
      return prototype.Text() + " joins";
  }
  return "";
}

bool Company::IsSaving() const {
  return _saved > 0 || std::ranges::any_of(Team(), [this](const auto& hero) {
           return IsDueForARank(hero) && PriceOfARank(hero).first == "HeroPoints";
         });
}

int64_t Company::PriceOfGear() const {
  int64_t price = 0;
  for (const Json::Value& hero : Team()) {
    for (const auto& [piece, level] : hero["Gear"].Members()) {
      const Json::Value step = _account.Record("Gear", piece)["RankData"][hero["GearLevel"].AsInt()];
      price = std::max(price, step["UpgradeCost"].AsLong());
    }
  }
  return price;
}

bool Company::IsDueForARank(const Json::Value& hero) const {
  const Json::Value row = _account.Table("HeroStats")[hero["ProtoID"].View()][hero["Rank"].AsInt()];
  const int64_t shards = row["RankUpItemQty"].AsLong();
  return shards > 0 &&
         _account.User()["InventoryData"]["Shards"][row["RankUpItem"].View()].AsLong() >= shards;
}

// Legends pay for their ranks with medals.
std::pair<std::string, int64_t> Company::PriceOfARank(const Json::Value& hero) const {
  const Json::Value row = _account.Table("HeroStats")[hero["ProtoID"].View()][hero["Rank"].AsInt()];
  return {_account.Record("Currency", row["RankUpCurrency"].View())["typeName"].Text(),
          row["RankUpCost"].AsLong()};
}

std::string Company::RankUp(const Json::Value& hero) {
  const auto [currency, price] = PriceOfARank(hero);
  if (!IsDueForARank(hero) || Held(currency.c_str()) < price) return "";
  const Json::Value reply =
      _account.Do("CharacterController/RankUp",
                  Json::Value::Object({{"CharacterProtoId", hero["ProtoID"]},
                                       {"Cost", Json::Value::Object({{currency, price}})}}));
  return Works(reply) ? NameOf(hero) + " reaches rank " + std::to_string(hero["Rank"].AsInt() + 1) : "";
}

// Uses as many books of one kind as the next level needs, beginning with the small ones.
std::string Company::Teach(const Json::Value& hero) {
  const Json::Value levels = _account.Table("HeroLevelCost");
  const int32_t level = hero["Level"].AsInt(), rank = hero["Rank"].AsInt();
  const int32_t player = _account.User()["ProfileData"]["Level"].AsInt();
  const int32_t highest =
      std::min(_account.Table("HeroStats")[hero["ProtoID"].View()][rank]["MaxLevel"].AsInt(),
               levels["PlayerLevel"][player - 1][0].AsInt());
  if (level >= highest) return "";
  const auto needed = [&](int32_t to) {
    return levels["HeroLevel"][to - 1][0].AsLong() - levels["HeroLevel"][level - 1][0].AsLong() -
           hero["XP"].AsLong();
  };
  const int64_t missing = needed(level + 1);
  std::string best;
  int64_t bestValue = 0, count = 0;
  double price = 0;
  for (const auto& [id, held] : _account.User()["InventoryData"]["XPItems"].Members()) {
    const Json::Value item = _account.Record("XPItem", id);
    const int64_t value = item["XPValue"].AsLong();
    if (held.AsLong() == 0 || (bestValue > 0 && value >= bestValue)) continue;
    best = id;
    bestValue = value;
    count = std::min(held.AsLong(), (missing + value - 1) / value);
    price = 0;  // what goes beyond the highest level is free
    for (int64_t i = 0; i < count; ++i) {
      const int64_t paid = std::clamp<int64_t>(needed(highest) - i * value, 0, value);
      price += std::floor(static_cast<float>(paid) * item["XPSCRatio"].AsFloat() + 0.5f);
    }
  }
  if (best.empty() || Held("HeroPoints") < static_cast<int64_t>(price)) return "";
  const Json::Value reply = _account.Do(
      "InventoryController/ApplyXPItemsToHero",
      Json::Value::Object({{"CharacterId", hero["ID"]},
                           {"XPItems", Json::Value::Object({{best, count}})},
                           {"Cost", Json::Value::Object({{"HeroPoints", static_cast<int64_t>(price)}})}}));
  return Works(reply) ? NameOf(hero) + " learns" : "";
}

// First every piece, then the gear as a whole.
std::string Company::Equip(const Json::Value& hero) {
  const int32_t level = hero["GearLevel"].AsInt();
  const Json::Value next = _account.Table("GearLevel")[level];
  const auto pay = [](int64_t price) { return Json::Value::Object({{"HeroPoints", price}}); };
  bool isReady = true;
  for (const auto& [piece, reached] : hero["Gear"].Members()) {
    if (reached.AsInt() > level) continue;
    isReady = false;
    const Json::Value step = _account.Record("Gear", piece)["RankData"][level];
    bool has = !step.IsNull() && Held("HeroPoints") >= step["UpgradeCost"].AsLong();
    for (const Json::Value material : step["Recipe"].Elements())
      has &= Held(material) >= material["Amount"].AsLong();
    if (!has) continue;
    const std::string name = NameOf(hero) + " gets a better " + std::string(piece);
    if (Works(_account.Do("CharacterController/LevelUpGearPiece",
                          Json::Value::Object({{"CharacterId", hero["ID"]},
                                               {"GearProtoId", piece},
                                               {"Cost", pay(step["UpgradeCost"].AsLong())}}))))
      return name;
  }
  if (!isReady || next.IsNull() || hero["Level"].AsInt() < next[0].AsInt() ||
      hero["Rank"].AsInt() < next[1].AsInt() || Held("HeroPoints") < next[2].AsLong())
    return "";
  const std::string done = NameOf(hero) + " reaches gear " + std::to_string(level + 1);
  return Works(
             _account.Do("CharacterController/LevelUpGear",
                         Json::Value::Object({{"CharacterId", hero["ID"]}, {"Cost", pay(next[2].AsLong())}})))
             ? done
             : "";
}

std::string Company::Practise(const Json::Value& hero) {
  for (const Json::Value move : _account.Table("Moves").Elements()) {
    if (move["Synergy"].View() != hero["ProtoID"].View()) continue;
    int32_t reached = 0;
    for (const Json::Value one : hero["MoveUpgrades"].Elements()) {
      if (one["MoveId"].View() == move["Id"].View()) reached = one["CommonLevel"].AsInt();
    }
    const Json::Value steps = move["CommonUpgrades"];
    if (reached >= steps.Size()) continue;
    const Json::Value step = steps[reached], price = Json::Value::Object();
    bool has = hero["Level"].AsInt() >= step["LevelReq"].AsInt() &&
               hero["GearLevel"].AsInt() >= step["GearReq"].AsInt() &&
               hero["Rank"].AsInt() >= step["RankReq"].AsInt();
    for (const Json::Value cost : step["CurrencyCosts"].Elements()) {
      price.SetItem(cost["Id"].View(), cost["Amount"]);
      has &= Held(cost["Id"].Text().c_str()) >= cost["Amount"].AsLong();
    }
    if (!has) continue;
    const std::string done = NameOf(hero) + " practises";
    if (Works(
            _account.Do("CharacterController/UpgradeMove", Json::Value::Object({{"CharacterId", hero["ID"]},
                                                                                {"MoveId", move["Id"]},
                                                                                {"IsAscensionUpgrade", false},
                                                                                {"UpgradeLevel", reached + 1},
                                                                                {"Cost", price}}))))
      return done;
  }
  return "";
}
