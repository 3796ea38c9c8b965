#include "tools/check/ContentReading.h"

#include <iostream>

#include "json/Parser.h"

namespace {

std::vector<void (*)(ContentReading&)>& Checks() {
  static std::vector<void (*)(ContentReading&)> checks;
  return checks;
}

std::map<std::string_view, NameList::List (*)(const ContentReading&)>& NameLists() {
  static std::map<std::string_view, NameList::List (*)(const ContentReading&)> lists;
  return lists;
}

std::map<std::string_view, bool (*)(const ContentReading&, const std::string&)>& NameTests() {
  static std::map<std::string_view, bool (*)(const ContentReading&, const std::string&)> tests;
  return tests;
}

// The name of a list's item: its id if it has one, or else its index.
std::string NameOf(const Json::Value& item, int32_t place) {
  for (const char* key : {"Id", "ID", "id"}) {
    if (!item[key].View().empty()) return item[key].Text();
  }
  return std::to_string(place);
}

ValidationErrorType KindOfMissing(std::string_view what) {
  if (what == "text") return ValidationErrorType::Localization;
  const bool isAsset = what == "asset" || what == "sprite" || what == "sound";
  return isAsset ? ValidationErrorType::MissingAsset : ValidationErrorType::MissingDataReference;
}

}  // namespace

Check::Check(void (*run)(ContentReading&)) {
  Checks().push_back(run);
}

NameList::NameList(const char* what, List (*list)(const ContentReading&)) {
  NameLists()[what] = list;
}

NameTest::NameTest(const char* what, bool (*isThere)(const ContentReading&, const std::string&)) {
  NameTests()[what] = isThere;
}

ContentReading::ContentReading(const std::string& content, const std::string& package,
                               std::vector<std::string> code)
    : _package(package),
      _code(std::move(code)),
      _content(content),
      _tableFiles(package + "/Data/data"),
      _files(_content.Names()),
      _origins(Json::Parser::ParseFile(package + "/Data/origins.json")) {}

bool ContentReading::RunChecks() {
  for (const auto check : Checks()) {
    try {
      check(*this);
    } catch (const std::exception& problem) {
      Problem(problem.what());
      _place.clear();
    }
  }
  const std::string log = _package + "/validation_log.txt";
  WriteFile(log, _report.Text(), 0644, false);
  if (_problems > 0) std::cerr << _report.Summary() << "Validation Log written to : " << log << "\n";
  return _problems == 0;
}

// --- the content

std::vector<std::string> ContentReading::TableNames() const {
  std::vector<std::string> names = _tableFiles.Names();
  for (std::string& name : names) name.erase(name.rfind('.'));
  return names;
}

Json::Value ContentReading::Table(const std::string& name) const {
  if (const auto known = _tables.find(name); known != _tables.end()) return known->second;
  const std::optional<std::string> text = _tableFiles.Read(name + ".json");
  if (!text) throw std::runtime_error("there is no table \"" + name + "\"");
  return _tables[name] = Json::Parser::Parse(*text);
}

Json::Value ContentReading::File(const std::string& file) const {
  const std::optional<std::string> text = _content.Read(file);
  if (!text) throw std::runtime_error("there is no file content/" + file);
  return Json::Parser::ParseWritten(*text);
}

const ContentReading::NameSet& ContentReading::All(std::string_view what) const {
  if (const auto known = _names.find(what); known != _names.end()) return known->second;
  NameSet all;
  if (const size_t next = what.find(" or "); next != what.npos) {
    all = All(what.substr(0, next));
    const NameSet& others = All(what.substr(next + 4));
    all.insert(others.begin(), others.end());
  } else {
    const auto list = NameLists().find(what);
    const NameList::List names =
        list == NameLists().end() ? Records(what).MemberNames() : list->second(*this);
    all.insert(names.begin(), names.end());
  }
  return _names[std::string(what)] = std::move(all);
}

bool ContentReading::IsThere(std::string_view what, const std::string& name) const {
  const auto test = NameTests().find(what);
  return test == NameTests().end() ? All(what).contains(name) : test->second(*this, name);
}

// --- the current place

Json::Value ContentReading::Open(const std::string& table) {
  Blame("content/data/" + table + ".json");
  _table = table;
  return Table(table);
}

Json::Value ContentReading::OpenFile(const std::string& file) {
  Blame("content/" + file);
  return File(file);
}

void ContentReading::Blame(std::string path) {
  _table.clear();
  _path = std::move(path);
}

void ContentReading::In(const Json::Value& object, std::string_view key, const Visit& visit) {
  Enter(key);
  visit(object[key]);
  Leave();
}

