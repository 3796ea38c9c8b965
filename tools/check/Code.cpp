#include <filesystem>

#include "tools/check/ContentReading.h"

// What the code names between quotes: any "tf_" text, and whatever it hands straight to one of these.
namespace {

constexpr std::pair<std::string_view, std::string_view> takers[] = {
    {"T(", "text"},
    {"SetSpriteName(", "sprite"},
    {"UISoundManager::Play(", "UI sound"},
    {"GetUISoundManager().PlaySound(", "UI sound"},
    {"PlayUISoundEventName, ", "UI sound"},
    {"GetSoundManager().PlaySound(", "sound"},
};

std::string_view WhatIsNamed(std::string_view before, std::string_view name) {
  if (name.starts_with("tf_")) return "text";
  for (const auto& [taker, what] : takers) {
    if (!before.ends_with(taker)) continue;
    before.remove_suffix(taker.size());
    return before.empty() || !std::isalnum(static_cast<uint8_t>(before.back())) ? what : "";
  }
  return "";
}

// Of a name that is put together only the beginning is known: "tf_rank_" + rank, "tf_page_{0}".
void CheckName(ContentReading& content, std::string_view what, std::string_view name,
               std::string_view after) {
  const std::string_view start = name.substr(0, name.find_first_of("{%"));
  if (start == name && !name.ends_with('_') && !after.starts_with(" +"))
    return content.Names(what, std::string(name));
  const auto next = content.All(what).lower_bound(start);
  content.Expect(next != content.All(what).end() && next->starts_with(start),
                 "no " + std::string(what) + " begins with \"" + std::string(start) + "\"");
}

size_t EndOfQuote(std::string_view line, size_t begin) {
  size_t end = begin + 1;
  while (end < line.size() && line[end] != '"') end += line[end] == '\\' ? 2 : 1;
  return end;
}

void CheckLine(ContentReading& content, std::string_view line) {
  for (size_t at = 0; at < line.size() && !line.substr(at).starts_with("//"); ++at) {
    if (line[at] != '"') continue;
    const size_t end = EndOfQuote(line, at);
    if (end >= line.size()) return;
    const std::string_view name = line.substr(at + 1, end - at - 1);
    const std::string_view what = WhatIsNamed(line.substr(0, at), name);
    if (!what.empty() && !name.empty()) CheckName(content, what, name, line.substr(end + 1));
    at = end;
  }
}

void CheckSource(ContentReading& content, const std::string& path, std::string_view source) {
  for (int32_t number = 1; !source.empty(); ++number) {
    const std::string_view line = source.substr(0, source.find('\n'));
    source.remove_prefix(std::min(line.size() + 1, source.size()));
    if (line.find('"') == line.npos) continue;
    content.Blame(path + ":" + std::to_string(number));
    CheckLine(content, line);
  }
}

const Check check([](ContentReading& content) {
  for (const std::string& path : content.CodeFolders()) {
    const Folder folder(path);
    const std::string name = std::filesystem::path(path).filename();
    for (const std::string& file : folder.Names()) {
      if (file.ends_with(".cpp") || file.ends_with(".h"))
        CheckSource(content, name + "/" + file, folder.Read(file).value());
    }
  }
});

}  // namespace
