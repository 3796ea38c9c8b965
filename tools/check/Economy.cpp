#include "tools/check/ContentReading.h"

// Everything that has to be paid must be given somewhere, and everything that is given must be of use.
// Rewards, drops and prices are recognized by their form. Rewards for real money do not count, nor do things
// that the market sells to players who lack them. Whatever a screen counts must be given or paid.
namespace {

class Economy {
 public:
  explicit Economy(ContentReading& content) : _content(content) {
    for (const auto& [id, currency] : content.Records("Currency").Members())
      _currencies[std::string(id)] = currency["typeName"].Text();
    for (const auto& [id, currency] : _currencies) _types.insert(currency);
    _types.erase("XP");  // can only be earned
  }

  void Read() {
    for (const std::string& table : _content.TableNames()) {
      if (table == "StoreOffers" || table == "ProtoDB" || table == "FindTableData") continue;
      ReadPart(_content.Table(table), table);
    }
    if (_content.File("server/TalentPoints.json")["Legend"].AsInt() > 0) Give("TalentPoints", "a legend");
    for (const char* file : {"AllianceMissions", "DailySpin", "InlinePrices", "Letters"})
      ReadPart(_content.File("server/" + std::string(file) + ".json"), file);
    for (const auto& [category, records] : _content.Table("ProtoDB").Members()) {
      if (category == "LootTable" || category == "ScriptedBattleRewards")
        continue;  // the latter only show what is promised
      ReadPart(records, std::string(category));
    }
    for (const auto& [currency, rule] : _content.Table("CurrencyRecharge").Members())
      Give(std::string(currency), "time");
    Give(_content.Table("DailyDrip")["dripCurrency"].Text(), "the well");
    Give("VictoryPoints", "the arena");
    Take("VictoryPoints", "the way through the leagues");
    ReadCode();
    ReadOffers();
  }

  void Report() {
    _content.Blame("content/data");
    for (const auto& [thing, taker] : _takes)
      _content.Expect(_gives.contains(thing), taker + " asks for " + thing + ", which nothing gives");
    for (const auto& [thing, giver] : _gives)
      _content.Expect(_takes.contains(thing), giver + " gives " + thing + ", which is good for nothing");
    for (const auto& [thing, screen] : _shown)
      _content.Expect(_gives.contains(thing) || _takes.contains(thing),
                      screen + " counts " + thing + ", which nobody gets or pays");
    // All books must be given, because each kind of hero learns best from another one.
    for (const auto& [id, book] : _content.Records("XPItem").Members())
      _content.Expect(_books.contains(std::string(id)), "nothing gives " + std::string(id));
  }

 private:
  using Things = std::map<std::string, std::string>;  // with one place that gives or asks for them

  void Give(const std::string& thing, const std::string& giver) { _gives.emplace(thing, giver); }
  void Take(const std::string& thing, const std::string& taker) { _takes.emplace(thing, taker); }

  // Materials of different ranks are different things.
  std::string NameOf(const std::string& id, const Json::Value& rank) const {
    const auto currency = _currencies.find(id);
    if (currency != _currencies.end()) return currency->second;
    return _content.IsThere("Material", id) ? id + " of rank " + std::to_string(rank.AsInt()) : id;
  }

  void ReadPart(const Json::Value& part, const std::string& where) {
    for (const Json::Value item : part.Elements()) ReadPart(item, where);
    if (part.IsString() && _content.IsThere("LootTable", part.Text())) Roll(part.Text());
    ReadReward(part, where);
    for (const auto& [key, value] : part.Members()) {
      if (key == "Recipe") {
        for (const Json::Value item : value.Elements()) Take(NameOf(item["ID"].Text(), item["Rank"]), where);
      } else if (key == "MaterialCosts" || key == "CurrencyCosts") {
        for (const Json::Value item : value.Elements()) Take(NameOf(item["Id"].Text(), 0), where);
      } else {
        ReadPart(value, where);
      }
      if (_types.contains(key) && value.IsInteger() && value.AsLong() > 0) Take(std::string(key), where);
      if (IsPrice(key) && _currencies.contains(value.Text())) Take(_currencies.at(value.Text()), where);
      if (where == "InlinePrices" && key == "Currency") Take(value.Text(), where);
      if (key == "RankUpItem" && !value.IsEmpty() && part["RankUpItemQty"].AsInt() > 0)
        Take(value.Text(), where);
      if (key == "XPValue") Take("books", where);
      if (key == "AscendedPointsCost" && value.AsInt() > 0) Take("TalentPoints", where);
    }
  }

  static bool IsPrice(std::string_view key) {
    return key.ends_with("CurrencyId") || key.ends_with("CurrencyType") || key == "RankUpCurrency";
  }

  // {"ID", "Type", "Amount"}, and a day of the login gifts
  void ReadReward(const Json::Value& part, const std::string& where) {
    const Json::Value id = part.Has("Reward") ? part["Reward"] : part["ID"];
    if (!part.IsObject() || !part.Has("Type") || !part.Has("Amount") || !id.IsString()) return;
    GiveItem(id.Text(), part["Rank"], where);
  }

  void GiveItem(const std::string& id, const Json::Value& rank, const std::string& giver) {
    Give(_content.IsThere("XPItem", id) ? "books" : NameOf(id, rank), giver);
    if (_content.IsThere("XPItem", id)) _books.insert(id);
  }

  void Roll(const std::string& table) {
    if (!_rolled.insert(table).second) return;
    const Json::Value loot = _content.Records("LootTable")[table];
    for (const Json::Value item : loot["itemsAndWeights"].Elements())
      GiveItem(item["item"].Text(), item["rank"], table);
    for (const Json::Value more : loot["AdditionalRolls"].Elements()) Roll(more.Text());
  }

  void ReadCode() {
    for (const std::string& path : _content.CodeFolders()) {
      const Folder folder(path);
      for (const std::string& file : folder.Names()) {
        const std::string code = folder.Read(file).value();
        ReadServer(code);
        if (file.ends_with(".cpp")) ReadScreen(code, file);
      }
    }
  }

  // Some loot tables are only named in the server's code.
  void ReadServer(const std::string& code) {
    for (size_t at = code.find("\"loot_"); at != code.npos; at = code.find("\"loot_", at + 1)) {
      const std::string name = code.substr(at + 1, code.find('"', at + 1) - at - 1);
      if (_content.IsThere("LootTable", name)) Roll(name);
    }
  }

  // "params.currencies = {Currency::HeroPoints}"
  void ReadScreen(const std::string& code, const std::string& file) {
    const std::string list = "currencies", name = "Currency::";
    if (file.starts_with("analytics/")) return;
    for (size_t at = code.find(list); at != code.npos; at = code.find(list, at + 1)) {
      const std::string line = code.substr(at, code.find(';', at) - at);
      for (const std::string& type : _types) {
        if (line.find(name + type) != line.npos) _shown.emplace(type, file);
      }
    }
  }

  void ReadOffers() {
    for (const Json::Value offer : _content.Table("StoreOffers").Elements()) {
      if (offer["IAPPackageId"].IsEmpty()) ReadPart(offer, "the offer " + offer["id"].Text());
    }
  }

  ContentReading& _content;
  std::map<std::string, std::string> _currencies;
  std::set<std::string, std::less<>> _types;
  std::set<std::string> _rolled, _books;
  Things _gives, _takes, _shown;
};

const Check sourcesAndUses([](ContentReading& content) {
  Economy economy(content);
  economy.Read();
  economy.Report();
});

}  // namespace