void ContentReading::Each(const Json::Value& parts, const Visit& visit) {
  for (const auto [key, value] : parts.Members()) {
    Enter(key);
    visit(value);
    Leave();
  }
  int32_t place = 0;
  for (const Json::Value item : parts.Elements()) {
    Enter(NameOf(item, place));
    visit(item);
    Leave();
    ++place;
  }
}

void ContentReading::EachText(const Json::Value& value, const Visit& visit) {
  if (value.IsString()) visit(value);
  Each(value, [&](const Json::Value& part) { EachText(part, visit); });
}

void ContentReading::Select(const Json::Value& value, std::string_view path, const Visit& visit) {
  if (path.empty()) return visit(value);
  if (path.starts_with("=>")) {
    if (!value.IsArray()) return;
    return Each(value, [&](const Json::Value& item) { Select(item, path.substr(2), visit); });
  }
  if (path.starts_with('/')) path.remove_prefix(1);
  if (path.empty()) throw std::invalid_argument("Failed to parse json elements");
  const size_t end = path.starts_with('*') ? 1 : std::min(path.find('/'), path.find("=>"));
  const std::string_view name = path.substr(0, end), rest = path.substr(std::min(end, path.size()));
  if (!name.ends_with('*'))
    return In(value, name, [&](const Json::Value& part) { Select(part, rest, visit); });
  const std::string_view start = name.substr(0, name.find_last_not_of('*') + 1);
  for (const auto [key, part] : value.Members()) {
    if (key.starts_with(start))
      In(value, key, [&](const Json::Value& member) { Select(member, rest, visit); });
  }
}

void ContentReading::Validate(const std::string& source, const std::function<void()>& validate) {
  const int32_t before = _problems;
  const size_t depth = _place.size();
  try {
    validate();
  } catch (const std::exception& problem) {
    Problem(problem.what());
    _place.resize(depth);
  }
  _report.Count(source, Place(), _problems == before);
}

void ContentReading::EachInRecords(std::string_view category, std::string_view list, const Visit& visit) {
  In(Open("ProtoDB"), category, [&](const Json::Value& records) {
    Each(records, [&](const Json::Value& record) {
      In(record, list, [&](const Json::Value& items) { Each(items, visit); });
    });
  });
}

// The file of the innermost part for which a file is known.
std::string ContentReading::Origin() const {
  std::string where = _table, origin = _path;
  for (const std::string& part : _place) {
    where += "/" + part;
    if (_origins.Has(where)) origin = "content/" + _origins[where].Text();
  }
  return origin;
}

// --- problems

void ContentReading::NamesIn(const Json::Value& object, std::string_view key, std::string_view what) {
  In(object, key, [&](const Json::Value& member) {
    EachText(member, [&](const Json::Value& name) {
      if (!name.View().empty()) Names(what, name.Text());
    });
  });
}

// The game ignores unknown currencies and amounts that are not whole numbers, so that part would be free.
void ContentReading::Costs(const Json::Value& costs) {
  Each(costs, [&](const Json::Value& amount) {
    if (Key() == "currencyId") return Names("currency", amount.Text());
    if (Key() == "protoCurrencyId") return Names("Currency", amount.Text());
    if (Key() == "Tax") return Each(amount, [&](const Json::Value&) { Names("currency", Key()); });
    if (Key() != "currencyValue") {
      Names("currency", Key());
      Expect(
          !IsThere("currency", Key()) || IsThere("fixed currency", Key()),
          R"(a new currency is written as {"currencyId": "Snow", "currencyValue": 6, "protoCurrencyId": "..."})");
    }
    Expect(Read<int32_t>(amount) >= 0, "nothing costs less than nothing");
  });
}

void ContentReading::Expect(bool holds, const std::string& problem) {
  if (!holds) Problem(problem);
}

void ContentReading::Names(std::string_view what, const std::string& name) {
  if (IsThere(what, name)) return;
  const std::string problem = "there is no " + std::string(what) + " \"" + name + "\"";
  if (_missed.insert(Origin() + problem).second) return Problem(KindOfMissing(what), problem);
  ++_problems;  // already reported for this file, but still a mistake
}

std::string ContentReading::Place() const {
  std::string place = Origin() + ": ";
  for (const std::string& part : _place) place += part + (&part == &_place.back() ? ": " : "/");
  return place;
}

void ContentReading::Problem(ValidationErrorType type, const std::string& text) {
  const std::string line = Place() + text;
  std::cerr << line << "\n";
  _report.Log(type, line);
  ++_problems;
}
