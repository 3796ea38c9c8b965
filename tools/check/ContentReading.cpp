#include "tools/check/ContentReading.h"

#include <iostream>

#include "json/Parser.h"

namespace {

std::string NameOf(const std::string& file) {
  const std::string name = file.substr(file.rfind('/') + 1);
  return name.substr(0, name.find('.'));
}

}  // namespace

ContentReading::ContentReading(const std::string& content, const std::string& package)
    : _content(content),
      _tables(package + "/Data/data"),
      _origins(Json::Parser::ParseFile(package + "/Data/origins.json")),
      _database(Table("ProtoDB")) {
  const auto addKeys = [this](const char* what, const Json::Value& object) {
    for (const auto [key, value] : object.Members()) _known[what].emplace(key);
  };
  addKeys("text", Table("Text_English"));
  addKeys("cost", Table("Costs"));
  addKeys("AI profile", Table("CharacterAIProfiles"));
  addKeys("sprite", Json::Parser::ParseFile(content + "/sprites/Main/aliases.json"));
  for (const char* category : {"Currency", "Shard", "XPItem", "Material", "Character", "LootTable"}) {
    addKeys("item", Records(category));
  }
  for (const Json::Value move : Table("Moves").Elements()) _known["move"].insert(move["Id"].Text());
  for (const Json::Value offer : Table("StoreOffers").Elements()) _known["offer"].insert(offer["id"].Text());
  for (const std::string& file : Folder(content + "/sprites").Names()) _known["sprite"].insert(NameOf(file));
  for (const std::string& folder : {package + "/Resources", content + "/assets"}) {
    for (const std::string& file : Folder(folder).Names()) _known["asset"].insert(NameOf(file));
  }
  _known["sprite"].insert(_known["asset"].begin(), _known["asset"].end());  // a picture of its own will do
}

Json::Value ContentReading::Table(const std::string& name) const {
  return Json::Parser::Parse(_tables.Read(name + ".json").value_or(""));
}

Json::Value ContentReading::Open(const std::string& table) {
  _table = table;
  _file = "data/" + table + ".json";
  return Table(table);
}

Json::Value ContentReading::OpenFile(const std::string& file) {
  _table.clear();
  _file = file;
  return Json::Parser::Parse(_content.Read(file).value());
}

void ContentReading::In(const Json::Value& object, std::string_view key, const Visit& visit) {
  Enter(key);
  visit(object[key]);
  Leave();
}

void ContentReading::Each(const Json::Value& parts, const Visit& visit) {
  for (const auto [key, value] : parts.Members()) In(parts, key, visit);
  int32_t place = 0;
  for (const Json::Value item : parts.Elements()) {
    Enter(item["Id"].AsString().value_or(std::to_string(place)));
    visit(item);
    Leave();
    ++place;
  }
}

bool ContentReading::IsThere(std::string_view what, const std::string& name) const {
  const auto known = _known.find(what);
  return known == _known.end() ? Records(what).Has(name) : known->second.contains(name);
}

void ContentReading::Expect(bool holds, const std::string& problem) {
  if (!holds) Problem(problem);
}

void ContentReading::Names(std::string_view what, const std::string& name) {
  Expect(IsThere(what, name), "there is no " + std::string(what) + " \"" + name + "\"");
}

// The file is that of the innermost part that has one of its own.
void ContentReading::Problem(const std::string& text) {
  std::string where, origin = _file;
  for (const std::string& part : _place) {
    where += (where.empty() ? "" : "/") + part;
    origin = _origins[_table + "/" + where].AsString().value_or(origin);
  }
  std::cerr << "content/" << origin << ": " << (where.empty() ? "" : where + ": ") << text << "\n";
  ++_problems;
}
