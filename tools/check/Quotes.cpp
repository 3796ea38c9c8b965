#include "tools/check/Quotes.h"

#include <filesystem>
#include <sstream>

namespace {

// --- lists of the quoted words, for data with names that only the code defines

NameList::List QuotesOf(const ContentReading& content, std::string_view folder, bool withMembers) {
  NameList::List words;
  ForEachLine(content, folder, [&](const std::string&, int32_t, std::string_view line) {
    ForEachQuote(line, [&](std::string_view before, std::string_view name, std::string_view after) {
      if (withMembers || !IsMember(before, after)) words.emplace_back(name);
    });
  });
  return words;
}

void AddIdentifiers(std::string_view line, NameList::List& words) {
  const auto belongs = [](char c) { return std::isalnum(static_cast<uint8_t>(c)) || c == '_'; };
  while (!line.empty()) {
    const size_t end = std::ranges::find_if_not(line, belongs) - line.begin();
    if (end > 0) words.emplace_back(line.substr(0, end));
    line.remove_prefix(std::min(end + 1, line.size()));
  }
}

void AddMembers(const Json::Value& data, NameList::List& words) {
  for (const auto [name, value] : data.Members()) {
    words.emplace_back(name);
    AddMembers(value, words);
  }
  for (const Json::Value item : data.Elements()) AddMembers(item, words);
}

// Members can be written in the content, by the game's lists of fields, or by the server itself.
NameList::List WrittenMembers(const ContentReading& content) {
  NameList::List words = QuotesOf(content, "server", false);
  ForEachLine(content, "game",
              [&](const std::string&, int32_t, std::string_view line) { AddIdentifiers(line, words); });
  for (const std::string& table : content.TableNames()) AddMembers(content.Table(table), words);
  for (const std::string& file : content.Files()) {
    if (file.starts_with("server/")) AddMembers(content.File(file), words);
  }
  return words;
}

const NameList lists[] = {
    {"word of the game", [](const ContentReading& content) { return QuotesOf(content, "game", true); }},
    {"word of the server", [](const ContentReading& content) { return QuotesOf(content, "server", true); }},
    {"member that anybody writes", &WrittenMembers},
};

}  // namespace

size_t EndOfQuote(std::string_view line, size_t begin) {
  size_t end = begin + 1;
  while (end < line.size() && line[end] != '"') end += line[end] == '\\' ? 2 : 1;
  return end;
}

void ForEachQuote(std::string_view line, const VisitQuote& visit) {
  for (size_t at = 0; at < line.size() && !line.substr(at).starts_with("//"); ++at) {
    if (line[at] != '"') continue;
    const size_t end = EndOfQuote(line, at);
    if (end >= line.size()) return;
    visit(line.substr(0, at), line.substr(at + 1, end - at - 1), line.substr(end + 1));
    at = end;
  }
}

void ForEachSource(const ContentReading& content, std::string_view folder, const VisitSource& visit) {
  for (const std::string& path : content.CodeFolders()) {
    const Folder code(path);
    const std::string name = std::filesystem::path(path).filename();
    if (!folder.empty() && name != folder) continue;
    for (const std::string& file : code.Names()) {
      if (file.ends_with(".cpp") || file.ends_with(".h")) visit(name + "/" + file, code.Read(file).value());
    }
  }
}

void ForEachLine(const ContentReading& content, std::string_view folder, const VisitLine& visit) {
  ForEachSource(content, folder, [&visit](const std::string& path, const std::string& source) {
    std::istringstream text(source);
    int32_t number = 0;
    for (std::string line; std::getline(text, line);) visit(path, ++number, line);
  });
}
